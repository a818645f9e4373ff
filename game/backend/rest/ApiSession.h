#pragma once

#include "engine/base/Event.h"
#include "game/backend/BackendError.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/TokenStore.h"

#include <optional>
#include <string>

// The account signed in on the game's server, and its tokens. The access token is valid for some minutes. The refresh
// token gets the next pair, works only once, and is stored for the next start of the game.
class ApiSession final : public IApiTokens, public Tasks::Host {
public:
    // Raised when the server has ended the sign-in and this device's guest account took over.
    Event<> Ended;
    // Raised when a request found nobody signed in and has signed in this device's guest account.
    Event<> GuestCame;

    bool SignedIn() const { return !accessToken.empty() && account; }
    const AccountInfo* Account() const { return account ? &*account : nullptr; }
    const std::string& AccountId() const { return accountId; }
    const std::string& AccessToken() const { return accessToken; }
    const std::string& RefreshToken() const { return refreshToken; }
    // A number that changes whenever another account signs in. Answers to requests from before must not change the
    // session.
    int SignInCount() const { return signIn; }
    // Why the last token renewal or guest sign-in failed.
    BackendErrorCode LastFailure() const { return lastFailure; }

    // Switches to the account in a server answer. Returns false, and changes nothing, if the answer contains none.
    bool Adopt(const JsonValue& answer);
    // Continues the session stored by the last run. The account's data is known once the token is renewed.
    void Resume(TokenStore::Session stored);
    // Updates the signed-in account's data; none keeps the current data.
    void SetAccount(std::optional<AccountInfo> changed);
    void Clear();

    Task<ApiToken> TokenAsync(bool renew) override;
    // Renew the tokens, or sign in the guest account. Both return whether an account is signed in afterwards. Calls at
    // the same time share one renewal. RenewAsync() signs in the guest account if there is nothing to renew or the
    // server refuses.
    Task<bool> RenewAsync();
    Task<bool> GuestAsync();

private:
    Task<bool> Renew();
    Task<std::optional<bool>> Refresh(); // renews the tokens; returns none if the server has ended the sign-in
    bool Apply(const JsonValue& answer);
    bool Fail(const ApiResult& result);

    std::string accountId, accessToken, refreshToken;
    std::optional<AccountInfo> account;
    double accessUntil = 0; // expiry of the access token, in seconds since the game started
    // A refused token leads to no new guest sign-in before this time, in seconds since the game started.
    double guestUntil = 0;
    int signIn = 0;
    Task<bool> renewing;
    BackendErrorCode lastFailure = BackendErrorCode::Unknown;
};
