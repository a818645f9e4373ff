#pragma once

#include "game/backend/ILobbyService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiRooms.h"

// Rooms at the game's server. The one that the player is in is asked for its changes all the time.
class ApiLobbies final : public ILobbyService, public Tasks::Host {
public:
    static constexpr float PollSeconds = 1.5f;    // between an answer and the next question
    static constexpr float LostAfterSeconds = 20; // without an answer

    std::optional<LobbyInfo> Current() const override { return current; }
    bool InLobby() const override { return current.has_value(); }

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
    void Stop();

private:
    std::string RoomPath(std::string_view suffix = {}) const; // fails without a room
    Task<LobbyInfo> Enter(std::string path, JsonValue body, std::string purpose);
    // Something in the room changes. None when the player has left before the answer came.
    Task<std::optional<LobbyInfo>> Change(std::string suffix, JsonValue body, std::string purpose, float timeout = 8);
    LobbyInfo Adopt(const ApiResult& result, std::string_view purpose);
    void Hold(ApiRooms::Snapshot fresh);
    void Forget();

    Task<> Poll();
    void Follow(const ApiResult& answer);
    void Lose(std::string_view why);

    std::optional<LobbyInfo> current;
    int version = 0;
    int stay = 0;    // counts rooms entered and left: an answer from an earlier stay means nothing any more
    int changes = 0; // the player's own: what was asked before the last one is out of date
    float pollTimer = 0;
    bool isPolling = false;
    std::optional<double> failingSince; // seconds since the start
};
