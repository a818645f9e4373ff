#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;

// Collects analytics, crash and player reports from the game, and hands out the remote configuration.
class Reports {
public:
    explicit Reports(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Configure(std::string_view key, JsonValue value);

private:
    struct Pings {
        std::int64_t At; // milliseconds UTC
        std::string Country, Target;
    };

    JsonValue::Object Count(const Call& call);
    JsonValue::Object PingsByRegion(const Call& call) const;
    void RequireAdmin(const Call& call) const;

    World& world;
    JsonValue config = JsonValue::Object();
    int configVersion = 1;
    std::vector<Pings> pings;
    std::map<std::string, int> events; // how often each event was reported
};
} // namespace Served
