#pragma once

#include "game/backend/ILobbyService.h"
#include "game/offline/world/PretendRoom.h"

// Rooms in which all members but the player are simulated. They are kept in memory only.
class MockLobby final : public ILobbyService, public Tasks::Host {
public:
    explicit MockLobby(MockBackend& provider) : owner(provider) {}

    std::optional<LobbyInfo> Current() const override;
    bool InLobby() const override { return room.has_value(); }

    Task<LobbyInfo> CreateAsync(std::string name, int maxPlayers, bool isPrivate, TextMap data, TextMap memberData,
                                std::optional<RoomCreateOptions> options) override;
    Task<LobbyInfo> JoinByCodeAsync(std::string code, TextMap memberData) override;
    Task<> LeaveAsync() override;
    Task<> UpdateLobbyDataAsync(TextMap data) override;
    Task<> UpdateMemberDataAsync(TextMap data) override;
    Task<> KickAsync(std::string playerId) override;
    Task<std::optional<LobbyInfo>> RefreshAsync() override;
    Task<LobbyInfo> StartAsync(std::string directAddress) override;
    Task<> SetSeatAsync(int index, std::string state) override;
    Task<> SetSettingsAsync(bool isPublic, int levelMin, int levelMax) override;
    Task<> InviteAsync(std::string playerId, int seat) override;
    Task<PublicRoomList> ListPublicAsync() override;
    Task<std::vector<RoomInvite>> GetInvitesAsync() override;
    Task<LobbyInfo> AcceptInviteAsync(std::string inviteId, TextMap memberData) override;
    Task<> DeclineInviteAsync(std::string inviteId) override;

    void Tick(float seconds);
    RoomInvite QueueInvite(); // adds an invitation from a simulated player
    // Makes the simulated host start the match now; false unless the player is a guest in a room.
    bool PretendHostStarts();

private:
    std::string RoomId() const { return room ? room->Info.Id : std::string(); }
    PretendRoom& RequireRoom(const std::string& id);
    PretendRoom& RequireHost(const std::string& id);
    LobbyInfo EnterAsGuest(LobbyInfo entered, TextMap memberData);
    LobbyInfo Change(); // raises Updated and returns a copy of the room
    std::string NameOf(const std::string& playerId) const;

    MockBackend& owner;
    std::optional<PretendRoom> room;
    std::vector<RoomInvite> incoming;
};
