/*
 * Checks the accounts that the mock backend keeps in files under mock_backend: guests, usernames,
 * passwords, refusals and failed writes. Start builds a backend on the same folder, so calling it
 * again acts as a restart, and what is still known afterwards was read from disk. Await finishes
 * an operation that should succeed, and Refusal takes the error from one that should not. Signing
 * in to another account has two steps: PrepareSignInAsync checks the password and describes the
 * account, and CommitSignInAsync switches to it.
 */
#include "engine/base/Log.h"
#include "game/backend/ICloudSaveService.h"
#include "game/backend/IFriendsService.h"
#include "tests/game/offline/OfflineDevice.h"

namespace {
using testing::ElementsAre;
using enum BackendErrorCode;

struct OfflineAccounts : OfflineDevice {
    // The stored hash in AcceptPasswordsOfOlderVersions belongs to this text, so the two must
    // change together.
    const std::string Password = "geheim123";

    // Creates an account with this username, then a new guest account that is signed in. Returns the id of the first.
    std::string LeaveBehind(const char* username) {
        const std::string player = Start().PlayerId();
        Await(backend->Auth().LinkUsernamePasswordAsync(username, Password));
        // Pending writes must be finished before the files are removed, or a late one could bring
        // them back. The file under accounts stays, which is why the username still works.
        Files::Flush();
        std::filesystem::remove(folder / "mock_backend/device.json");
        std::filesystem::remove(folder / "mock_backend/account.json");
        Start();
        return player;
    }
};
} // namespace

TEST_F(OfflineAccounts, AGuestStaysTheSameUntilDeleted) {
    // Copies the account, because the next Start replaces the backend it came from.
    const AccountInfo first = *Start().Auth().Account();
    EXPECT_THAT(first.PlayerId, testing::MatchesRegex("m_[0-9a-f]{24}"));
    EXPECT_EQ(first.PlayerName, "Deniz");
    EXPECT_TRUE(first.IsDeviceAccount);
    EXPECT_THAT(first.Linked, ElementsAre(AuthProvider::Guest));
    EXPECT_EQ(Start().PlayerId(), first.PlayerId);

    Await(backend->Auth().DeleteAccountAsync({}));
    EXPECT_FALSE(backend->Auth().IsSignedIn());
    EXPECT_THAT(Files::List(folder / "mock_backend", "*.json"), ElementsAre());
    // With the files gone there is nothing to recognise the device by, so signing in creates a new
    // guest.
    Await(backend->Auth().SignInAnonymouslyAsync());
    EXPECT_NE(backend->PlayerId(), first.PlayerId);
}

TEST_F(OfflineAccounts, AGuestSurvivesADamagedFile) {
    const std::string player = Start().PlayerId();
    for (const char* file : {"device.json", "account.json"}) {
        // The text breaks off in the middle of an id. Only one file is damaged per round, and the
        // old id must come back whichever one it is.
        folder.Put(std::string("mock_backend/") + file, R"({"PlayerId": "m_0)");
        EXPECT_EQ(Start().PlayerId(), player) << file;
        EXPECT_TRUE(backend->Auth().Account()->IsDeviceAccount) << file;
        Await(backend->Auth().SignOutAsync());
        EXPECT_EQ(backend->PlayerId(), player) << file;
    }
}

TEST_F(OfflineAccounts, AUsernameOpensItsAccountAgain) {
    const std::string player = LeaveBehind("  Player_7 ");
    const std::string device = backend->PlayerId();
    EXPECT_NE(device, player);
    IAuthService& auth = backend->Auth();
    int changes = 0;
    auth.Changed.Add([&] { ++changes; });

    // The name was linked as "  Player_7 ", so outer spaces and case do not count.
    const PendingSignIn pending = Await(auth.PrepareSignInAsync("PLAYER_7", Password));
    EXPECT_EQ(pending.Account.PlayerId, player);
    EXPECT_THAT(pending.Account.Linked, ElementsAre(AuthProvider::Guest, AuthProvider::Username));
    // Preparing changes nothing: the guest is still signed in and Changed has not fired.
    EXPECT_EQ(backend->PlayerId(), device);
    EXPECT_EQ(changes, 0);

    Await(auth.CommitSignInAsync(pending));
    EXPECT_EQ(Start().PlayerId(), player); // still signed in after a restart
    EXPECT_FALSE(backend->Auth().Account()->IsDeviceAccount);
    Await(backend->Auth().SignOutAsync());
    // Signing out of a username account returns to the guest account of this device.
    EXPECT_EQ(backend->PlayerId(), device);
}

