#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/backend/LobbyInfo.h"

#include <optional>

struct RoomCreateOptions {
    bool IsPublic = false;
    int LevelMin = 0;
    int LevelMax = 0;
    std::vector<std::string> Seats; // initial state of each seat in the room; empty for a room without seats
};

struct PublicRoomInfo {
    std::string Id;
    std::string Code;
    std::string HostId;
    std::string HostName;
    std::string Mode;
    int Players = 0;
    int Capacity = 0;
    int LevelMin = 0;
    int LevelMax = 0;
    bool CanJoin = true;
    std::string Reason; // why the player can't join the room
};

struct PublicRoomList {
    int Level = 1;        // the player's level as the server counts it
    int ClaimedLevel = 1; // the player's level as the game reported it
    bool Capped = false;
    std::vector<PublicRoomInfo> Rooms;
};

struct RoomInvite {
    std::string Id;
    std::string RoomId;
    std::string Code;
    std::string HostId;
    std::string HostName;
    std::string Mode;
    int Players = 0;
    int Capacity = 0;
    std::int64_t ExpiresUtc = 0;
};

// The rooms where players gather before a match. A player is in one room at most. All rooms returned are copies.
class ILobbyService {
public:
    virtual ~ILobbyService() = default;

    Event<const LobbyInfo&> Updated; // raised when the player's room has changed, before the task that caused it ends
    // Raised when the player has left the room; passes the reason. Current() is already empty.
    Event<std::string_view> Left;

    virtual std::optional<LobbyInfo> Current() const = 0;
    virtual bool InLobby() const = 0;

    virtual Task<LobbyInfo> CreateAsync(std::string name, int maxPlayers, bool isPrivate, TextMap data,
                                        TextMap memberData, std::optional<RoomCreateOptions> options) = 0;
    virtual Task<LobbyInfo> JoinByCodeAsync(std::string code, TextMap memberData) = 0;
    virtual Task<> LeaveAsync() = 0; // leaves the room without raising Left
    // Changes the room's data; for the host only. Keys not listed keep their value.
    virtual Task<> UpdateLobbyDataAsync(TextMap data) = 0;
    virtual Task<> UpdateMemberDataAsync(TextMap data) = 0; // changes the player's own data in the room
    virtual Task<> KickAsync(std::string playerId) = 0;
    virtual Task<std::optional<LobbyInfo>> RefreshAsync() = 0;
    // Starts the match. The address is the host's own if the match runs on the host's device, otherwise empty.
    virtual Task<LobbyInfo> StartAsync(std::string directAddress) = 0;
    virtual Task<> SetSeatAsync(int index, std::string state) = 0;
    virtual Task<> SetSettingsAsync(bool isPublic, int levelMin, int levelMax) = 0;
    virtual Task<> InviteAsync(std::string playerId, int seat) = 0;

    virtual Task<PublicRoomList> ListPublicAsync() = 0;
    virtual Task<std::vector<RoomInvite>> GetInvitesAsync() = 0;
    virtual Task<LobbyInfo> AcceptInviteAsync(std::string inviteId, TextMap memberData) = 0;
    virtual Task<> DeclineInviteAsync(std::string inviteId) = 0;
};
