/*
 * Builds the server-based services around one ApiSession and controls their life. InitializeAsync
 * checks the server, installs the session as ApiClient's token source, signs in and then loads the
 * configuration. Tick drives friends and lobbies and keeps the token source in place until
 * Shutdown withdraws it.
 */
#include "game/backend/rest/ApiBackend.h"

#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/rest/ApiAuth.h"
#include "game/backend/rest/ApiCloudSave.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiFriends.h"
#include "game/backend/rest/ApiJson.h"
#include "game/backend/rest/ApiLeaderboards.h"
#include "game/backend/rest/ApiLobbies.h"
#include "game/backend/rest/ApiRemoteConfig.h"

#include <fmt/format.h>

// The order of members matters: Session and Options must exist before the services that receive
// them, and they are destroyed after them.
struct ApiBackend::Services {
    BackendOptions Options;
    ApiSession Session;
    ApiAuth Auth{Session};
    ApiCloudSave CloudSave{Session};
    ApiLeaderboards Leaderboards{Session};
    ApiFriends Friends;
    ApiLobbies Lobbies;
    ApiRemoteConfig Config{Options};
    bool GivesTokens = false;
};

ApiBackend::ApiBackend() : services(std::make_unique<Services>()) {}
// Tasks must end before the members are destroyed, since their coroutines use the services.
ApiBackend::~ApiBackend() { EndTasks(); }

IAuthService& ApiBackend::Auth() { return services->Auth; }
ICloudSaveService& ApiBackend::CloudSave() { return services->CloudSave; }
ILeaderboardService& ApiBackend::Leaderboards() { return services->Leaderboards; }
IFriendsService& ApiBackend::Friends() { return services->Friends; }
ILobbyService& ApiBackend::Lobbies() { return services->Lobbies; }
IRemoteConfigService& ApiBackend::Config() { return services->Config; }
Event<>& ApiBackend::SignInEnded() { return services->Session.Ended; }

Task<bool> ApiBackend::InitializeAsync(BackendOptions options) {
    services->Options = std::move(options);
    if (!ApiClient::Enabled()) throw BackendException(BackendErrorCode::Offline, "api disabled");
    const ApiResult providers = co_await ApiClient::GetAsync("/api/auth/providers", 5);
    ApiErrors::Ensure(providers, "providers");
    services->Auth.GoogleOnServer = ApiJson::Bool(providers.Json, "google");
    // From here on Tick restores the token source, even if the sign-in below throws.
    services->GivesTokens = true;
    ApiClient::TokenSource = &services->Session;
    co_await services->Auth.SignInAnonymouslyAsync();
    // Only the configuration may fail; errors from the provider request or the sign-in reach the
    // caller.
    try {
        co_await services->Config.FetchAsync();
    } catch (const BackendException& failure) { // not fatal: the game has default values
        Backend::Log(fmt::format("API yapılandırması alınamadı: {}", failure.what()));
    }
    co_return true;
}

void ApiBackend::Tick(float seconds) {
    // Another provider whose slow start failed may have replaced the token source: set it again.
    if (services->GivesTokens) ApiClient::TokenSource = &services->Session;
    services->Friends.Tick(seconds);
    services->Lobbies.Tick(seconds);
}

void ApiBackend::Shutdown() {
    services->Lobbies.Stop();
    // Cleared so that a later Tick does not install the session again. The source itself is
    // removed only if it is still this session, which leaves another provider's source alone.
    services->GivesTokens = false;
    if (ApiClient::TokenSource == &services->Session) ApiClient::TokenSource = nullptr;
}
