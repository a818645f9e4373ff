#pragma once

#include "engine/store/Json.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Served {
// A parsed request, as handlers get it.
struct Call {
    std::string Verb, Path;
    std::string Bearer{}, IfMatch{};
    JsonValue Body{};
    std::map<std::string, std::string> Query{};
    std::vector<std::string> Names{}; // the parts of the path that match the route's "*"
};

struct Answer {
    int Status;
    JsonValue Body;
};

// Thrown by handlers to refuse a request. Details are added to the answer, such as the level that a room requires.
struct Refusal {
    int Status;
    std::string Reason;
    JsonValue::Object Details{};
};

// Finds the handler for a request.
//     router.On("POST /api/rooms/*/kick", [this](const Call& call) { return Kick(call); });
class Router {
public:
    using Handler = std::function<JsonValue::Object(const Call&)>;

    void On(std::string_view route, Handler handler);
    // Answers a call. Its path may end in "?name=value".
    Answer Ask(Call call) const;

private:
    struct Route {
        std::string Verb;
        std::vector<std::string> Path;
        Handler Handle;
    };
    std::vector<Route> routes;
};
} // namespace Served
