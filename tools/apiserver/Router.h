#pragma once

#include "engine/store/Json.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Served {
// A request as those who answer it see it.
struct Call {
    std::string Verb, Path;
    std::string Bearer{}, IfMatch{};
    JsonValue Body{};
    std::map<std::string, std::string> Query{};
    std::vector<std::string> Names{}; // what stands where the route has a "*"
};

struct Answer {
    int Status;
    JsonValue Body;
};

// Thrown when the answer is no. Details say more to the player, such as the level that a room asks for.
struct Refusal {
    int Status;
    std::string Reason;
    JsonValue::Object Details{};
};

// Finds who answers a request.
//     router.On("POST /api/rooms/*/kick", [this](const Call& call) { return Kick(call); });
class Router {
public:
    using Handler = std::function<JsonValue::Object(const Call&)>;

    void On(std::string_view route, Handler handler);
    // The path may end in "?name=value".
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
