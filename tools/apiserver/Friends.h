#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;
struct Account;

// Friendships and friend requests, the friends' online status, and blocked players.
class Friends {
public:
    explicit Friends(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    bool AreFriends(std::string_view one, std::string_view other) const;
    void Forget(std::string_view accountId);

private:
    struct Friendship {
        std::string From, To; // From sent the request to To
        bool Accepted;
        std::int64_t Since; // milliseconds UTC

        bool Joins(std::string_view one, std::string_view other) const {
            return (From == one && To == other) || (From == other && To == one);
        }
    };

    Friendship* Between(std::string_view one, std::string_view other);
    JsonValue::Object Add(const Call& call);
    JsonValue::Object Accept(const Call& call);
    JsonValue::Object SetPresence(const Call& call);
    JsonValue::Object SetBlocks(const Call& call);
    JsonValue::Object Search(const Call& call);
    const Account* Wanted(const JsonValue& body); // the player that a request names by code, username or id
    std::string PresenceOf(const Account& account) const;
    JsonValue::Object Describe(const Friendship& friendship, std::string_view me) const;
    JsonValue::Object Entry(const Friendship& friendship, std::string_view me) const;

    World& world;
    std::vector<Friendship> friendships; // newest last
};
} // namespace Served
