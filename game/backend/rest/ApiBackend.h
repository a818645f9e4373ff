#pragma once

#include "engine/base/Event.h"
#include "game/backend/IBackendProvider.h"

#include <memory>

// The game's server, as ApiClient reaches it.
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

    // The server knows the player's sign-in no more; he goes on as this device's guest.
    Event<>& SignInEnded();

    Task<bool> InitializeAsync(BackendOptions options) override;
    void Tick(float seconds) override;
    void Shutdown() override;

private:
    struct Services;
    std::unique_ptr<Services> services;
};
