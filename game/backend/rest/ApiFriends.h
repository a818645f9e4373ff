#pragma once

#include "engine/store/Json.h"
#include "game/backend/IFriendsService.h"

// Friends on the game's server. Regularly refreshes the friend list and reports the player's own presence.
class ApiFriends final : public IFriendsService, public Tasks::Host {
public:
    static constexpr float RefreshSeconds = 45, PresenceSeconds = 60;

    static FriendInfo Info(const JsonValue& entry);

    const std::vector<FriendInfo>& All() const override { return all; }
    Task<> RefreshAsync() override;
    Task<FriendInfo> AddByCodeAsync(std::string code) override;
    Task<FriendInfo> AddByNameAsync(std::string name) override;
    Task<FriendInfo> AddByIdAsync(std::string playerId) override;
    Task<> AcceptAsync(std::string playerId) override;
    Task<> RemoveAsync(std::string playerId) override;
    Task<> SetPresenceAsync(Presence presence, std::string activityJson) override;
    Task<std::vector<PlayerSearchResult>> SearchPlayersAsync(std::string query) override;
    Task<> SyncBlocksAsync(std::vector<PlayerBlock> blocked) override;

    void Tick(float seconds);

private:
    Task<FriendInfo> AddAsync(JsonValue who);
    Task<> PostPresenceAsync();
    Task<> KeepUp(bool withPresence);
    void Put(const FriendInfo& changed);

    std::vector<FriendInfo> all;
    float refreshTimer = 0, presenceTimer = 0; // seconds since the last refresh and the last presence report
    bool isBusy = false;                       // true while a refresh or a presence report is running
    std::string status, activity;              // last presence sent to the server; empty before the first one
};
