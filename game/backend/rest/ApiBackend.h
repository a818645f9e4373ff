#pragma once

#include "engine/base/Event.h"
#include "game/backend/IBackendProvider.h"

#include <memory>

// The backend provider that talks to the game's server.
//     ApiClient::Configure("http://127.0.0.1:8080", false);
//     ApiBackend backend;
//     co_await backend.InitializeAsync({});
class ApiBackend final : public IBackendProvider, public Tasks::Host {
public:
    ApiBackend();
    ~ApiBackend() override;

    std::string Name() const override { return "API"; }
    BackendMode Mode() const override { return BackendMode::Online; }
    IAuthService& Auth() override;
    ICloudSaveService& CloudSave() override;
    ILeaderboardService& Leaderboards() override;
    IFriendsService& Friends() override;
    ILobbyService& Lobbies() override;
    IRemoteConfigService& Config() override;

    // Raised when the server has ended the player's sign-in and this device's guest account took over.
    Event<>& SignInEnded();

    Task<bool> InitializeAsync(BackendOptions options) override;
    void Tick(float seconds) override;
    void Shutdown() override;

private:
    struct Services;
    std::unique_ptr<Services> services;
};
