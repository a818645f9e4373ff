#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <algorithm>
#include <any>
#include <cstdint>
#include <string>
#include <vector>

// Ways to sign in to an account.
enum class AuthProvider { Guest, Username, Google };

struct AccountInfo {
    std::string PlayerId;
    std::string PlayerName;
    std::string Username;   // empty unless one is linked
    std::string FriendCode; // raw
    std::vector<AuthProvider> Linked;
    std::int64_t CreatedUtc = 0;
    std::int64_t SignedInUtc = 0;
    bool IsDeviceAccount = false; // this device's own guest account

    bool Has(AuthProvider provider) const { return std::ranges::find(Linked, provider) != Linked.end(); }
    // To anything that outlasts this device.
    bool IsLinked() const {
        return std::ranges::any_of(Linked, [](AuthProvider provider) { return provider != AuthProvider::Guest; });
    }
};

// What an account has achieved, shown before one switches to it.
struct AccountSummary {
    std::string PlayerId;
    std::string Name;
    std::string Username;
    std::int64_t Xp = 0;
    int Wins = 0;
    int Matches = 0;
    std::int64_t SavedUtc = 0; // of its cloud save
    bool HasSave = false;
};

// A switch to another account that is ready and not yet made.
struct PendingSignIn {
    AccountInfo Account;
    AccountSummary Summary;
    std::any Session; // the provider's own
};

struct GoogleLinkResult {
    bool Linked = false;
    bool Conflict = false;  // the Google account belongs to another account, Other
    AccountSummary Current; // the one signed in
    AccountSummary Other;
    std::string LinkToken; // names the conflict for ResolveGoogleConflictAsync
};

class IAuthService {
public:
    virtual ~IAuthService() = default;

    Event<> Changed; // another account, or its record changed

    virtual bool IsSignedIn() const = 0;
    virtual const AccountInfo* Account() const = 0; // until the next change; none while nobody is signed in
    virtual bool GoogleAvailable() const = 0;
    virtual std::string AccessToken() const = 0; // empty offline

    virtual Task<> SignInAnonymouslyAsync() = 0; // as this device's guest account
    virtual Task<> SignOutAsync() = 0;           // the device's guest account takes over

    virtual Task<> LinkUsernamePasswordAsync(std::string username, std::string password) = 0;

    // Checks the credentials and leaves the current account alone. Then either commit or cancel.
    virtual Task<PendingSignIn> PrepareSignInAsync(std::string username, std::string password) = 0;
    virtual Task<> CommitSignInAsync(PendingSignIn pending) = 0;
    virtual Task<> CancelSignInAsync(PendingSignIn pending) = 0;

    virtual Task<GoogleLinkResult> LinkGoogleAsync(std::string serverAuthCode) = 0;
    // Moves to the account that owns the Google account, or stays and leaves it there.
    virtual Task<> ResolveGoogleConflictAsync(std::string linkToken, bool switchAccount) = 0;

    virtual Task<> UpdatePlayerNameAsync(std::string name) = 0;
    virtual Task<AccountSummary> GetSummaryAsync() = 0; // of the account signed in
    // Admits the player to a game server. Without a room's match it is one for matchmaking.
    virtual Task<std::string> GetMatchTicketAsync(std::string roomMatch) = 0;
    // Together with the guest profiles of these ids.
    virtual Task<> DeleteAccountAsync(std::vector<std::string> profileIds) = 0;
};
