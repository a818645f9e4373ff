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
    std::string Username;   // the account's username; empty if it has none
    std::string FriendCode; // the account's friend code without prefix and dashes
    std::vector<AuthProvider> Linked;
    std::int64_t CreatedUtc = 0;
    std::int64_t SignedInUtc = 0;
    bool IsDeviceAccount = false; // true if this is the device's own guest account

    bool Has(AuthProvider provider) const { return std::ranges::find(Linked, provider) != Linked.end(); }
    // True if the player can sign in to the account from another device.
    bool IsLinked() const {
        return std::ranges::any_of(Linked, [](AuthProvider provider) { return provider != AuthProvider::Guest; });
    }
};

// Progress of an account, shown to the player before switching to it.
struct AccountSummary {
    std::string PlayerId;
    std::string Name;
    std::string Username;
    std::int64_t Xp = 0;
    int Wins = 0;
    int Matches = 0;
    std::int64_t SavedUtc = 0; // time of the account's last cloud save
    bool HasSave = false;
};

// A checked sign-in to another account. The switch happens only when it is committed.
struct PendingSignIn {
    AccountInfo Account;
    AccountSummary Summary;
    std::any Session; // private data of the auth service that prepared the sign-in
};

struct GoogleLinkResult {
    bool Linked = false;
    bool Conflict = false;  // true if the Google account is already linked to another account, see Other
    AccountSummary Current; // progress of the account signed in now
    AccountSummary Other;
    std::string LinkToken; // identifies the conflict in ResolveGoogleConflictAsync()
};

class IAuthService {
public:
    virtual ~IAuthService() = default;

    Event<> Changed; // raised when another account signs in or the account's data changes

    virtual bool IsSignedIn() const = 0;
    // The signed-in account, valid until the next change; null if there is none.
    virtual const AccountInfo* Account() const = 0;
    virtual bool GoogleAvailable() const = 0;
    virtual std::string AccessToken() const = 0; // access token for requests to the server; empty while offline

    virtual Task<> SignInAnonymouslyAsync() = 0; // signs in to this device's guest account
    virtual Task<> SignOutAsync() = 0;           // signs out and back in to this device's guest account

    virtual Task<> LinkUsernamePasswordAsync(std::string username, std::string password) = 0;

    // Checks the username and password without leaving the current account. Commit or cancel the result.
    virtual Task<PendingSignIn> PrepareSignInAsync(std::string username, std::string password) = 0;
    virtual Task<> CommitSignInAsync(PendingSignIn pending) = 0;
    virtual Task<> CancelSignInAsync(PendingSignIn pending) = 0;

    virtual Task<GoogleLinkResult> LinkGoogleAsync(std::string serverAuthCode) = 0;
    // Switches to the account that owns the Google account, or keeps the current one without linking.
    virtual Task<> ResolveGoogleConflictAsync(std::string linkToken, bool switchAccount) = 0;

    virtual Task<> UpdatePlayerNameAsync(std::string name) = 0;
    virtual Task<AccountSummary> GetSummaryAsync() = 0; // progress of the signed-in account
    // Returns the ticket that admits the player to a game server: for the given room match, or for matchmaking if
    // empty.
    virtual Task<std::string> GetMatchTicketAsync(std::string roomMatch) = 0;
    // Deletes the signed-in account, and the guest profiles with these ids.
    virtual Task<> DeleteAccountAsync(std::vector<std::string> profileIds) = 0;
};
