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

// The one way to accounts, saves, boards, friends, rooms and configuration. Behind it stands the game's server, or
// this device alone when the server is missing, late or refuses; callers need not know.
namespace Backend {
using ProviderFactory = std::function<std::unique_ptr<IBackendProvider>()>;

extern Event<> StatusChanged;

BackendStatus Status();
bool IsOnline();
bool IsReady(); // online or offline, and not on the way
BackendMode Mode();
std::string ProviderName();     // "-" when there is none
const std::string& LastError(); // why the server is not in use
const BackendOptions* Options();
bool HasOnlineProvider();
std::string PlayerId(); // of whoever is signed in; else empty

// Before the start the offline ones answer.
IBackendProvider& Provider();
IAuthService& Auth();
ICloudSaveService& CloudSave();
ILeaderboardService& Leaderboards();
IFriendsService& Friends();
ILobbyService& Lobbies();
IRemoteConfigService& Config();

void RegisterOnlineProvider(ProviderFactory factory);
// Done when somebody answers. None of these fails.
Task<> InitializeAsync(BackendOptions options);
Task<> RetryOnlineAsync();
Task<> UseMockAsync();
Task<> GoOfflineAsync();
// Who is known at the server may have played without it before. Deletes what this device kept of that.
Result<> ForgetOfflinePlayers();

void Tick(float seconds);
void Shutdown();

// Of anything that was thrown.
BackendErrorCode CodeOf(const std::exception_ptr& error);

void Log(std::string_view message);
void Warn(std::string_view message);
void ResetStatics();
} // namespace Backend
