#pragma once

#include "engine/store/Json.h"
#include "game/backend/IFriendsService.h"

// Friends at the game's server. The list and the player's own presence keep themselves up to date.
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
    float refreshTimer = 0, presenceTimer = 0; // seconds
    bool isBusy = false;                       // keeping up
    std::string status, activity;              // as last told; empty before the first time
};
