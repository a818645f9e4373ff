#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;
struct Account;

// The cloud saves, one per account. A device must name the version that it read last, so that it can't overwrite
// another device's newer save.
class Saves {
public:
    explicit Saves(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    // The saved profile's key figures: experience, wins and matches.
    JsonValue::Object Summary(const Account& account) const;

private:
    JsonValue::Object Store(const Call& call);
    World& world;
};
} // namespace Served
