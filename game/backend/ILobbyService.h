#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/backend/LobbyInfo.h"

#include <optional>

struct RoomCreateOptions {
    bool IsPublic = false;
    int LevelMin = 0;
    int LevelMax = 0;
    std::vector<std::string> Seats; // the state of each; none makes a room without seats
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
    std::string Reason; // why not
};

struct PublicRoomList {
    int Level = 1;        // that counted for the player
    int ClaimedLevel = 1; // that he named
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

// The player is in one room at most. All rooms that are handed out are copies.
class ILobbyService {
public:
    virtual ~ILobbyService() = default;

    Event<const LobbyInfo&> Updated; // before the task of the operation that changed it ends
    Event<std::string_view> Left;    // why the room is gone; it is gone already

    virtual std::optional<LobbyInfo> Current() const = 0;
    virtual bool InLobby() const = 0;

    virtual Task<LobbyInfo> CreateAsync(std::string name, int maxPlayers, bool isPrivate, TextMap data,
                                        TextMap memberData, std::optional<RoomCreateOptions> options) = 0;
    virtual Task<LobbyInfo> JoinByCodeAsync(std::string code, TextMap memberData) = 0;
    virtual Task<> LeaveAsync() = 0;                        // without Left
    virtual Task<> UpdateLobbyDataAsync(TextMap data) = 0;  // the host; keys that are not named stay
    virtual Task<> UpdateMemberDataAsync(TextMap data) = 0; // the player's own
    virtual Task<> KickAsync(std::string playerId) = 0;
    virtual Task<std::optional<LobbyInfo>> RefreshAsync() = 0;
    // The host's own address is for a match that he serves himself, else it is empty.
    virtual Task<LobbyInfo> StartAsync(std::string directAddress) = 0;
    virtual Task<> SetSeatAsync(int index, std::string state) = 0;
    virtual Task<> SetSettingsAsync(bool isPublic, int levelMin, int levelMax) = 0;
    virtual Task<> InviteAsync(std::string playerId, int seat) = 0;

    virtual Task<PublicRoomList> ListPublicAsync() = 0;
    virtual Task<std::vector<RoomInvite>> GetInvitesAsync() = 0;
    virtual Task<LobbyInfo> AcceptInviteAsync(std::string inviteId, TextMap memberData) = 0;
    virtual Task<> DeclineInviteAsync(std::string inviteId) = 0;
};
