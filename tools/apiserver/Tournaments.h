#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;

// The schedule of online tournaments, one every few hours, and their results.
class Tournaments {
public:
    explicit Tournaments(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Forget(std::string_view accountId);

private:
    JsonValue::Object Schedule() const;
    JsonValue::Object Post(const Call& call);

    World& world;
    // Each account's best placement, by tournament.
    std::map<std::string, std::map<std::string, int, std::less<>>> placements;
};
} // namespace Served
