/*
 * Keeps a local copy of the friend list, updates it from the server's answers, and reports the
 * player's presence. Adding, accepting and removing change the list only after ApiErrors::Ensure
 * has accepted the answer, so a failed request leaves it as it was. Changed() is called after the
 * list was updated. Tick drives the background work through KeepUp, one task at a time. The
 * presence to repeat comes from SetPresenceAsync; before its first call Tick reports none.
 */
#include "game/backend/rest/ApiFriends.h"

#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"
#include "game/player/GuestAccount.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float Timeout = 10, ShortTimeout = 8; // timeouts of requests, in seconds

// An unknown or missing word counts as offline.
Presence PresenceOf(std::string_view word) {
    if (word == "online") return Presence::Online;
    if (word == "busy") return Presence::Busy;
    return word == "away" ? Presence::Away : Presence::Offline;
}

std::string FriendPath(std::string_view playerId) { return "/api/friends/" + ApiClient::Escape(playerId); }

// Looks in the block list of the current profile, which may be missing. An empty id never counts
// as blocked.
bool IsBlocked(const FriendInfo& other) {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && !other.PlayerId.empty()
           && std::ranges::find(profile->Blocked, other.PlayerId, &BlockedPlayer::PlayerId) != profile->Blocked.end();
}
} // namespace

// Missing fields don't fail: without a known state the entry counts as a friend, and without an id
// it gets an empty PlayerId, which Put ignores.
FriendInfo ApiFriends::Info(const JsonValue& entry) {
    const std::string state = ApiJson::String(entry, "state");
    return {
        .PlayerId = ApiJson::String(entry, "id"),
        .Name = ApiJson::String(entry, "name"),
        .Code = ApiJson::String(entry, "code"),
        .State = state == "incoming"   ? FriendState::IncomingRequest
                 : state == "outgoing" ? FriendState::OutgoingRequest
                                       : FriendState::Friend,
        .Presence = PresenceOf(ApiJson::String(entry, "presence")),
        .Activity = ApiJson::String(entry, "activity", "{}"),
        .SinceUtc = ApiErrors::Utc(ApiJson::String(entry, "since")),
        .LastSeenUtc = ApiErrors::Utc(ApiJson::String(entry, "lastSeen")),
    };
}

Task<> ApiFriends::RefreshAsync() {
    const ApiResult result = co_await ApiClient::SendAuthedAsync("GET", "/api/friends", {}, {}, Timeout);
    ApiErrors::Ensure(result, "friends");
    // Cleared only after the check, and refilled without a co_await in between, so other
    // coroutines on this thread don't meet a half-filled list. Pointers to the old entries become
    // invalid here.
    all.clear();
    for (const JsonValue& entry : ApiJson::Rows(result.Json, "friends"))
        if (entry.IsObject()) all.push_back(Info(entry));
    // A refresh requested from outside also postpones the next one from Tick.
    refreshTimer = 0;
    Changed();
}

Task<FriendInfo> ApiFriends::AddByCodeAsync(std::string code) {
    return AddAsync(JsonValue::Object{{"code", std::move(code)}});
}
Task<FriendInfo> ApiFriends::AddByNameAsync(std::string name) {
    return AddAsync(JsonValue::Object{{"username", Unicode::Trim(name)}});
}
Task<FriendInfo> ApiFriends::AddByIdAsync(std::string playerId) {
    return AddAsync(JsonValue::Object{{"id", std::move(playerId)}});
}

Task<FriendInfo> ApiFriends::AddAsync(JsonValue who) {
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("POST", "/api/friends", ApiJson::Write(who), {}, Timeout);
    ApiErrors::Ensure(result, "add friend");
    FriendInfo added = Info(ApiJson::Object(result.Json, "friend"));
    Put(added);
    co_return added;
}

// Replaces the entry with the same id in place, or puts a new one at the front. In a list of A and
// B, a changed B stays second, while a new C becomes first.
void ApiFriends::Put(const FriendInfo& changed) {
    if (changed.PlayerId.empty()) return;
    const auto known = std::ranges::find(all, changed.PlayerId, &FriendInfo::PlayerId);
    if (known == all.end())
        all.insert(all.begin(), changed);
    else
        *known = changed;
    Changed();
}

