#pragma once

#include "game/backend/BackendOptions.h"
#include "game/backend/IAuthService.h"
#include "game/backend/IBackendProvider.h"
#include "game/offline/MockStore.h"

#include <memory>

class MockAuth;
class MockCloudSave;
class MockFriends;
class MockLeaderboards;
class MockLobby;
class MockRemoteConfig;

// The backend provider for offline play. Accounts, saves and configuration are stored in files on this device. Features
// that need other players fail, unless BackendOptions::SimulateWorld is set: then the players are simulated.
class MockBackend final : public IBackendProvider, public Tasks::Host {
public:
    MockBackend();
    ~MockBackend() override;

    std::string Name() const override;
    BackendMode Mode() const override { return BackendMode::Offline; }
    IAuthService& Auth() override;
    ICloudSaveService& CloudSave() override;
    ILeaderboardService& Leaderboards() override;
    IFriendsService& Friends() override;
    ILobbyService& Lobbies() override;
    IRemoteConfigService& Config() override;

    Task<bool> InitializeAsync(BackendOptions options) override;
    // True once the first InitializeAsync() has begun. Signing in takes up to a second longer.
    bool Initialized() const { return initialized; }
    void Tick(float seconds) override;
    void Shutdown() override {} // the offline backend has no background work to stop

    // Settings and file storage, shared by the offline services below.
    BackendOptions Options;
    MockStore Store{Options};

    std::string PlayerId() const;        // the signed-in player's id, or empty
    std::string RequirePlayerId() const; // the signed-in player's id; throws if nobody is signed in
    void RequireWorld(std::string_view what) const;
    void ForgetAccount(); // drops the previous account's data; call when another account has signed in

    // Waits as long as a server would take to answer. Operations wait first and then do all their work at once.
    Task<> Latency(float scale) const;
    float Speed() const; // speed at which simulated players act

    // A simulated player's data is drawn from a generator seeded with their id, so it is always the same.
    std::string RandomName(SeededRandom& random) const;
    std::string RandomMetadata(SeededRandom& random) const; // a random creature look, as flat JSON
    static int StableHash(std::string_view text);
    // Name and look of a player known to the game, such as a bot. Empty for all others.
    std::string KnownName(std::string_view playerId) const;
    std::string KnownMetadata(std::string_view playerId) const;

private:
    std::unique_ptr<MockAuth> auth;
    std::unique_ptr<MockCloudSave> cloud;
    std::unique_ptr<MockLeaderboards> boards;
    std::unique_ptr<MockFriends> friends;
    std::unique_ptr<MockLobby> lobby;
    std::unique_ptr<MockRemoteConfig> config;
    bool initialized = false;
};
