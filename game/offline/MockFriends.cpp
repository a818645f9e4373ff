/*
 * Keeps simulated friends for each account in one stored file and gives the game a sorted copy of
 * the signed-in account's entries. The file's records are the source: the copy is rebuilt from
 * them after each load and each save. Operations that change the list wait for a simulated delay,
 * alter the records and call Save, which writes, rebuilds and raises Changed in that order. Tick
 * lets the simulated friends act in between.
 */
#include "game/offline/MockFriends.h"

#include "engine/base/Unicode.h"
#include "game/backend/BackendClock.h"
#include "game/backend/BackendError.h"
#include "game/backend/FriendCodes.h"
#include "game/offline/MockBackend.h"

#include <algorithm>
#include <tuple>

namespace {
constexpr float StepSeconds = 1;
constexpr int MaxRelations = 50; // most friends per account, including requests
constexpr int ShortestQuery = 2;
constexpr std::size_t SearchResults = 8;

FriendInfo InfoOf(const MockFriendRecord& record) {
    return {.PlayerId = record.PlayerId,
            .Name = record.Name,
            .Code = record.Code,
            .State = record.State,
            .Presence = record.Presence,
            .Activity = record.Activity,
            .SinceUtc = record.SinceUtc,
            .LastSeenUtc = record.LastSeenUtc};
}

// Sort key of the friend list: received requests first, then friends (those online before the others), then sent
// requests.
auto PlaceOf(const FriendInfo& entry) {
    const int group = entry.State == FriendState::IncomingRequest ? 0 : entry.State == FriendState::Friend ? 1 : 2;
    // Tuples compare from left to right and false sorts before true, so players who are online
    // come first. The negated time then puts the newest relation first.
    return std::tuple(group, entry.Presence == Presence::Offline, -entry.SinceUtc);
}
} // namespace

MockFriendsFile& MockFriends::File() {
    if (!file) {
        file = owner.Store.Read<MockFriendsFile>(FileName);
        // Rebuild reads the member directly instead of calling File, so this cannot recurse.
        Rebuild();
    }
    return *file;
}

// Returns the signed-in account's record of this player, or null if there is none or no account is
// signed in. The pointer leads into file->Items, so an insert, an erase or a reload makes it
// invalid.
MockFriendRecord* MockFriends::Find(std::string_view playerId) {
    const std::string me = owner.PlayerId();
    const auto found = std::ranges::find_if(File().Items, [&](const MockFriendRecord& record) {
        return record.OwnerId == me && record.PlayerId == playerId;
    });
    return me.empty() || found == file->Items.end() ? nullptr : &*found;
}

void MockFriends::Rebuild() {
    const std::string me = owner.PlayerId();
    all.clear();
    if (!file || me.empty()) return;
    for (const MockFriendRecord& record : file->Items)
        if (record.OwnerId == me) all.push_back(InfoOf(record));
    std::ranges::sort(all, {}, PlaceOf);
}

void MockFriends::Save() {
    owner.Store.Write(FileName, File());
    Rebuild();
    Changed();
}

void MockFriends::Forget() {
    file.reset();
    all.clear();
    Changed();
}

Task<> MockFriends::RefreshAsync() {
    co_await owner.Latency(1.1f);
    owner.RequirePlayerId();
    file.reset();
    if (owner.Options.SimulateWorld) {
        PretendFriends::ExpectRequest(owner, File());
        Save();
    } else {
        all.clear();
        Changed();
    }
}

Task<FriendInfo> MockFriends::AddByCodeAsync(std::string code) {
    co_await owner.Latency(1.3f);
    owner.RequireWorld("friends");
    const std::optional<std::string> raw = FriendCodes::Normalize(code);
    if (!raw) throw BackendException(BackendErrorCode::InvalidInput, "not a friend code");
    if (*raw == FriendCodes::FromPlayerId(owner.RequirePlayerId()))
        throw BackendException(BackendErrorCode::InvalidInput, "own code");
    // The id is derived from the code, so entering the same code again finds the same record
    // instead of creating a second one.
    co_return Add("m_code_" + *raw, *raw, {});
}