Task<> ApiFriends::AcceptAsync(std::string playerId) {
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("POST", FriendPath(playerId) + "/accept", "{}", {}, Timeout);
    ApiErrors::Ensure(result, "accept");
    // The answer holds the friend's new entry, which takes the place of the request in the list.
    Put(Info(ApiJson::Object(result.Json, "friend")));
}

Task<> ApiFriends::RemoveAsync(std::string playerId) {
    const ApiResult result = co_await ApiClient::SendAuthedAsync("DELETE", FriendPath(playerId), {}, {}, Timeout);
    ApiErrors::Ensure(result, "remove friend");
    std::erase_if(all, [&](const FriendInfo& other) { return other.PlayerId == playerId; });
    Changed();
}

// Not a coroutine itself: the new status and activity are stored before it returns, so Tick
// repeats them later even if this request fails.
Task<> ApiFriends::SetPresenceAsync(Presence presence, std::string activityJson) {
    status = presence == Presence::Busy ? "busy" : presence == Presence::Away ? "away" : "online";
    activity = activityJson.empty() ? "{}" : std::move(activityJson);
    presenceTimer = 0;
    return PostPresenceAsync();
}

Task<> ApiFriends::PostPresenceAsync() {
    const JsonValue body = JsonValue::Object{{"status", status}, {"activity", activity}};
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("POST", "/api/presence", ApiJson::Write(body), {}, ShortTimeout);
    // A refusal is only logged, because Tick repeats the report anyway. If there was no answer,
    // nothing is logged.
    if (!result.Ok && !result.Unreachable) Log::Info(fmt::format("[Quorbel] Durum gönderilemedi: {}", result.Reason()));
}

Task<std::vector<PlayerSearchResult>> ApiFriends::SearchPlayersAsync(std::string query) {
    const ApiResult result = co_await ApiClient::SendAuthedAsync(
        "GET", "/api/players/search?q=" + ApiClient::Escape(query), {}, {}, ShortTimeout);
    ApiErrors::Ensure(result, "search");
    std::vector<PlayerSearchResult> hits;
    for (const JsonValue& player : ApiJson::Rows(result.Json, "players")) {
        if (!player.IsObject()) continue;
        hits.push_back({
            .PlayerId = ApiJson::String(player, "id"),
            .Name = ApiJson::String(player, "name"),
            .Code = ApiJson::String(player, "code"),
            .Presence = PresenceOf(ApiJson::String(player, "presence")),
            .IsFriend = ApiJson::Bool(player, "friend"),
        });
    }
    co_return hits;
}

Task<> ApiFriends::SyncBlocksAsync(std::vector<PlayerBlock> blocked) {
    JsonValue::List players;
    for (const PlayerBlock& player : blocked)
        players.push_back(JsonValue::Object{{"id", player.PlayerId}, {"name", player.Name}});
    const JsonValue body = JsonValue::Object{{"blocked", std::move(players)}};
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("PUT", "/api/blocks", ApiJson::Write(body), {}, Timeout);
    ApiErrors::Ensure(result, "blocks");
    std::erase_if(all, IsBlocked); // removes blocked friends from the list, also those blocked since the request
    Changed();
}

// The timers stand still while a background task runs, the server is unreachable or there is no
// token source. At most one task starts per call: if both are due, presence goes first and the
// refresh follows in a later call.
void ApiFriends::Tick(float seconds) {
    if (isBusy || !ApiClient::Reachable() || !ApiClient::TokenSource) return;
    refreshTimer += seconds;
    presenceTimer += seconds;
    if (presenceTimer >= PresenceSeconds && !status.empty()) {
        // Reset before the request, so a failed report is tried again after PresenceSeconds and
        // not in the next call.
        presenceTimer = 0;
        KeepUp(true).Detach();
    } else if (refreshTimer >= RefreshSeconds) {
        refreshTimer = 0;
        KeepUp(false).Detach();
    }
}

// Runs detached, so nobody awaits it to receive an exception. Exceptions are therefore caught
// here, and `isBusy` is cleared after that; if it stayed true, Tick would start nothing more.
Task<> ApiFriends::KeepUp(bool withPresence) {
    isBusy = true;
    try {
        co_await (withPresence ? PostPresenceAsync() : RefreshAsync());
    } catch (const std::exception& failure) {
        Log::Info(fmt::format("[Quorbel] Arkadaş yenilemesi: {}", failure.what()));
    }
    isBusy = false;
}
