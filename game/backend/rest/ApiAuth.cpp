/*
 * Signs accounts in and out on the server and reports changes through Changed, while tokens and
 * account data live in the shared ApiSession. A password sign-in has two steps: PrepareSignInAsync
 * logs in without touching the session, then CommitSignInAsync adopts the stored answer or
 * CancelSignInAsync logs it out again. SwitchTo does the adopting, also for a resolved Google
 * conflict. Answers that arrive after another sign-in are recognized by the session's SignInCount.
 */
#include "game/backend/rest/ApiAuth.h"

#include "engine/base/Log.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Session data of a prepared sign-in: the server's complete answer.
struct Prepared {
    JsonValue Answer;
};

// Ends a sign-in on the server. A failure is ignored.
Task<> LogOut(std::string refreshToken) {
    if (refreshToken.empty()) co_return;
    const JsonValue body = JsonValue::Object{{"refreshToken", std::move(refreshToken)}};
    co_await ApiClient::PostAsync("/api/auth/logout", ApiJson::Write(body), {}, 6);
}

// Guest profile ids have the form "g_" and 32 hexadecimal digits.
bool IsGuestId(std::string_view id) {
    // Capital letters A to F are refused.
    const auto isDigit = [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'f');
    };
    return id.size() == 34 && id.starts_with("g_") && std::ranges::all_of(id.substr(2), isDigit);
}
} // namespace

ApiAuth::ApiAuth(ApiSession& signedIn) : session(signedIn) {
    // The session can end or become a guest outside these methods, so both events are passed on.
    session.Ended.Add([this] { Changed(); });
    session.GuestCame.Add([this] { Changed(); });
}

Task<ApiResult> ApiAuth::Send(std::string verb, std::string path, JsonValue body, float timeout) {
    std::optional<std::string> text;
    // A null body means a request without a body; an empty object still counts as one.
    if (!body.IsNull()) text = ApiJson::Write(body);
    return ApiClient::SendAuthedAsync(std::move(verb), std::move(path), std::move(text), {}, timeout,
                                      session.AccountId());
}

Task<> ApiAuth::SignInAnonymouslyAsync() {
    if (!session.SignedIn()) {
        auto stored = TokenStore::ReadSession();
        const bool hasSession = stored.has_value();
        // A stored session is resumed first so that RenewAsync has something to renew; a guest is
        // requested directly only if nothing was stored.
        if (hasSession) session.Resume(std::move(*stored));
        const bool isSignedIn = hasSession ? co_await session.RenewAsync() : co_await session.GuestAsync();
        if (!isSignedIn) {
            const BackendErrorCode code = session.LastFailure();
            // Being offline gives "API unreachable" only with a stored session; on a device
            // without one the same code gives "guest sign-in failed".
            const bool isSilent = hasSession && code == BackendErrorCode::Offline;
            throw BackendException(code, isSilent                                ? "API unreachable"
                                         : code == BackendErrorCode::RateLimited ? "too many sign-ins"
                                                                                 : "guest sign-in failed");
        }
    }
    Changed();
}

Task<> ApiAuth::SignOutAsync() {
    // Copied before Clear, since LogOut needs it afterwards.
    const std::string token = session.RefreshToken();
    session.Clear(); // sign out here before telling the server: new requests must use the guest account
    co_await LogOut(token);
    // Another request may have signed in the guest while LogOut was waiting, so a second guest
    // sign-in is avoided.
    const bool isGuest = session.SignedIn() || co_await session.GuestAsync();
    Changed(); // even if the guest sign-in failed, the player has left the old account
    if (!isGuest) throw BackendException(session.LastFailure(), "guest sign-in failed");
}

Task<PendingSignIn> ApiAuth::PrepareSignInAsync(std::string username, std::string password) {
    const JsonValue body = JsonValue::Object{{"username", std::move(username)}, {"password", std::move(password)}};
    const ApiResult login = co_await ApiClient::PostAsync("/api/auth/login", ApiJson::Write(body), {}, 15);
    ApiErrors::Ensure(login, "login");
    const std::string token = ApiJson::String(login.Json, "accessToken");
    if (token.empty()) throw BackendException(BackendErrorCode::Offline, "login: unreadable answer");

    PendingSignIn pending;
    pending.Account = ApiErrors::Account(ApiJson::Object(login.Json, "account")).value_or(AccountInfo());
    pending.Session = Prepared{login.Json};
    // Uses the new token directly: Send would ask as the account in the session, which is still
    // the old one.
    const ApiResult summary = co_await ApiClient::SendAsync("GET", "/api/me/summary", {}, token, {}, 8);
    // A missing summary does not stop the sign-in; the caller then gets just the player id.
    if (summary.Ok)
        pending.Summary = ApiErrors::Summary(ApiJson::Object(summary.Json, "summary"));
    else
        pending.Summary.PlayerId = pending.Account.PlayerId;
    co_return pending;
}

Task<> ApiAuth::CommitSignInAsync(PendingSignIn pending) {
    // The cast gives null if the session data is empty or of another type. The pointer stays valid
    // during the wait because this coroutine owns pending.
    const auto* prepared = std::any_cast<Prepared>(&pending.Session);
    if (!prepared) throw BackendException(BackendErrorCode::InvalidInput, "no prepared sign-in");
    co_await SwitchTo(prepared->Answer);
}

Task<> ApiAuth::SwitchTo(JsonValue answer) {
    // Empty if nobody was signed in, and then LogOut sends nothing.
    const std::string before = session.RefreshToken();
    // Adopt the new account before logging out of the old one: a request in between would fail with the old token.
    if (!session.Adopt(answer)) throw BackendException(BackendErrorCode::Offline, "sign-in: unreadable answer");
    Changed();
    co_await LogOut(before);
}

Task<> ApiAuth::CancelSignInAsync(PendingSignIn pending) {
    if (const auto* prepared = std::any_cast<Prepared>(&pending.Session))
        co_await LogOut(ApiJson::String(prepared->Answer, "refreshToken"));
}

Task<> ApiAuth::DeleteAccountAsync(std::vector<std::string> profileIds) {
    // Ids that are not guest ids are left out without an error.
    JsonValue::List guests;
    for (const std::string& id : profileIds)
        if (IsGuestId(id)) guests.emplace_back(id);
    const int signIn = session.SignInCount();
    const ApiResult result = co_await Send(
        "POST", "/api/me/delete", JsonValue::Object{{"guestIds", std::move(guests)}, {"lang", Loc::CurrentCode()}}, 15);
    // Local data changes only after this check, so a failed deletion keeps the device secret and
    // the sign-in.
    ApiErrors::Ensure(result, "delete");
    Log::Info(fmt::format("[Quorbel] Sunucudaki hesap silindi: http {}", result.Status));
    TokenStore::RotateDeviceSecret(); // the device's next guest account must be a new one
    // If another account has signed in during the request, its session must survive.
    if (signIn == session.SignInCount()) session.Clear();
    Changed();
}

void ApiAuth::UpdateAccount(const ApiResult& answer, int signIn) {
    if (signIn != session.SignInCount()) return;
    session.SetAccount(ApiErrors::Account(ApiJson::Object(answer.Json, "account")));
    Changed();
}
