#pragma once

#include "engine/base/Task.h"

#include <string>

class IAuthService;
class ICloudSaveService;
class IFriendsService;
class ILeaderboardService;
class ILobbyService;
class IRemoteConfigService;
struct BackendOptions;

enum class BackendMode { Offline, Online };

// Whoever answers: the game's server, or this device alone. The services are the same for the provider's life.
class IBackendProvider {
public:
    virtual ~IBackendProvider() = default;

    virtual std::string Name() const = 0; // for the log
    virtual BackendMode Mode() const = 0;
    virtual IAuthService& Auth() = 0;
    virtual ICloudSaveService& CloudSave() = 0;
    virtual ILeaderboardService& Leaderboards() = 0;
    virtual IFriendsService& Friends() = 0;
    virtual ILobbyService& Lobbies() = 0;
    virtual IRemoteConfigService& Config() = 0;

    // Signs in. False, or an exception, when this provider can't serve.
    virtual Task<bool> InitializeAsync(BackendOptions options) = 0;
    virtual void Tick(float seconds) = 0; // every frame, while it is the one in use
    virtual void Shutdown() = 0;          // ends what it does by itself
};
