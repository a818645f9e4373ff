#pragma once

#include "game/backend/ILobbyService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiRooms.h"

// Rooms on the game's server. The room the player is in is polled for changes.
class ApiLobbies final : public ILobbyService, public Tasks::Host {
public:
    static constexpr float PollSeconds = 1.5f; // seconds between the server's answer and the next poll of the room
    // Leave the room after this many seconds without an answer from the server.
    static constexpr float LostAfterSeconds = 20;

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
    std::string RoomPath(std::string_view suffix = {}) const; // URL path of the current room; throws if there is none
    Task<LobbyInfo> Enter(std::string path, JsonValue body, std::string purpose);
    // Sends a change to the current room. Returns none if the player has left the room before the answer arrived.
    Task<std::optional<LobbyInfo>> Change(std::string suffix, JsonValue body, std::string purpose, float timeout = 8);
    LobbyInfo Adopt(const ApiResult& result, std::string_view purpose);
    void Hold(ApiRooms::Snapshot fresh);
    void Forget();

    Task<> Poll();
    void Follow(const ApiResult& answer);
    void Lose(std::string_view why);

    std::optional<LobbyInfo> current;
    int version = 0;
    // Counts how often the player entered or left a room, to detect answers that belong to an earlier room.
    int stay = 0;
    int changes = 0; // counts the player's own changes, to discard poll answers that are older than the last change
    float pollTimer = 0;
    bool isPolling = false;
    std::optional<double> failingSince; // time of the first unanswered poll, in seconds since the game started
};
