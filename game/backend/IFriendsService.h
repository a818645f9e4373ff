#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <cstdint>
#include <string>
#include <vector>

enum class FriendState { Friend, IncomingRequest, OutgoingRequest };
enum class Presence { Offline, Online, Busy, Away };

struct FriendInfo {
    std::string PlayerId;
    std::string Name;
    std::string Code; // the friend's code without prefix and dashes
    FriendState State = FriendState::Friend;
    ::Presence Presence = ::Presence::Offline;
    std::string Activity; // what the friend is doing, as flat JSON
    std::int64_t SinceUtc = 0;
    std::int64_t LastSeenUtc = 0;

    bool operator==(const FriendInfo&) const = default;
};

struct PlayerSearchResult {
    std::string PlayerId;
    std::string Name;
    std::string Code;
    ::Presence Presence = ::Presence::Offline;
    bool IsFriend = false;
};

struct PlayerBlock {
    std::string PlayerId;
    std::string Name;
};

class IFriendsService {
public:
    virtual ~IFriendsService() = default;

    Event<> Changed; // raised when the friend list returned by All() has changed

    // Friends, and friend requests in both directions. The list changes over time: copy entries that you keep.
    virtual const std::vector<FriendInfo>& All() const = 0;
    virtual Task<> RefreshAsync() = 0;

    // Three ways to send a friend request. Each returns the new entry in the friend list.
    virtual Task<FriendInfo> AddByCodeAsync(std::string code) = 0;
    virtual Task<FriendInfo> AddByNameAsync(std::string name) = 0; // `name` is the other player's username
    virtual Task<FriendInfo> AddByIdAsync(std::string playerId) = 0;
    virtual Task<> AcceptAsync(std::string playerId) = 0;
    virtual Task<> RemoveAsync(std::string playerId) = 0; // removes a friend, or a request sent or received

    virtual Task<> SetPresenceAsync(Presence presence, std::string activityJson) = 0;
    virtual Task<std::vector<PlayerSearchResult>> SearchPlayersAsync(std::string query) = 0;
    virtual Task<> SyncBlocksAsync(std::vector<PlayerBlock> blocked) = 0; // sends the complete list of blocked players
};
