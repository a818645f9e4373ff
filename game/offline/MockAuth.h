#pragma once

#include "engine/store/Record.h"
#include "game/backend/IAuthService.h"

#include <initializer_list>

class MockBackend;

// An account as stored in a JSON file.
struct MockAccountFile {
    std::string PlayerId;
    std::string PlayerName;
    std::string Username; // username in lower case; empty if the account has none
    std::string PasswordHash;
    std::string Linked; // linked sign-in methods, comma-separated: "Guest,Username"
    std::int64_t CreatedUtc = 0;

    void Describe(RecordFields& field) {
        field("PlayerId", PlayerId);
        field("PlayerName", PlayerName);
        field("Username", Username);
        field("PasswordHash", PasswordHash);
        field("Linked", Linked);
        field("CreatedUtc", CreatedUtc);
    }
};

// Accounts without a server. Files on this device store its guest account, the signed-in account, and every account
// with a username.
class MockAuth final : public IAuthService, public Tasks::Host {
public:
    explicit MockAuth(MockBackend& provider) : owner(provider) {}

    bool IsSignedIn() const override { return account.has_value(); }
    const AccountInfo* Account() const override { return account ? &*account : nullptr; }
    bool GoogleAvailable() const override { return false; }
    std::string AccessToken() const override { return {}; }

    Task<> SignInAnonymouslyAsync() override;
    Task<> SignOutAsync() override;
    Task<> LinkUsernamePasswordAsync(std::string username, std::string password) override;
    Task<PendingSignIn> PrepareSignInAsync(std::string username, std::string password) override;
    Task<> CommitSignInAsync(PendingSignIn pending) override;
    Task<> CancelSignInAsync(PendingSignIn) override { return Finished(); }
    Task<GoogleLinkResult> LinkGoogleAsync(std::string serverAuthCode) override;
    Task<> ResolveGoogleConflictAsync(std::string linkToken, bool switchAccount) override;
    Task<> UpdatePlayerNameAsync(std::string name) override;
    Task<AccountSummary> GetSummaryAsync() override;
    Task<std::string> GetMatchTicketAsync(std::string roomMatch) override;
    Task<> DeleteAccountAsync(std::vector<std::string> profileIds) override;

private:
    MockAccountFile DeviceAccount();
    std::string DevicePlayerId() const;
    AccountInfo InfoOf(const MockAccountFile& file) const;
    AccountSummary SummaryOf(const MockAccountFile& file) const;
    std::optional<MockAccountFile> WithUsername(const std::string& username) const;

    void RequireStill(const std::string& playerId) const;
    void Enter(MockAccountFile entered);
    void Change(MockAccountFile changed, const std::vector<std::string>& files);

    MockBackend& owner;
    std::optional<AccountInfo> account;
    MockAccountFile record;        // the stored record of the signed-in account
    MockAccountFile unsavedDevice; // this device's guest account, if it could not be saved to disk
};
