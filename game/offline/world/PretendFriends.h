#pragma once

#include "engine/store/Record.h"
#include "game/backend/IFriendsService.h"

class MockBackend;

// A simulated friend or friend request, as stored in a JSON file.
struct MockFriendRecord {
    std::string OwnerId; // the account whose friend list contains the entry
    std::string PlayerId;
    std::string Name;
    std::string Code;
    FriendState State = FriendState::Friend;
    ::Presence Presence = ::Presence::Offline;
    std::string Activity; // look and current activity, as flat JSON
    std::string Meta;     // look only, as flat JSON
    std::int64_t SinceUtc = 0;
    std::int64_t LastSeenUtc = 0;
    std::int64_t AcceptAtUtc = 0; // when the simulated player accepts the request; 0 for never
    std::int64_t NextFlipUtc = 0; // when the simulated player next changes between offline, online and in a match

    void Describe(RecordFields& field) {
        field("OwnerId", OwnerId);
        field("PlayerId", PlayerId);
        field("Name", Name);
        field("Code", Code);
        field("State", State, FriendState::OutgoingRequest);
        field("Presence", Presence, ::Presence::Away);
        field("Activity", Activity);
        field("Meta", Meta);
        field("SinceUtc", SinceUtc);
        field("LastSeenUtc", LastSeenUtc);
        field("AcceptAtUtc", AcceptAtUtc);
        field("NextFlipUtc", NextFlipUtc);
    }
};

// The friend lists of all accounts on this device, newest entries first.
struct MockFriendsFile {
    std::vector<MockFriendRecord> Items;
    // Time of the next friend request from a simulated player; 0 until the friend list is first opened.
    std::int64_t NextIncomingUtc = 0;

    void Describe(RecordFields& field) {
        field("Items", Items);
        field("NextIncomingUtc", NextIncomingUtc);
    }
};

// Simulates friends: they accept requests, come online, play, and send requests themselves.
namespace PretendFriends {
// Creates the entry for a request sent by the player. If `name` is empty, the name known to the game or a random one is
// used.
MockFriendRecord Asked(const MockBackend& world, const std::string& playerId, const std::string& code,
                       const std::string& name);
void Accept(const MockBackend& world, MockFriendRecord& request); // turns a friend request into a friendship
void ExpectRequest(const MockBackend& world, MockFriendsFile& file);
// Updates the simulated friends of one account. Returns true if something changed.
bool Live(const MockBackend& world, MockFriendsFile& file, const std::string& ownerId);

// Search results: strangers whose names begin with the query. The same query always finds the same ones.
std::vector<PlayerSearchResult> Strangers(std::string_view query, std::size_t count);
} // namespace PretendFriends
