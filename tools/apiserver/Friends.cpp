/*
 * Keeps one list of links between players, in which an entry is first an open request and then,
 * once Accepted is set, a friendship. Each handler starts by identifying the caller through
 * world.Accounts.Require. Adding and accepting find the link with Between, which ignores who asked
 * whom, and answer through Entry and Describe from the caller's side. Status, activity and blocks
 * live on the accounts instead, so SetPresence and SetBlocks change those, and the other handlers
 * read them there.
 */
#include "tools/apiserver/Friends.h"

#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "game/backend/FriendCodes.h"
#include "tools/apiserver/World.h"

#include <algorithm>

using namespace Served;

namespace {
constexpr int MostFriends = 50;                 // including open requests
// With a renewal every 60 seconds, one missed renewal leaves a gap of 120 seconds and the player
// stays visible; two leave 180 and the player shows as offline.
constexpr std::int64_t PresenceLasts = 150'000; // milliseconds; the game renews it every minute
constexpr int ShortestQuery = 2;
constexpr std::size_t MostHits = 20;
} // namespace

void Friends::AddRoutes(Router& router) {
    router.On("GET /api/friends", [this](const Call& call) {
        const std::string& me = world.Accounts.Require(call).Id;
        JsonValue::List friends;
        for (const Friendship& friendship : friendships)
            if (friendship.From == me || friendship.To == me) friends.emplace_back(Describe(friendship, me));
        return JsonValue::Object{{"friends", std::move(friends)}};
    });
    router.On("POST /api/friends", [this](const Call& call) { return Add(call); });
    router.On("POST /api/friends/*/accept", [this](const Call& call) { return Accept(call); });
    router.On("DELETE /api/friends/*", [this](const Call& call) {
        const std::string& me = world.Accounts.Require(call).Id;
        // Joins matches both directions, so this ends a friendship, withdraws a sent request or
        // declines a received one. If nothing matches, the answer is the same, so a repeated call
        // does no harm.
        std::erase_if(friendships, [&](const Friendship& one) { return one.Joins(me, call.Names[0]); });
        return JsonValue::Object();
    });
    router.On("POST /api/presence", [this](const Call& call) { return SetPresence(call); });
    router.On("PUT /api/blocks", [this](const Call& call) { return SetBlocks(call); });
    router.On("GET /api/players/search", [this](const Call& call) { return Search(call); });
}

// The pointer leads into the vector and holds only until an entry is added or erased. Add calls
// this before inserting, which keeps a pair of players to one entry.
Friends::Friendship* Friends::Between(std::string_view one, std::string_view other) {
    const auto found =
        std::ranges::find_if(friendships, [&](const Friendship& each) { return each.Joins(one, other); });
    return found == friendships.end() ? nullptr : &*found;
}

bool Friends::AreFriends(std::string_view one, std::string_view other) const {
    return std::ranges::any_of(friendships,
                               [&](const Friendship& each) { return each.Accepted && each.Joins(one, other); });
}

// Describe dereferences the account it looks up without a check, so no link may outlive either of
// its accounts.
void Friends::Forget(std::string_view accountId) {
    std::erase_if(friendships, [&](const Friendship& one) { return one.From == accountId || one.To == accountId; });
}

std::string Friends::PresenceOf(const Account& account) const {
    // An account that has never set a status is offline whatever its SeenAt says. The limit itself
    // is excluded: 149,999 milliseconds after the last sign the status still shows, at 150,000 it
    // doesn't.
    const bool told = !account.Status.empty() && world.Now() - account.SeenAt < PresenceLasts;
    return told ? account.Status : "offline";
}

JsonValue::Object Friends::Describe(const Friendship& friendship, std::string_view me) const {
    const bool mine = friendship.From == me;
    const Account& other = *world.Accounts.Find(mine ? friendship.To : friendship.From);
    return {{"id", other.Id},
            {"name", other.Name},
            {"code", FriendCodes::FromPlayerId(other.Id)},
            {"state", friendship.Accepted ? "friend"
                      : mine              ? "outgoing"
                                          : "incoming"},
            {"presence", friendship.Accepted ? PresenceOf(other) : "offline"},
            {"activity", other.Activity},
            {"since", IsoTime(friendship.Since)},
            {"lastSeen", IsoTime(other.SeenAt)}};
}

JsonValue::Object Friends::Entry(const Friendship& friendship, std::string_view me) const {
    return {{"friend", Describe(friendship, me)}};
}

// The first field present decides, in the order code, username, id: a code that matches nobody
// doesn't fall back to the username. Null means that there is no such player, while malformed
// input throws.
const Account* Friends::Wanted(const JsonValue& body) {
    if (const JsonValue* given = body.Find("code")) {
        const std::optional<std::string> code = FriendCodes::Normalize(given->Text());
        if (!code) throw Refusal{400, "bad_code"};
        // Codes are computed from the ids, so finding one means computing the code of each account
        // until one equals the normalized input.
        for (const auto& [id, account] : world.Accounts.All())
            if (FriendCodes::FromPlayerId(id) == *code) return &account;
        return nullptr;
    }
    if (const JsonValue* username = body.Find("username")) {
        if (Unicode::UnitCount(Unicode::Trim(username->Text())) < ShortestQuery) throw Refusal{400, "name_too_short"};
        return world.Accounts.FindByUsername(username->Text());
    }
    const std::string id = RequiredText(body, "id");
    if (id.empty()) throw Refusal{400, "id_missing"};
    return world.Accounts.Find(id);
}

