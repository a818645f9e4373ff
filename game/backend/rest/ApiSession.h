#pragma once

#include "engine/base/Event.h"
#include "game/backend/BackendError.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/TokenStore.h"

#include <optional>
#include <string>

// Who is signed in at the game's server, and what proves it. An access token lives for minutes. The refresh token gets
// the next one, works once and is stored for the next start.
class ApiSession final : public IApiTokens, public Tasks::Host {
public:
    // The server has ended the sign-in, and this device's guest account took over.
    Event<> Ended;
    // Nobody was signed in, until a request needed somebody: this device's guest.
    Event<> GuestCame;

    bool SignedIn() const { return !accessToken.empty() && account; }
    const AccountInfo* Account() const { return account ? &*account : nullptr; }
    const std::string& AccountId() const { return accountId; }
    const std::string& AccessToken() const { return accessToken; }
    const std::string& RefreshToken() const { return refreshToken; }
    // Counts whenever somebody else signs in: what was asked before that must not change the session any more.
    int SignIn() const { return signIn; }
    // Why the last renewal or guest sign-in did not work.
    BackendErrorCode LastFailure() const { return lastFailure; }

    // From here on the player is whom this answer names. False when it names nobody; then nothing has changed.
    bool Adopt(const JsonValue& answer);
    // As the last run ended. Who that is shows when it is renewed.
    void Resume(TokenStore::Session stored);
    void SetAccount(std::optional<AccountInfo> changed); // none changes nothing
    void Clear();

    Task<ApiToken> TokenAsync(bool renew) override;
    // These tell whether somebody is signed in afterwards, with fresh tokens. All who ask at a time share one renewal.
    // When there is nothing to renew, or the server refuses, the guest signs in.
    Task<bool> RenewAsync();
    Task<bool> GuestAsync();

private:
    Task<bool> Renew();
    Task<std::optional<bool>> Refresh(); // none when the sign-in has ended for good
    bool Apply(const JsonValue& answer);
    bool Fail(const ApiResult& result);

    std::string accountId, accessToken, refreshToken;
    std::optional<AccountInfo> account;
    double accessUntil = 0; // seconds since the start
    double guestUntil = 0;  // before then the server's refusal does not bring another guest
    int signIn = 0;
    Task<bool> renewing;
    BackendErrorCode lastFailure = BackendErrorCode::Unknown;
};