// Files from earlier versions must stay readable.
TEST_F(OfflineAccounts, AcceptPasswordsOfOlderVersions) {
    // Empty and unknown entries in Linked are skipped and spaces are trimmed, which leaves Guest
    // and Username.
    folder.Put("mock_backend/accounts/deniz.json",
               R"({"PlayerId": "m_1", "Username": "deniz", "Linked": "Guest,,Foo, Username",
                   "PasswordHash": "af62021494b9f28adec750bd512c7d6e02f7a5c585eb238b07d66409bc97d852"})");
    // The profile is JSON inside a string inside another JSON string. Xp is too large for 32 bits,
    // and the unreadable Wins becomes 0 without spoiling Matches.
    folder.Put("mock_backend/cloud/m_1.json",
               R"({"Items": [{"Key": "profile", "UpdatedUtc": 5, "Version": 2,
                   "Json": "{\"V\":1,\"Profile\":\"{\\\"Xp\\\":5000000000,\\\"Wins\\\":\\\"abc\\\",\\\"Matches\\\":9}\"}"}]})");
    const PendingSignIn pending = Await(Start().Auth().PrepareSignInAsync("deniz", Password));
    EXPECT_THAT(pending.Account.Linked, ElementsAre(AuthProvider::Guest, AuthProvider::Username));
    EXPECT_TRUE(pending.Summary.HasSave);
    EXPECT_EQ(pending.Summary.Xp, 5'000'000'000);
    EXPECT_EQ(pending.Summary.Wins, 0);
    EXPECT_EQ(pending.Summary.Matches, 9);
    EXPECT_EQ(pending.Summary.SavedUtc, 5);
}

TEST_F(OfflineAccounts, ReportWhyTheyRefuse) {
    LeaveBehind("taken");
    IAuthService& auth = backend->Auth();
    const auto link = [&](const char* username, const char* password) {
        return Refusal(auth.LinkUsernamePasswordAsync(username, password));
    };
    const auto signIn = [&](const char* username, const char* password) {
        return Refusal(auth.PrepareSignInAsync(username, password));
    };
    // Both values break a rule here, and the username is reported because it is checked first.
    // "abc" is long enough, so the next line reaches the password rule.
    EXPECT_EQ(link("ab", "onlyletters"), Refused(InvalidInput, "username rules"));
    EXPECT_EQ(link("abc", "onlyletters"), Refused(InvalidInput, "password rules"));
    EXPECT_EQ(link("taken", "geheim123"), Refused(AlreadyExists, "username taken"));
    EXPECT_EQ(signIn("taken", ""), Refused(InvalidInput, "username / password missing"));
    EXPECT_EQ(signIn("taken", "geheim124"), Refused(Forbidden, "wrong username or password"));
    // An unknown name gets the same answer as a wrong password, so the reply does not tell which
    // names exist.
    EXPECT_EQ(signIn("nobody", "geheim123"), Refused(Forbidden, "wrong username or password"));
    // Joined to the accounts folder, this name would lead to device.json. It is answered like any
    // unknown name.
    EXPECT_EQ(signIn("../device", "geheim123"), Refused(Forbidden, "wrong username or password"));
    EXPECT_EQ(Refusal(auth.CommitSignInAsync({})), Refused(InvalidInput, "no prepared sign-in"));
    EXPECT_EQ(Refusal(auth.LinkGoogleAsync("code")), Refused(Offline, "Google sign-in needs a connection"));
    EXPECT_EQ(Refusal(auth.GetMatchTicketAsync("")), Refused(Offline, "match tickets need a connection"));

    Await(auth.LinkUsernamePasswordAsync("mine", Password));
    // Linking the same name again replaces the password, while a second name is refused.
    Await(auth.LinkUsernamePasswordAsync("mine", "another1")); // changes the password
    Await(auth.PrepareSignInAsync("mine", "another1"));
    EXPECT_EQ(link("other", "geheim123"), Refused(AlreadyExists, "account already has a username"));

    Await(auth.DeleteAccountAsync({}));
    EXPECT_EQ(link("other", "geheim123"), Refused(NotSignedIn, "not signed in"));
    // Deleting the account frees its username too. Preparing a sign-in needs no signed-in account,
    // so the answer is Forbidden and not NotSignedIn.
    EXPECT_EQ(signIn("mine", "another1"), Refused(Forbidden, "wrong username or password"));

    // The option takes effect with the backend that the next Start creates.
    Options.SimulateWorld = false;
    Start();
    EXPECT_EQ(Refusal(backend->Auth().LinkUsernamePasswordAsync("other", Password)),
              Refused(Offline, "account linking needs a connection"));
}

