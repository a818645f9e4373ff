#include "game/backend/rest/ApiSession.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/store/FileLock.h"
#include "engine/store/Files.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float Timeout = 8; // timeout of requests, in seconds
// Lifetime of an access token in seconds, and how long before its end to renew it.
constexpr int UsualLifetime = 900, ShortestLifetime = 30, Margin = 60;
// Shortest time between two guest sign-ins, in seconds. A server that has lost its accounts refuses every new guest
// again, and after each sign-in the game reloads all of the account's data: without a pause, a single game could keep
// such a server busy.
constexpr double GuestRest = 60;

// Two sessions can exist at once: when the game runs twice, or when a slow start is still in progress and another one
// begins. Both have the same refresh token, and the server ends the sign-in if it is used twice. This lock makes them
// take turns.
FileLock TakeTurn() { return FileLock(Files::PersistentFolder() / "sign_in.lock"); }
} // namespace

bool ApiSession::Apply(const JsonValue& answer) {
    std::string token = ApiJson::String(answer, "accessToken");
    if (token.empty()) return false;
    accessToken = std::move(token);
    accountId = ApiJson::String(answer, "accountId");
    refreshToken = ApiJson::String(answer, "refreshToken");
    const int lifetime = ApiJson::Int(answer, "expiresIn", UsualLifetime);
    accessUntil = Clock::RealTime() + std::max(lifetime, ShortestLifetime + Margin) - Margin;
    SetAccount(ApiErrors::Account(ApiJson::Object(answer, "account")));
    TokenStore::WriteSession({accountId, refreshToken});
    return true;
}

bool ApiSession::Adopt(const JsonValue& answer) {
    if (!Apply(answer)) return false;
    ++signIn;
    renewing = {};
    return true;
}

void ApiSession::Resume(TokenStore::Session stored) {
    accountId = std::move(stored.AccountId);
    refreshToken = std::move(stored.RefreshToken);
}

void ApiSession::SetAccount(std::optional<AccountInfo> changed) {
    if (!changed) return;
    account = std::move(changed);
    account->IsDeviceAccount = !account->PlayerId.empty() && account->PlayerId == TokenStore::DeviceAccountId();
}

void ApiSession::Clear() {
    accountId.clear();
    accessToken.clear();
    refreshToken.clear();
    account.reset();
    accessUntil = 0;
    ++signIn;
    renewing = {};
    TokenStore::ClearSession();
}

Task<ApiToken> ApiSession::TokenAsync(bool renew) {
    const bool isFresh = SignedIn() && Clock::RealTime() < accessUntil;
    if ((renew || !isFresh) && !co_await RenewAsync()) co_return ApiToken{};
    co_return ApiToken{accessToken, accountId};
}

Task<bool> ApiSession::RenewAsync() {
    if (!renewing.Handle() || renewing.Done()) renewing = Renew();
    return renewing;
}

Task<bool> ApiSession::Renew() {
    const int asked = signIn;
    FileLock turn = TakeTurn();
    for (; !turn.IsOurs(); turn = TakeTurn()) co_await NextFrame();
    if (asked != signIn) co_return SignedIn();
    const bool wasNobody = accountId.empty();
    if (!refreshToken.empty())
        if (const std::optional<bool> kept = co_await Refresh()) co_return *kept;
    const bool isSignedIn = co_await GuestAsync();
    if (wasNobody && isSignedIn) GuestCame();
    co_return isSignedIn;
}

Task<std::optional<bool>> ApiSession::Refresh() {
    // Another session may have used our refresh token and stored the next one: read it again.
    if (auto stored = TokenStore::ReadSession(); stored && stored->AccountId == accountId)
        refreshToken = std::move(stored->RefreshToken);
    const int asked = signIn;
    const JsonValue body = JsonValue::Object{{"refreshToken", refreshToken}};
    const ApiResult result = co_await ApiClient::PostAsync("/api/auth/refresh", ApiJson::Write(body), {}, Timeout);
    if (asked != signIn) co_return SignedIn();
    if (result.Ok) co_return Apply(result.Json) || Fail(result);
    // Only a refusal by the game's server, which sends JSON, ends the sign-in. A proxy's error page does not.
    const bool isRefused = !result.Unreachable && result.Status != 429 && result.Json.IsObject();
    if (!isRefused || Clock::RealTime() < guestUntil) co_return Fail(result);
    Log::Info(fmt::format("[Quorbel] Oturum yenilenemedi ({}); bu cihazın hesabına dönülüyor.", result.Reason()));
    co_return std::nullopt;
}

Task<bool> ApiSession::GuestAsync() {
    const int asked = signIn;
    const JsonValue body = JsonValue::Object{{"deviceSecret", TokenStore::DeviceSecret()}};
    const ApiResult result = co_await ApiClient::PostAsync("/api/auth/guest", ApiJson::Write(body), {}, Timeout);
    if (asked != signIn) co_return SignedIn();
    if (!result.Ok || ApiJson::String(result.Json, "accessToken").empty()) co_return Fail(result);
    const std::string before = accountId;
    TokenStore::SetDeviceAccountId(ApiJson::String(result.Json, "accountId"));
    Apply(result.Json);
    if (before != accountId) ++signIn;
    if (!before.empty() && before != accountId) {
        guestUntil = Clock::RealTime() + GuestRest;
        Ended();
    }
    co_return true;
}

bool ApiSession::Fail(const ApiResult& result) {
    if (result.Ok || result.Unreachable)
        // An answer that reports success but has no account is not from the game's server.
        lastFailure = BackendErrorCode::Offline;
    else
        lastFailure = result.Status == 429 ? BackendErrorCode::RateLimited : BackendErrorCode::Unknown;
    return false;
}
