#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace Served {
struct HttpRequest {
    std::string Verb, Target, Body;             // "GET", "/api/rooms/public?page=2"
    std::map<std::string, std::string> Headers; // names in lower case
};

struct HttpAnswer {
    enum class Ending {
        Whole,
        Unsent,  // the connection is cut in its place
        Half,    // cut amid the text
        Endless, // the text again and again, until the other side has enough
    };
    int Status = 200;
    std::string Type = "application/json", Text{};
    Ending End = Ending::Whole;
};

// Listens for requests from this machine alone and answers each with one function, on a thread of its connection.
class HttpListener {
public:
    // Waits so many seconds, less when the other side leaves or the listener stops: that gives false.
    using Pause = std::function<bool(double seconds)>;
    using Handler = std::function<HttpAnswer(const HttpRequest&, const Pause&)>;

    // Port 0 takes a free one. Throws when the port is taken.
    HttpListener(int port, Handler handler);
    ~HttpListener();
    int Port() const;

private:
    class Server;
    std::unique_ptr<Server> server;
};
} // namespace Served