Task<FriendInfo> MockFriends::AddByNameAsync(std::string name) {
    co_await owner.Latency(1.3f);
    owner.RequireWorld("friends");
    const std::string typed(Unicode::Trim(name));
    if (Unicode::UnitCount(typed) < ShortestQuery)
        throw BackendException(BackendErrorCode::InvalidInput, "name too short");
    // For example, " Blue Fox " gives the id "m_name_blue_fox", and the friend code is then
    // computed from that id.
    std::string id = "m_name_" + Unicode::ToLower(typed);
    std::ranges::replace(id, ' ', '_');
    co_return Add(id, FriendCodes::FromPlayerId(id), typed);
}

Task<FriendInfo> MockFriends::AddByIdAsync(std::string playerId) {
    co_await owner.Latency(1);
    owner.RequireWorld("friends");
    if (playerId.empty()) throw BackendException(BackendErrorCode::InvalidInput, "no id");
    co_return Add(playerId, FriendCodes::FromPlayerId(playerId), {});
}

// Last step of all three ways to add a player. A received request becomes a friendship, any other
// existing record is refused, and an unknown player gets a new record at the front.
FriendInfo MockFriends::Add(std::string playerId, const std::string& code, const std::string& name) {
    const std::string me = owner.RequirePlayerId();
    if (MockFriendRecord* known = Find(playerId)) {
        if (known->State != FriendState::IncomingRequest)
            throw BackendException(BackendErrorCode::AlreadyExists, "already on the list");
        known->State = FriendState::Friend; // the other player had already sent a request: accept it
        known->SinceUtc = BackendClock::NowUtc();
    } else {
        if (std::ranges::count(File().Items, me, &MockFriendRecord::OwnerId) >= MaxRelations)
            throw BackendException(BackendErrorCode::Full, "list full");
        MockFriendRecord asked = PretendFriends::Asked(owner, playerId, code, name);
        asked.OwnerId = me;
        file->Items.insert(file->Items.begin(), std::move(asked));
    }
    // Looks the record up again because the insert may have moved the items. The result is copied
    // before Save, whose Changed listeners may alter the list.
    const FriendInfo entry = InfoOf(*Find(playerId));
    Save();
    return entry;
}

Task<> MockFriends::AcceptAsync(std::string playerId) {
    co_await owner.Latency(0.8f);
    MockFriendRecord* request = Find(playerId);
    if (!request) throw BackendException(BackendErrorCode::NotFound, "no request");
    PretendFriends::Accept(owner, *request);
    Save();
}

Task<> MockFriends::RemoveAsync(std::string playerId) {
    co_await owner.Latency(0.8f);
    // Find has loaded the file, so file->Items can be used directly. The pointer's distance from
    // the start of the array is the index to erase. An unknown id is not an error.
    if (const MockFriendRecord* gone = Find(playerId))
        file->Items.erase(file->Items.begin() + (gone - file->Items.data()));
    Save();
}

// Does nothing: offline, no real players can see whether the player is online.
Task<> MockFriends::SetPresenceAsync(Presence, std::string) { co_await owner.Latency(0.3f); }

Task<std::vector<PlayerSearchResult>> MockFriends::SearchPlayersAsync(std::string query) {
    co_await owner.Latency(0.7f);
    owner.RequireWorld("search");
    const std::string_view typed = Unicode::Trim(query);
    if (Unicode::UnitCount(typed) < ShortestQuery)
        throw BackendException(BackendErrorCode::InvalidInput, "query too short");

    std::vector<PlayerSearchResult> found;
    for (const FriendInfo& entry : all)
        if (entry.State == FriendState::Friend
            && Unicode::ToLower(entry.Name).find(Unicode::ToLower(typed)) != std::string::npos)
            found.push_back({entry.PlayerId, entry.Name, entry.Code, entry.Presence, true});
    // Strangers fill the result up to eight entries: with three matching friends, five are asked
    // for. If more than eight friends match, they are all kept.
    if (found.size() < SearchResults)
        std::ranges::move(PretendFriends::Strangers(typed, SearchResults - found.size()), std::back_inserter(found));
    co_return found;
}

void MockFriends::Tick(float seconds) {
    sinceStep += seconds;
    // Tests the member instead of calling File, so ticking does not load the list. The timer then
    // restarts from zero, so a long frame causes one step, not several.
    if (!file || sinceStep < StepSeconds) return;
    sinceStep = 0;
    const std::string me = owner.PlayerId();
    if (!me.empty() && PretendFriends::Live(owner, *file, me)) Save();
}
