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
constexpr float Timeout = 8;                                           // seconds
constexpr int UsualLifetime = 900, ShortestLifetime = 30, Margin = 60; // of an access token, seconds
// A server that has lost its accounts refuses everybody whom it has just let in. Each new guest asks it for all that is
// his: without a rest between them, one game alone would keep it busy.
constexpr double GuestRest = 60; // seconds

// Two sessions live at once when the game runs twice, or a slow start is still under way and another one begins. They
// hold the same refresh token, and a server that sees it twice ends the sign-in: renewals take turns.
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
    // Whoever had the turn before may have used our token up, and stored the next one.
    if (auto stored = TokenStore::ReadSession(); stored && stored->AccountId == accountId)
        refreshToken = std::move(stored->RefreshToken);
    const int asked = signIn;
    const JsonValue body = JsonValue::Object{{"refreshToken", refreshToken}};
    const ApiResult result = co_await ApiClient::PostAsync("/api/auth/refresh", ApiJson::Write(body), {}, Timeout);
    if (asked != signIn) co_return SignedIn();
    if (result.Ok) co_return Apply(result.Json) || Fail(result);
    // Only the server itself ends a sign-in, not a page that somebody on the way has put in its place.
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
        lastFailure = BackendErrorCode::Offline; // a success that names nobody did not come from the server
    else
        lastFailure = result.Status == 429 ? BackendErrorCode::RateLimited : BackendErrorCode::Unknown;
    return false;
}