TEST_F(OfflineAccounts, ChangeNothingWhenAFileCannotBeWritten) {
    Start();
    IAuthService& auth = backend->Auth();
    {
        const Unwritable full(folder / "mock_backend/device.json"); // the last of three files that must be written
        EXPECT_EQ(Refusal(auth.LinkUsernamePasswordAsync("deniz", Password)).Code, Unknown);
    }
    EXPECT_EQ(auth.Account()->Username, "");
    // The two files written before the failure must be undone: account.json no longer mentions the
    // name, and the new username file is gone.
    EXPECT_EQ(folder.Text("mock_backend/account.json").find("deniz"), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists(folder / "mock_backend/accounts/deniz.json"));

    const Unwritable full(folder / "mock_backend/account.json");
    EXPECT_EQ(Refusal(auth.UpdatePlayerNameAsync("Mavi")).Code, Unknown);
    EXPECT_EQ(auth.Account()->PlayerName, "Deniz");
}

TEST_F(OfflineAccounts, CanSignInOnAFullDisk) {
    // Both files are blocked before the first start, so the guest exists only in memory. Signing
    // out must still lead back to the same id.
    const Unwritable device(folder / "mock_backend/device.json"), account(folder / "mock_backend/account.json");
    const std::string player = Start().PlayerId();
    EXPECT_NE(player, "");
    EXPECT_TRUE(backend->Auth().Account()->IsDeviceAccount);
    Await(backend->Auth().SignOutAsync());
    EXPECT_EQ(backend->PlayerId(), player);
}

TEST_F(OfflineAccounts, OperationsNeverEndInAnotherAccount) {
    LeaveBehind("other");
    const std::string device = backend->PlayerId();
    IAuthService& auth = backend->Auth();
    const PendingSignIn other = Await(auth.PrepareSignInAsync("other", Password));

    // These three are started for the device account but not awaited, so the commit below
    // overtakes them. Each must then fail instead of acting on the account that is now signed in.
    const Task<> renaming = auth.UpdatePlayerNameAsync("Mavi"), deleting = auth.DeleteAccountAsync({});
    const Task<CloudRecord> saving = backend->CloudSave().SaveAsync("profile", "{}", 0);
    Await(auth.CommitSignInAsync(other));
    EXPECT_EQ(Refusal(renaming).Code, NotSignedIn);
    EXPECT_EQ(Refusal(deleting).Code, NotSignedIn);
    EXPECT_EQ(Refusal(saving).Code, NotSignedIn);
    EXPECT_EQ(backend->PlayerId(), other.Account.PlayerId);
    EXPECT_EQ(auth.Account()->PlayerName, "Deniz");
    // Nothing was saved to the other account's cloud either.
    EXPECT_FALSE(Await(backend->CloudSave().LoadAsync("profile")));
}

TEST_F(OfflineAccounts, OperationsFailWhenTheProviderIsDestroyed) {
    Start();
    const Task<> signingOut = backend->Auth().SignOutAsync();
    const Task<FriendInfo> adding = backend->Friends().AddByNameAsync("Mavi");
    // Destroys the old backend while both tasks are pending. They must count as failed at once,
    // without another frame.
    backend = std::make_unique<MockBackend>();
    EXPECT_TRUE(signingOut.Failed());
    EXPECT_TRUE(adding.Failed());
    // Gives leftovers of the old operations time to run. The new backend must remain signed out.
    Wait(2);
    EXPECT_FALSE(backend->Auth().IsSignedIn());
}
