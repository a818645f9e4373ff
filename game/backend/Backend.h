#pragma once

#include "engine/base/Event.h"
#include "engine/base/Result.h"
#include "game/backend/BackendError.h"
#include "game/backend/IBackendProvider.h"

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

enum class BackendStatus { NotStarted, Connecting, Online, Offline };

// Access to all online features: accounts, cloud saves, leaderboards, friends, rooms and remote configuration. The
// game's server answers when it is available. Otherwise an offline replacement on this device does, and callers need
// not care which.
namespace Backend {
using ProviderFactory = std::function<std::unique_ptr<IBackendProvider>()>;

extern Event<> StatusChanged;

BackendStatus Status();
bool IsOnline();
bool IsReady(); // false until the connection attempt at the start has ended, whether online or offline
BackendMode Mode();
std::string ProviderName();     // name of the backend provider in use, "-" if there is none
const std::string& LastError(); // why the server could not be used
const BackendOptions* Options();
bool HasOnlineProvider();
std::string PlayerId(); // the signed-in player's id, or empty

// These work at any time: before InitializeAsync() they return the offline services.
IBackendProvider& Provider();
IAuthService& Auth();
ICloudSaveService& CloudSave();
ILeaderboardService& Leaderboards();
IFriendsService& Friends();
ILobbyService& Lobbies();
IRemoteConfigService& Config();

void RegisterOnlineProvider(ProviderFactory factory);
// Choose the backend provider. Each task ends once one, online or offline, is in use. None of them throws.
Task<> InitializeAsync(BackendOptions options);
Task<> RetryOnlineAsync();
Task<> UseMockAsync();
Task<> GoOfflineAsync();
// Deletes the accounts that offline play stored on this device. Does nothing while the offline provider is in use.
Result<> ForgetOfflinePlayers();

void Tick(float seconds);
void Shutdown();

// Turns any caught exception into an error code.
BackendErrorCode CodeOf(const std::exception_ptr& error);

void Log(std::string_view message);
void Warn(std::string_view message);
void ResetStatics();
} // namespace Backend
