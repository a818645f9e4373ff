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

// The backend without a server: accounts, saves and configuration lie in files of this device. Whatever needs other
// people fails, unless BackendOptions::SimulateWorld makes them up.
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
    // From the beginning of the first InitializeAsync: the sign-in follows up to a second later.
    bool Initialized() const { return initialized; }
    void Tick(float seconds) override;
    void Shutdown() override {} // nothing is left undone

    // What the services share.
    BackendOptions Options;
    MockStore Store{Options};

    std::string PlayerId() const;        // empty while nobody is signed in
    std::string RequirePlayerId() const; // fails then
    void RequireWorld(std::string_view what) const;
    void ForgetAccount(); // another one has signed in

    // How long a server would take. An operation waits first, then does all it does in one piece.
    Task<> Latency(float scale) const;
    float Speed() const; // of the pretended players

    // Pretended players are drawn from a generator that is seeded by whom they are, so they stay the same.
    std::string RandomName(SeededRandom& random) const;
    std::string RandomMetadata(SeededRandom& random) const; // a look, as flat JSON
    static int StableHash(std::string_view text);
    // Of a player whom the game itself made up; else empty.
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
