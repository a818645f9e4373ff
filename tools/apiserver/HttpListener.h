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
        Unsent,  // no answer: the connection is closed
        Half,    // the connection is closed in the middle of the text
        Endless, // repeats the text until the client gives up
    };
    int Status = 200;
    std::string Type = "application/json", Text{};
    Ending End = Ending::Whole;
};

// Receives HTTP requests from this machine only and answers them with the given function. Each connection has its own
// thread.
class HttpListener {
public:
    // Waits. Returns false if the client disconnects or the listener stops before the time is over.
    using Pause = std::function<bool(double seconds)>;
    using Handler = std::function<HttpAnswer(const HttpRequest&, const Pause&)>;

    // Port 0 picks a free port. Throws if the port is taken.
    HttpListener(int port, Handler handler);
    ~HttpListener();
    int Port() const;

private:
    class Server;
    std::unique_ptr<Server> server;
};
} // namespace Served
