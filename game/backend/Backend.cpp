#include "game/backend/Backend.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "game/backend/BackendSwitch.h"
#include "game/backend/IAuthService.h"

#include <fmt/format.h>

namespace {
std::unique_ptr<BackendSwitch> state = std::make_unique<BackendSwitch>();

const Statics::Entry reset{&Backend::ResetStatics};
} // namespace

Event<> Backend::StatusChanged;

BackendStatus Backend::Status() { return state->Status; }
bool Backend::IsOnline() { return state->Status == BackendStatus::Online; }
bool Backend::IsReady() { return IsOnline() || state->Status == BackendStatus::Offline; }
BackendMode Backend::Mode() { return state->Active() ? state->Active()->Mode() : BackendMode::Offline; }
std::string Backend::ProviderName() { return state->Active() ? state->Active()->Name() : "-"; }
const std::string& Backend::LastError() { return state->LastError; }
const BackendOptions* Backend::Options() { return state->Options ? &*state->Options : nullptr; }
bool Backend::HasOnlineProvider() { return static_cast<bool>(state->OnlineFactory); }

std::string Backend::PlayerId() {
    if (!state->Active()) return {};
    const IAuthService& auth = state->Active()->Auth();
    return auth.IsSignedIn() && auth.Account() ? auth.Account()->PlayerId : std::string();
}

IBackendProvider& Backend::Provider() { return state->Active() ? *state->Active() : state->Mock(); }
IAuthService& Backend::Auth() { return Provider().Auth(); }
ICloudSaveService& Backend::CloudSave() { return Provider().CloudSave(); }
ILeaderboardService& Backend::Leaderboards() { return Provider().Leaderboards(); }
IFriendsService& Backend::Friends() { return Provider().Friends(); }
ILobbyService& Backend::Lobbies() { return Provider().Lobbies(); }
IRemoteConfigService& Backend::Config() { return Provider().Config(); }

void Backend::RegisterOnlineProvider(ProviderFactory factory) { state->OnlineFactory = std::move(factory); }
Task<> Backend::InitializeAsync(BackendOptions options) { return state->Start(std::move(options)); }
Task<> Backend::UseMockAsync() { return state->UseMock(); }

Task<> Backend::RetryOnlineAsync() {
    if (state->Status == BackendStatus::Connecting || !state->Options || state->IsServerInUse()) return Finished();
    state->Options->ForceOffline = false;
    state->Status = BackendStatus::NotStarted;
    return state->Start(*state->Options);
}

Task<> Backend::GoOfflineAsync() {
    if (state->IsServerInUse()) Shutdown();
    return UseMockAsync();
}

Result<> Backend::ForgetOfflinePlayers() { return state->DeleteMockData(); }
void Backend::Tick(float seconds) { state->Tick(seconds); }

void Backend::Shutdown() {
    if (state->Active()) state->Active()->Shutdown();
}

BackendErrorCode Backend::CodeOf(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const BackendException& failure) {
        return failure.Code;
    } catch (const TaskEnded&) { // the provider was destroyed while it handled the request
        return BackendErrorCode::Offline;
    } catch (...) {
    }
    return BackendErrorCode::Unknown;
}

void Backend::Log(std::string_view message) {
    if (state->Options && state->Options->Log) return state->Options->Log(message);
    ::Log::Info(fmt::format("[Quorbel.Backend] {}", message));
}

void Backend::Warn(std::string_view message) {
    if (state->Options && state->Options->LogWarning) return state->Options->LogWarning(message);
    ::Log::Warning(fmt::format("[Quorbel.Backend] {}", message));
}

void Backend::ResetStatics() {
    Shutdown();
    state = std::make_unique<BackendSwitch>();
    StatusChanged.Clear();
}
