/*
 * Plays the other side of the friend list by editing stored records. Asked() creates an outgoing
 * request with a time of acceptance; each call of Live() compares the stored UTC times with the
 * present to turn due requests into friendships, change presences and add a request from a
 * stranger. That request needs ExpectRequest() first, because a time of 0 holds it back. Nothing
 * is saved here: the result of Live() tells the caller whether the records have changed.
 */
#include "game/offline/world/PretendFriends.h"

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "game/backend/BackendClock.h"
#include "game/backend/FlatJson.h"
#include "game/backend/FriendCodes.h"
#include "game/offline/MockBackend.h"

namespace {
// Time until simulated players send friend requests, in seconds.
constexpr float FirstRequestAfter = 240, NextRequestAfter = 900;
// Share of friends who are online or offline; the others are in a match.
constexpr float OnlineShare = 0.55f, OfflineShare = 0.25f;

constexpr std::string_view Suffixes[] = {"", "Star", "99", "_TR", "Kid", "Jelly", "Pro", "ix", "Boom", "Muz"};

// The speed shortens the wait: at speed 2, 240 seconds become 120. The fraction is cut off, so a
// short wait can become 0.
std::int64_t After(const MockBackend& world, float seconds) {
    return BackendClock::NowUtc() + static_cast<std::int64_t>(seconds / world.Speed());
}
std::int64_t Between(const MockBackend& world, float from, float to) { return After(world, Random::Range(from, to)); }

// Starts from Meta, which holds the look only, so that nothing of the previous activity is left
// over.
std::string Doing(const MockFriendRecord& record, const char* mode) {
    TextMap activity = FlatJson::Read(record.Meta);
    activity.Set("mode", mode);
    return FlatJson::Write(activity);
}

void Show(MockFriendRecord& record, Presence presence, const char* mode) {
    record.Presence = presence;
    record.Activity = Doing(record, mode);
    if (presence != Presence::Offline) record.LastSeenUtc = BackendClock::NowUtc();
}

// One draw decides: below 0.55 is online, from there to 0.8 offline, and the rest in a match. The
// current state plays no part, so a friend may also stay as they were.
void ComeOrGo(MockFriendRecord& record) {
    const float chance = Random::Value();
    if (chance < OnlineShare)
        Show(record, Presence::Online, "menu");
    else if (chance < OnlineShare + OfflineShare)
        Show(record, Presence::Offline, "menu");
    else
        Show(record, Presence::Busy, "match");
}

MockFriendRecord Asking(const MockBackend& world) {
    // The mask keeps the low 31 bits, so that the time fits into a non-negative int.
    SeededRandom random(static_cast<int>(BackendClock::NowUtc() & 0x7FFFFFFF));
    MockFriendRecord record;
    record.PlayerId = "m_in_" + Crypto::Guid().substr(0, 10);
    record.Code = FriendCodes::FromPlayerId(record.PlayerId);
    record.Name = world.RandomName(random);
    record.Activity = record.Meta = world.RandomMetadata(random);
    record.State = FriendState::IncomingRequest;
    record.Presence = Presence::Online;
    record.SinceUtc = record.LastSeenUtc = BackendClock::NowUtc();
    return record;
}
} // namespace

MockFriendRecord PretendFriends::Asked(const MockBackend& world, const std::string& playerId, const std::string& code,
                                       const std::string& name) {
    // The id is the seed, so repeated requests to the same player draw from the same random
    // sequence.
    SeededRandom random(MockBackend::StableHash(playerId));
    MockFriendRecord record;
    record.PlayerId = playerId;
    record.Code = code;
    record.Name = name.empty() ? world.KnownName(playerId) : name;
    if (record.Name.empty()) record.Name = world.RandomName(random);
    record.Meta = world.KnownMetadata(playerId);
    if (record.Meta.empty()) record.Meta = world.RandomMetadata(random);
    record.Activity = record.Meta;
    record.State = FriendState::OutgoingRequest;
    record.SinceUtc = record.LastSeenUtc = BackendClock::NowUtc();
    // At speed 10 the wait of 4 to 9 seconds is cut to 0. The request then still gets a time one
    // second ahead.
    record.AcceptAtUtc = std::max(Between(world, 4, 9), BackendClock::NowUtc() + 1);
    record.NextFlipUtc = record.AcceptAtUtc + 2;
    return record;
}

