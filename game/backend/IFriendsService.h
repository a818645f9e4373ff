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
    std::string Code; // raw
    FriendState State = FriendState::Friend;
    ::Presence Presence = ::Presence::Offline;
    std::string Activity; // what he is doing, as flat JSON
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

    Event<> Changed; // All changed

    // Friends, and requests in both directions. The list is alive: copy what must stay.
    virtual const std::vector<FriendInfo>& All() const = 0;
    virtual Task<> RefreshAsync() = 0;

    // These send a request and give its entry.
    virtual Task<FriendInfo> AddByCodeAsync(std::string code) = 0;
    virtual Task<FriendInfo> AddByNameAsync(std::string name) = 0; // the username
    virtual Task<FriendInfo> AddByIdAsync(std::string playerId) = 0;
    virtual Task<> AcceptAsync(std::string playerId) = 0;
    virtual Task<> RemoveAsync(std::string playerId) = 0; // the friend, or the request in either direction

    virtual Task<> SetPresenceAsync(Presence presence, std::string activityJson) = 0;
    virtual Task<std::vector<PlayerSearchResult>> SearchPlayersAsync(std::string query) = 0;
    virtual Task<> SyncBlocksAsync(std::vector<PlayerBlock> blocked) = 0; // the whole list
};
