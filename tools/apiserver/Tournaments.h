#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;

// One tournament every few hours, open for a while.
class Tournaments {
public:
    explicit Tournaments(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Forget(std::string_view accountId);

private:
    JsonValue::Object Schedule() const;
    JsonValue::Object Post(const Call& call);

    World& world;
    std::map<std::string, std::map<std::string, int, std::less<>>> placements; // by tournament and account, the best
};
} // namespace Served
