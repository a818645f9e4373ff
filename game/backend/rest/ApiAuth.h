#pragma once

#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiSession.h"

#include <string>
#include <string_view>
#include <vector>

// Accounts on the game's server.
class ApiAuth final : public IAuthService, public Tasks::Host {
public:
    explicit ApiAuth(ApiSession& signedIn);

    bool GoogleOnServer = false;

    bool IsSignedIn() const override { return session.SignedIn(); }
    const AccountInfo* Account() const override { return session.Account(); }
    bool GoogleAvailable() const override { return GoogleOnServer; }
    std::string AccessToken() const override { return session.AccessToken(); }

    Task<> SignInAnonymouslyAsync() override;
    Task<> SignOutAsync() override;
    Task<PendingSignIn> PrepareSignInAsync(std::string username, std::string password) override;
    Task<> CommitSignInAsync(PendingSignIn pending) override;
    Task<> CancelSignInAsync(PendingSignIn pending) override;
    Task<> DeleteAccountAsync(std::vector<std::string> profileIds) override;

    // These account operations are defined in ApiAccountOperations.cpp.
    Task<> LinkUsernamePasswordAsync(std::string username, std::string password) override;
    Task<GoogleLinkResult> LinkGoogleAsync(std::string serverAuthCode) override;
    Task<> ResolveGoogleConflictAsync(std::string linkToken, bool switchAccount) override;
    Task<> UpdatePlayerNameAsync(std::string name) override;
    Task<AccountSummary> GetSummaryAsync() override;
    Task<std::string> GetMatchTicketAsync(std::string roomMatch) override;

private:
    // Sends a request as the account signed in now. It fails if another account signs in before it is sent.
    Task<ApiResult> Send(std::string verb, std::string path, JsonValue body, float timeout);
    // Switches to the account in the server's answer and signs out of the previous one.
    Task<> SwitchTo(JsonValue answer);
    // Updates the account data from an answer, unless another account has signed in since the request (`signIn`).
    void UpdateAccount(const ApiResult& answer, int signIn);

    ApiSession& session;
};