// AcceptAtUtc can keep its old value, because Live() doesn't look at it once the state is Friend.
void PretendFriends::Accept(const MockBackend& world, MockFriendRecord& request) {
    request.State = FriendState::Friend;
    request.SinceUtc = BackendClock::NowUtc();
    request.Presence = Presence::Online;
    request.NextFlipUtc = Between(world, 30, 90);
}

void PretendFriends::ExpectRequest(const MockBackend& world, MockFriendsFile& file) {
    // A time that is already set stays, even if it has passed, so further calls don't put the
    // request off.
    if (file.NextIncomingUtc == 0) file.NextIncomingUtc = After(world, FirstRequestAfter);
}

bool PretendFriends::Live(const MockBackend& world, MockFriendsFile& file, const std::string& ownerId) {
    const std::int64_t now = BackendClock::NowUtc();
    bool hasChanged = false, hasFriend = false, isAsked = false;
    for (MockFriendRecord& record : file.Items) {
        if (record.OwnerId != ownerId) continue;
        if (record.State == FriendState::IncomingRequest) {
            isAsked = true;
        } else if (record.State == FriendState::Friend) {
            // Set before the time check: a friend counts for new requests even if nothing about
            // them changes now.
            hasFriend = true;
            if (now < record.NextFlipUtc) continue;
            ComeOrGo(record);
            record.NextFlipUtc = Between(world, 40, 140);
            hasChanged = true;
        } else if (record.AcceptAtUtc > 0 && now >= record.AcceptAtUtc) {
            record.State = FriendState::Friend;
            record.SinceUtc = now;
            Show(record, Presence::Online, "menu");
            record.NextFlipUtc = Between(world, 25, 70);
            hasChanged = true;
        }
    }
    // A stranger asks only if the account has a friend, no other request is waiting and the time
    // has come. A friendship that began in this pass counts from the next one. The time is shared
    // by all accounts in the file.
    if (!hasFriend || isAsked || file.NextIncomingUtc == 0 || now < file.NextIncomingUtc) return hasChanged;

    MockFriendRecord stranger = Asking(world);
    stranger.OwnerId = ownerId;
    // Inserted only after the loop, whose iterators would become invalid.
    file.Items.insert(file.Items.begin(), std::move(stranger));
    file.NextIncomingUtc = After(world, NextRequestAfter);
    return true;
}

std::vector<PlayerSearchResult> PretendFriends::Strangers(std::string_view query, std::size_t count) {
    std::size_t second = 0;
    // Moves `second` past the first character, which can take several bytes, so that the cut
    // doesn't split it.
    Unicode::Next(query, second);
    const std::string name = Unicode::ToUpper(query.substr(0, second)) + Unicode::ToLower(query.substr(second));
    // The lower-case query is the seed, so "ada" and "ADA" show the same presences.
    SeededRandom random(MockBackend::StableHash(Unicode::ToLower(query)));

    std::vector<PlayerSearchResult> found;
    for (const std::string_view suffix : Suffixes) {
        if (found.size() >= count) break;
        PlayerSearchResult& stranger = found.emplace_back();
        stranger.Name = name + std::string(suffix);
        // Id and code follow from the name alone, so a stranger found again is the same player.
        stranger.PlayerId = "m_search_" + Unicode::ToLower(stranger.Name);
        stranger.Code = FriendCodes::FromPlayerId(stranger.PlayerId);
        const double chance = random.NextDouble();
        stranger.Presence = chance < 0.45 ? Presence::Online : chance < 0.6 ? Presence::Busy : Presence::Offline;
    }
    return found;
}
