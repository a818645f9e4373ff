#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;
struct Account;

// One save for each account. Who writes names the version he knows, so that no device overwrites another's.
class Saves {
public:
    explicit Saves(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    // What the saved profile has achieved.
    JsonValue::Object Summary(const Account& account) const;

private:
    JsonValue::Object Store(const Call& call);
    World& world;
};
} // namespace Served
