#pragma once

#include "game/backend/IFriendsService.h"
#include "game/offline/world/PretendFriends.h"

#include <optional>

// A friend list of simulated players, separate for each account on this device.
class MockFriends final : public IFriendsService, public Tasks::Host {
public:
    static constexpr const char* FileName = "friends.json";

    explicit MockFriends(MockBackend& provider) : owner(provider) {}

    const std::vector<FriendInfo>& All() const override { return all; }
    Task<> RefreshAsync() override;
    Task<FriendInfo> AddByCodeAsync(std::string code) override;
    Task<FriendInfo> AddByNameAsync(std::string name) override;
    Task<FriendInfo> AddByIdAsync(std::string playerId) override;
    Task<> AcceptAsync(std::string playerId) override;
    Task<> RemoveAsync(std::string playerId) override;
    Task<> SetPresenceAsync(Presence presence, std::string activityJson) override;
    Task<std::vector<PlayerSearchResult>> SearchPlayersAsync(std::string query) override;
    Task<> SyncBlocksAsync(std::vector<PlayerBlock>) override { return Finished(); }

    void Forget(); // drops the loaded friend list; call when another account has signed in
    void Tick(float seconds);

private:
    MockFriendsFile& File();
    MockFriendRecord* Find(std::string_view playerId);
    FriendInfo Add(std::string playerId, const std::string& code, const std::string& name);
    void Rebuild();
    void Save(); // saves the friend lists and raises Changed

    MockBackend& owner;
    std::vector<FriendInfo> all;
    std::optional<MockFriendsFile> file; // the friend lists stored on this device; loaded on first use
    float sinceStep = 0;                 // seconds since the simulated friends last acted
};
