/*
 * Follows an account through its whole life: guest of the device, linked username, sign-in,
 * sign-out and deletion. Signing in takes two steps: preparing checks the password and shows the
 * other account, and only committing switches to it. The saves show which account is open, since
 * each account sees its own. Every test begins with the guest that the suite's start has signed
 * in.
 */
#include "game/backend/FriendCodes.h"
#include "tests/game/backend/suite/BackendSuite.h"

namespace {
const std::string Password = "vanilla42";

// The profile is a JSON text inside a JSON string, so its quotes keep their backslashes.
// Envelope(777) holds {\"Id\":\"g_1\",\"Xp\":777,\"Wins\":7,\"Matches\":9} as the value of
// Profile.
std::string Envelope(int xp) {
    return R"({"V":1,"Profile":"{\"Id\":\"g_1\",\"Xp\":)" + std::to_string(xp) + R"(,\"Wins\":7,\"Matches\":9}"})";
}
} // namespace

class AccountSuite : public BackendSuite {
protected:
    // Needs a signed-in player. It returns a reference, so tests copy what they want to compare
    // after the account changes.
    const AccountInfo& Me() { return *Auth().Account(); }
    // Works only for usernames registered with the shared Password.
    void SwitchTo(const std::string& username) {
        Get(Auth().CommitSignInAsync(Get(Auth().PrepareSignInAsync(username, Password))));
    }
};
RUN_SUITE(AccountSuite);

TEST_P(AccountSuite, StartsAsThisDevicesGuest) {
    ASSERT_TRUE(Auth().IsSignedIn());
    const AccountInfo first = Me();
    EXPECT_FALSE(first.PlayerId.empty());
    EXPECT_EQ(first.FriendCode, FriendCodes::FromPlayerId(first.PlayerId));
    EXPECT_EQ(first.Linked, std::vector{AuthProvider::Guest});
    EXPECT_TRUE(first.IsDeviceAccount);

    // Starting again stands for a restart, which must find the same guest and not create another.
    realm->Start();
    EXPECT_EQ(Me().PlayerId, first.PlayerId);
}

TEST_P(AccountSuite, AUsernameOpensItsAccountUntilThePlayerSignsOut) {
    realm->TakeUsername("berta", Password);
    const std::string device = Me().PlayerId;
    int changes = 0;
    Auth().Changed.Add([&] { ++changes; });

    // Spaces around the name and capital letters do not count: " Berta " opens "berta".
    const PendingSignIn pending = Get(Auth().PrepareSignInAsync(" Berta ", Password));
    EXPECT_EQ(pending.Account.Username, "berta");
    EXPECT_FALSE(pending.Summary.HasSave);
    EXPECT_EQ(Me().PlayerId, device); // preparing a sign-in changes nothing yet
    Get(Auth().CancelSignInAsync(pending));
    EXPECT_EQ(Me().PlayerId, device);
    EXPECT_EQ(changes, 0);

    SwitchTo("berta");
    EXPECT_EQ(Me().Username, "berta");
    EXPECT_NE(Me().PlayerId, device);
    EXPECT_FALSE(Me().IsDeviceAccount);
    // One switch is announced once; preparing and cancelling were not announced at all.
    EXPECT_EQ(changes, 1);

    realm->Start(); // still signed in after a restart
    EXPECT_EQ(Me().Username, "berta");
    Get(Auth().SignOutAsync());
    EXPECT_EQ(Me().PlayerId, device);
    EXPECT_TRUE(Me().IsDeviceAccount);
}

TEST_P(AccountSuite, ALinkedUsernameBelongsToTheSameAccount) {
    const std::string player = Me().PlayerId;
    Get(Auth().LinkUsernamePasswordAsync(" Anna ", Password));
    EXPECT_EQ(Me().PlayerId, player);
    EXPECT_EQ(Me().Username, "anna");
    EXPECT_TRUE(Me().Has(AuthProvider::Guest) && Me().Has(AuthProvider::Username));

    // Linking the account's own name again replaces the password, so the old one must stop
    // working.
    Get(Auth().LinkUsernamePasswordAsync("anna", "another7password"));
    EXPECT_EQ(Code(Auth().PrepareSignInAsync("anna", Password)), BackendErrorCode::Forbidden);
    EXPECT_EQ(Get(Auth().PrepareSignInAsync("anna", "another7password")).Account.PlayerId, player);
}