JsonValue::Object Friends::Add(const Call& call) {
    const Account& me = world.Accounts.Require(call);
    const Account* other = Wanted(call.Body);
    // A player who has blocked the caller gives the same answer as one who doesn't exist, so the
    // caller can't tell the two apart.
    if (!other || other->Blocked.contains(me.Id)) throw Refusal{404, "no_such_player"};
    // This compares addresses, so it depends on Wanted and Require both giving the stored account
    // and not a copy.
    if (other == &me) throw Refusal{400, "own_code"};
    if (Friendship* known = Between(me.Id, other->Id)) {
        // After this check only an open request from the other player is left. If A has asked B
        // and B now adds A, that entry becomes the friendship. No entry is added, so MostFriends
        // doesn't matter here.
        if (known->Accepted || known->From == me.Id) throw Refusal{409, "already_linked"};
        known->Accepted = true; // the other player had already sent a request
        known->Since = world.Now();
        return Entry(*known, me.Id);
    }
    // Links in both directions count, accepted or not: 30 friends, 15 sent and 5 received requests
    // make 50, and the next request is refused.
    const auto count =
        std::ranges::count_if(friendships, [&](const Friendship& one) { return one.From == me.Id || one.To == me.Id; });
    if (count >= MostFriends) throw Refusal{409, "friends_full"};
    friendships.push_back({me.Id, other->Id, false, world.Now()});
    return Entry(friendships.back(), me.Id);
}

JsonValue::Object Friends::Accept(const Call& call) {
    const std::string& me = world.Accounts.Require(call).Id;
    Friendship* known = Between(me, call.Names[0]);
    // Only the receiver can accept a request; its sender gets the same answer as if there were
    // none. Accepting an existing friendship again passes and changes nothing.
    if (!known || (!known->Accepted && known->From == me)) throw Refusal{404, "no_request"};
    // This has to look at Accepted before the next line sets it, or a repeated call would move the
    // start of the friendship to now.
    if (!known->Accepted) known->Since = world.Now();
    known->Accepted = true;
    return Entry(*known, me);
}

JsonValue::Object Friends::SetPresence(const Call& call) {
    Account& me = world.Accounts.Require(call);
    const std::string status = RequiredText(call.Body, "status"), activity = RequiredText(call.Body, "activity");
    // Everything is checked before the first write, so a refused call leaves the old presence in
    // place.
    if (status != "online" && status != "busy" && status != "away") throw Refusal{400, "bad_status"};
    me.Status = status;
    me.Activity = activity;
    me.SeenAt = world.Now();
    // The activity is stored as plain text, but if it parses as JSON with a "level", the account's
    // level follows it. Without one the level stays as it was, and a level that isn't a whole
    // number becomes 1.
    if (const Result<JsonValue> look = Json::Parse(activity); look && look->Find("level"))
        me.Level = Parse::Int((*look)["level"].Text()).value_or(1);
    return {};
}

// Blocking a player also ends the friendship. To blocked players, this one seems not to exist.
JsonValue::Object Friends::SetBlocks(const Call& call) {
    Account& me = world.Accounts.Require(call);
    if (!call.Body["blocked"].IsList()) throw Refusal{400, "blocked_missing"};
    // The new list is built apart and then replaces the old one as a whole, so a bad entry leaves
    // the old blocks untouched, and an empty list unblocks everyone.
    std::set<std::string> blocked;
    for (const JsonValue& player : call.Body["blocked"].Items()) blocked.insert(RequiredText(player, "id"));
    me.Blocked = std::move(blocked);
    // Links are removed whichever side sent the request. Unblocking later doesn't bring them back.
    std::erase_if(friendships, [&](const Friendship& one) {
        return (one.From == me.Id && me.Blocked.contains(one.To)) || (one.To == me.Id && me.Blocked.contains(one.From));
    });
    return {};
}

JsonValue::Object Friends::Search(const Call& call) {
    const Account& me = world.Accounts.Require(call);
    const auto given = call.Query.find("q");
    const std::string query(Unicode::Trim(given == call.Query.end() ? "" : given->second));
    if (Unicode::UnitCount(query) < ShortestQuery) throw Refusal{400, "query_too_short"};
    const std::string wanted = Unicode::ToLower(query);
    JsonValue::List players;
    for (const auto& [id, account] : world.Accounts.All()) {
        const bool matches = Unicode::ToLower(account.Name).find(wanted) != std::string::npos
                             || account.Username.find(wanted) != std::string::npos;
        // Players who have blocked the caller are left out, but those whom the caller has blocked
        // still appear.
        if (!matches || &account == &me || account.Blocked.contains(me.Id)) continue;
        players.emplace_back(JsonValue::Object{{"id", id},
                                               {"name", account.Name},
                                               {"code", FriendCodes::FromPlayerId(id)},
                                               {"presence", PresenceOf(account)},
                                               {"friend", AreFriends(me.Id, id)}});
        // The search stops at the twentieth hit in the order of the accounts, without ranking the
        // hits.
        if (players.size() == MostHits) break;
    }
    return {{"players", std::move(players)}};
}
