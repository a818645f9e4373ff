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

// A backend implementation: the game's server, or an offline replacement. References to its services stay valid as long
// as the provider exists.
class IBackendProvider {
public:
    virtual ~IBackendProvider() = default;

    virtual std::string Name() const = 0; // the backend provider's name in the log
    virtual BackendMode Mode() const = 0;
    virtual IAuthService& Auth() = 0;
    virtual ICloudSaveService& CloudSave() = 0;
    virtual ILeaderboardService& Leaderboards() = 0;
    virtual IFriendsService& Friends() = 0;
    virtual ILobbyService& Lobbies() = 0;
    virtual IRemoteConfigService& Config() = 0;

    // Signs in. Returns false or throws if this provider can't be used.
    virtual Task<bool> InitializeAsync(BackendOptions options) = 0;
    virtual void Tick(float seconds) = 0; // called every frame while this provider is in use
    virtual void Shutdown() = 0;          // stops the provider's background work
};