TEST_P(AccountSuite, RefusesBadCredentials) {
    realm->TakeUsername("berta", Password);
    using enum BackendErrorCode;
    EXPECT_EQ(Code(Auth().LinkUsernamePasswordAsync("ab", Password)), InvalidInput);
    EXPECT_EQ(Code(Auth().LinkUsernamePasswordAsync("anna", "onlyletters")), InvalidInput);
    EXPECT_EQ(Code(Auth().LinkUsernamePasswordAsync("berta", Password)), AlreadyExists);
    EXPECT_TRUE(Me().Username.empty());

    Get(Auth().LinkUsernamePasswordAsync("anna", Password));
    // An account that has a username cannot take a second one, even if that name is free.
    EXPECT_EQ(Code(Auth().LinkUsernamePasswordAsync("annika", Password)), AlreadyExists);
    EXPECT_EQ(Me().Username, "anna");

    EXPECT_EQ(Code(Auth().PrepareSignInAsync("", Password)), InvalidInput);
    EXPECT_EQ(Code(Auth().PrepareSignInAsync("berta", "")), InvalidInput);
    EXPECT_EQ(Code(Auth().PrepareSignInAsync("berta", "wrong42word")), Forbidden);
    // An unknown name gets the same code as a wrong password, so the answer does not tell which
    // names exist. A name that looks like a path is treated as just another unknown name.
    EXPECT_EQ(Code(Auth().PrepareSignInAsync("nobody", Password)), Forbidden);
    EXPECT_EQ(Code(Auth().PrepareSignInAsync("../device", Password)), Forbidden);
    // An empty sign-in, which no preparation returned, is refused.
    EXPECT_EQ(Code(Auth().CommitSignInAsync({})), InvalidInput);
}

TEST_P(AccountSuite, SummarizesTheSavedProgress) {
    // Quotes and letters beyond ASCII show that the name passes through storage and transport
    // unchanged.
    Get(Auth().UpdatePlayerNameAsync("Şişli \"7\""));
    EXPECT_EQ(Me().PlayerName, "Şişli \"7\"");
    EXPECT_FALSE(Get(Auth().GetSummaryAsync()).HasSave);

    Get(Saves().SaveAsync("profile", Envelope(777), 0));
    const AccountSummary summary = Get(Auth().GetSummaryAsync());
    EXPECT_TRUE(summary.HasSave);
    EXPECT_EQ(summary.PlayerId, Me().PlayerId);
    EXPECT_EQ(summary.Name, "Şişli \"7\"");
    EXPECT_EQ(summary.Xp, 777);
    EXPECT_EQ(summary.Wins, 7);
    EXPECT_EQ(summary.Matches, 9);
    EXPECT_GT(summary.SavedUtc, 0);
}

TEST_P(AccountSuite, NothingIsLeftOfADeletedAccount) {
    Get(Auth().LinkUsernamePasswordAsync("anna", Password));
    Get(Saves().SaveAsync("profile", "{}", 0));
    const std::string gone = Me().PlayerId;
    Get(Auth().DeleteAccountAsync({}));
    EXPECT_FALSE(Auth().IsSignedIn());

    // The same device must now get a new guest, without the old save. The username no longer opens
    // anything either.
    Get(Auth().SignInAnonymouslyAsync());
    EXPECT_NE(Me().PlayerId, gone);
    EXPECT_TRUE(Me().IsDeviceAccount);
    EXPECT_FALSE(Get(Saves().LoadAsync("profile")));
    EXPECT_EQ(Code(Auth().PrepareSignInAsync("anna", Password)), BackendErrorCode::Forbidden);
}

TEST_P(AccountSuite, EachAccountHasItsOwnSave) {
    realm->TakeUsername("berta", Password);
    Get(Saves().SaveAsync("profile", "mine", 0));
    SwitchTo("berta");
    EXPECT_FALSE(Get(Saves().LoadAsync("profile")));
    Get(Saves().SaveAsync("profile", "hers", 0));
    Get(Auth().SignOutAsync());
    // Her save went to her account, so the guest's own is untouched after she signs out.
    EXPECT_EQ(Get(Saves().LoadAsync("profile"))->Json, "mine");
}
