#pragma once

#include "engine/store/Record.h"
#include "game/backend/IFriendsService.h"

class MockBackend;

// One of the player's relations, as it lies on the disk.
struct MockFriendRecord {
    std::string OwnerId; // whose friend list it stands on
    std::string PlayerId;
    std::string Name;
    std::string Code;
    FriendState State = FriendState::Friend;
    ::Presence Presence = ::Presence::Offline;
    std::string Activity; // what he shows: his look, and whether he plays
    std::string Meta;     // his look alone
    std::int64_t SinceUtc = 0;
    std::int64_t LastSeenUtc = 0;
    std::int64_t AcceptAtUtc = 0; // when he answers a request; 0 for never
    std::int64_t NextFlipUtc = 0; // when he comes, goes or begins a match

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

// Of all accounts of this device, the newest first.
struct MockFriendsFile {
    std::vector<MockFriendRecord> Items;
    std::int64_t NextIncomingUtc = 0; // when somebody asks next; 0 until the first look at the list

    void Describe(RecordFields& field) {
        field("Items", Items);
        field("NextIncomingUtc", NextIncomingUtc);
    }
};

// What pretended players do as friends: they answer requests, come and go, and ask by themselves.
namespace PretendFriends {
// Whom the player has just asked. Without a name he has the one the game knows, or any.
MockFriendRecord Asked(const MockBackend& world, const std::string& playerId, const std::string& code,
                       const std::string& name);
void Accept(const MockBackend& world, MockFriendRecord& request); // the player does
void ExpectRequest(const MockBackend& world, MockFriendsFile& file);
// Lets a moment pass for one player's friends; true when something changed.
bool Live(const MockBackend& world, MockFriendsFile& file, const std::string& ownerId);

// Strangers whose names begin with what was searched for, always the same ones.
std::vector<PlayerSearchResult> Strangers(std::string_view query, std::size_t count);
} // namespace PretendFriends
