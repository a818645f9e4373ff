/*
 * Tests signing in, renewing tokens, signing out and deleting, with ApiSession holding the tokens
 * and ApiAuth offering the actions on them. Both work against prepared answers, and the session is
 * saved through TokenStore, so a second ApiSession in a test plays the next start or another copy
 * of the game. Many tests hold an answer back, change something in between and then let it go,
 * because the order of these events decides which account survives.
 */
#include "engine/store/FileLock.h"
#include "engine/store/Json.h"
#include "game/backend/rest/ApiAuth.h"
#include "game/backend/rest/ApiJson.h"
#include "tests/game/backend/FakeApi.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
const std::string Guest = "POST /api/auth/guest", Refresh = "POST /api/auth/refresh", Login = "POST /api/auth/login",
                  Logout = "POST /api/auth/logout";

// The refresh token is "r-" and the access token, so a test can tell which sign-in a request
// belongs to: SessionOf("me", "a1") gives "a1" and "r-a1", valid for 900 seconds.
std::string SessionOf(std::string_view account, std::string_view tokens, int lifetime = 900) {
    return fmt::format(R"({{"accountId":"{0}","accessToken":"{1}","refreshToken":"r-{1}","expiresIn":{2},
        "account":{{"id":"{0}","name":"{0}"}}}})",
                       account, tokens, lifetime);
}

std::string RefreshTokenIn(const HttpRequest& request) {
    return ApiJson::String(ApiJson::Parse(*request.Body), "refreshToken");
}

struct Session : testing::Test {
    Session() {
        ApiClient::TokenSource = Current;
        // Creating a guest works in every test unless the test prepares another answer, since
        // several paths fall back to one.
        Api.Say(Guest, SessionOf("guest", "g1"));
        Auth.Changed.Add([this] { ++Changes; });
    }
    // Adopts the tokens directly in the session, without a request and without raising Changed, so
    // Changes counts only what the test does afterwards.
    void SignIn(std::string_view account, std::string_view tokens, int lifetime = 900) {
        Current.Adopt(ApiJson::Parse(SessionOf(account, tokens, lifetime)));
    }
    std::string Player() const { return Auth.Account() ? Auth.Account()->PlayerId : ""; }
    // Renews the tokens, as after a refused request.
    Task<ApiToken> Renewal() { return Current.TokenAsync(true); }

    FakeApi Api;
    ApiSession Current;
    // Auth is built from Current and must therefore be declared after it, because members are
    // initialised in the order of their declaration.
    ApiAuth Auth{Current};
    int Changes = 0;
};
} // namespace

TEST_F(Session, TheFirstStartCreatesAGuestWhoReturnsAtTheNextOne) {
    Api.Get(Auth.SignInAnonymouslyAsync());
    EXPECT_EQ(Player(), "guest");
    EXPECT_TRUE(Auth.Account()->IsDeviceAccount);
    EXPECT_EQ(Changes, 1);

    // A new session in the same storage is the next start of the game. It finds "r-g1" there and
    // renews it instead of creating a second guest.
    ApiSession next;
    ApiAuth auth(next);
    Api.Say(Refresh, SessionOf("guest", "g2"));
    Api.Get(auth.SignInAnonymouslyAsync());
    EXPECT_EQ(RefreshTokenIn(Api.Last(Refresh)), "r-g1");
    EXPECT_EQ(auth.AccessToken(), "g2");
    EXPECT_EQ(Api.Count(Guest), 1);
}

TEST_F(Session, TemporaryFailuresDoNotLoseTheAccount) {
    struct Case {
        const char* Name;
        int Status;
        const char* Body;
        BackendErrorCode Code;
    };
    // None of these answers says that the sign-in has ended. The 403 with a web page even gives
    // Unknown instead of Forbidden, because the page does not come from the game's server.
    const Case cases[] = {
        {"too many requests", 429, R"({"reason":"rate"})", BackendErrorCode::RateLimited},
        {"a failing server", 503, R"({"reason":"pgs_not_configured"})", BackendErrorCode::Offline},
        {"a web page", 200, "<html>", BackendErrorCode::Offline},
        {"a refusing web page", 403, "<html>", BackendErrorCode::Unknown},
        {"an answer that names nobody", 200, R"({"accountId":"x"})", BackendErrorCode::Offline},
    };
    SignIn("me", "a1");
    for (const Case& one : cases) {
        Api.Say(Refresh, one.Body, one.Status);
        ApiSession next;
        ApiAuth auth(next);
        EXPECT_EQ(Api.CodeOf(auth.SignInAnonymouslyAsync()), one.Code) << one.Name;
        EXPECT_EQ(TokenStore::ReadSession()->RefreshToken, "r-a1") << one.Name;
    }
    // A guest created here would have taken the place of the stored account, which the player
    // might then never get back.
    EXPECT_EQ(Api.Count(Guest), 0);
}

TEST_F(Session, FallsBackToTheGuestWhenTheServerEndsIt) {
    SignIn("me", "a1");
    int ended = 0;
    Current.Ended.Add([&] { ++ended; });
    Api.Say(Refresh, R"({"reason":"reused"})", 401);
    // The caller who asked for new tokens gets those of the guest, so the request can go on,
    // though for another player.
    EXPECT_EQ(Api.Get(Renewal()).Text, "g1");
    EXPECT_EQ(Player(), "guest");
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(Changes, 1);
}

// When the guest changes, the game reloads everything. A server that refused each new guest would cause this without
// end.
TEST_F(Session, CreatesAtMostOneNewGuestAMinute) {
    SignIn("me", "a1");
    Api.Say(Refresh, R"({"reason":"unknown"})", 401);
    EXPECT_EQ(Api.Get(Renewal()).Text, "g1");
    Api.Say(Guest, SessionOf("another", "n1"));
    // The refresh is refused again and the minute is not over, so there is no new guest. The token
    // comes back empty, while the old guest stays the current player.
    EXPECT_EQ(Api.Get(Renewal()).Text, "");
    EXPECT_EQ(Player(), "guest");
    Api.Step(61);
    EXPECT_EQ(Api.Get(Renewal()).Text, "n1");
}

TEST_F(Session, ListenersHearOfAGuestWhoIsCreatedLater) {
    SignIn("me", "a1");
    Api.Say(Guest, "", 503);
    // The player is signed out even though the call fails. What failed is creating the guest who
    // should follow, and that leaves nobody signed in.
    EXPECT_EQ(Api.CodeOf(Auth.SignOutAsync()), BackendErrorCode::Offline);
    EXPECT_EQ(Player(), "");
    EXPECT_EQ(Changes, 1);
    Api.Say(Guest, SessionOf("guest", "g1"));
    EXPECT_EQ(Api.Get(Current.TokenAsync(false)).Text, "g1"); // the next request creates the guest
    EXPECT_EQ(Player(), "guest");
    EXPECT_EQ(Changes, 2);
}

TEST_F(Session, SimultaneousRequestsShareOneTokenRenewal) {
    // The token lasts 100 seconds. At first that is more than a minute and it is used as it is;
    // after 41 seconds only 59 are left, so it is renewed ahead of time.
    SignIn("me", "a1", 100);
    EXPECT_EQ(Api.Get(Current.TokenAsync(false)).Text, "a1");
    EXPECT_EQ(Api.Count(Refresh), 0);
    Api.Step(41); // less than a minute before the token expires
    Api.Hold(Refresh);
    // One call renews because the time is short, the other because it is forced. The second must
    // join the first, since a refresh token can be used only once.
    const Task<ApiToken> one = Current.TokenAsync(false), other = Renewal();
    Api.Release(Refresh, SessionOf("me", "a2"));
    EXPECT_EQ(Api.Get(one).Text, "a2");
    EXPECT_EQ(Api.Get(other).Text, "a2");
    EXPECT_EQ(Api.Count(Refresh), 1);
}

TEST_F(Session, AnAnswerToAnOlderSignInChangesNothing) {
    const auto commit = [&] {
        Api.Say(Login, SessionOf("friend", "f1"));
        Api.Get(Auth.CommitSignInAsync(Api.Get(Auth.PrepareSignInAsync("friend", "jelly123"))));
    };
    const auto signOut = [&] { Api.Get(Auth.SignOutAsync()); };
    const auto deletion = [&] {
        Api.Say("POST /api/me/delete", "{}");
        Api.Get(Auth.DeleteAccountAsync({}));
    };
    struct Case {
        const char* Name;
        std::function<void()> Do;
        const char* Player;
    };
    // In each case a renewal for "me" is on its way when the account changes. Its late answer must
    // bring "me" back neither in memory nor in the saved session, from which the next start would
    // read it.
    for (const Case& one :
         {Case{"switch", commit, "friend"}, Case{"sign-out", signOut, "guest"}, Case{"deletion", deletion, ""}}) {
        SignIn("me", "a1");
        Api.Hold(Refresh);
        const Task<ApiToken> renewal = Renewal();
        one.Do();
        Api.Release(Refresh, SessionOf("me", "a2"));
        Api.Get(renewal);
        EXPECT_EQ(Player(), one.Player) << one.Name;
        const auto stored = TokenStore::ReadSession();
        EXPECT_EQ(stored ? stored->AccountId : "", one.Player) << one.Name;
    }
}

TEST_F(Session, TwoStartsAtOnceDoNotUseTheSameToken) {
    SignIn("me", "a1");
    ApiSession late, next;
    ApiAuth lateAuth(late), nextAuth(next);
    Api.Hold(Refresh);
    // Both starts find the same stored token "r-a1". One sends it, and the other has to wait for
    // its turn.
    const Task<> slow = lateAuth.SignInAnonymouslyAsync(), quick = nextAuth.SignInAnonymouslyAsync();
    Api.Step();
    EXPECT_EQ(Api.Count(Refresh), 1);
    // The second answer is prepared before the first is released, because the waiting start may
    // send its own request as soon as the first one ends.
    Api.Say(Refresh, SessionOf("me", "a3"));
    Api.Release(Refresh, SessionOf("me", "a2"));
    Api.Get(slow);
    Api.Get(quick);
    // After waiting, the second start reads the stored session again. With the token it saw at
    // first, the server would have refused it.
    EXPECT_EQ(RefreshTokenIn(Api.Last(Refresh)), "r-a2");
    EXPECT_EQ(next.AccessToken(), "a3");
}

TEST_F(Session, TwoCopiesOfTheGameShareASignIn) {
    const Files::Path settings = Files::PersistentFolder() / "settings.json";
    SignIn("me", "a2");
    // Keeps the settings as they are with "a2", so that they can be written back later as if
    // another copy of the game had saved them.
    const std::string fromTheOther = *Files::Read(settings).Text;
    SignIn("me", "a1");
    // The save of "a1" has to be finished first, or it could overwrite the file that is written
    // next.
    Files::Flush();
    Api.Step();
    // Another copy of the game has used up our token and saved a new one.
    ASSERT_TRUE(Files::WriteNow(settings, fromTheOther));
    Api.Say(Refresh, SessionOf("me", "a3"));
    // Holds the lock the way another running copy would. The optional makes it possible to release
    // it in the middle of the test.
    std::optional<FileLock> turn(Files::PersistentFolder() / "sign_in.lock");
    const Task<ApiToken> renewal = Renewal();
    Api.Step();
    EXPECT_EQ(Api.Count(Refresh), 0);
    turn.reset();
    EXPECT_EQ(Api.Get(renewal).Text, "a3");
    EXPECT_EQ(RefreshTokenIn(Api.Last(Refresh)), "r-a2");
}

TEST_F(Session, PreparingASignInLeavesTheCurrentOneAlone) {
    SignIn("me", "a1");
    Api.Say(Login, SessionOf("friend", "f1"));
    // The summary is only extra information: when it fails, the sign-in is still prepared, with
    // the player known from the login answer.
    Api.Say("GET /api/me/summary", "", 503);
    const PendingSignIn pending = Api.Get(Auth.PrepareSignInAsync("friend", "jelly123"));
    EXPECT_EQ(pending.Summary.PlayerId, "friend");
    // The summary is asked for with the new token, while "a1" remains the token of the current
    // session.
    EXPECT_EQ(FakeApi::Header(Api.Last("GET /api/me/summary"), "Authorization"), "Bearer f1");
    EXPECT_EQ(Player(), "me");

    Api.Get(Auth.CancelSignInAsync(pending));
    // Cancelling ends the prepared sign-in on the server. Committing below ends the replaced one
    // instead, so the tokens given up do not stay valid.
    EXPECT_EQ(RefreshTokenIn(Api.Last(Logout)), "r-f1");
    EXPECT_EQ(Player(), "me");
    Api.Get(Auth.CommitSignInAsync(pending));
    EXPECT_EQ(RefreshTokenIn(Api.Last(Logout)), "r-a1");
    EXPECT_EQ(Player(), "friend");
    EXPECT_EQ(Changes, 1);
    EXPECT_EQ(Api.CodeOf(Auth.CommitSignInAsync({})), BackendErrorCode::InvalidInput);
}

TEST_F(Session, DeletingSendsOnlyValidGuestIdsAndForgetsTheDevice) {
    SignIn("me", "a1");
    const std::string secret = TokenStore::DeviceSecret(), id = "g_0123456789abcdef0123456789abcdef";
    Api.Say("POST /api/me/delete", "<html>");
    EXPECT_EQ(Api.CodeOf(Auth.DeleteAccountAsync({})), BackendErrorCode::Offline);
    EXPECT_EQ(Player(), "me");
    EXPECT_EQ(TokenStore::DeviceSecret(), secret); // kept, because the account may still exist

    Api.Say("POST /api/me/delete", "{}");
    // Only an id of "g_" and 32 lowercase hexadecimal digits is sent. The one with capitals and
    // the empty one are left out.
    Api.Get(Auth.DeleteAccountAsync({id, "g_0123456789ABCDEF0123456789ABCDEF", ""}));
    EXPECT_EQ(ApiJson::Write(ApiJson::Parse(*Api.Last("POST /api/me/delete").Body)["guestIds"]), "[\"" + id + "\"]");
    EXPECT_FALSE(Auth.IsSignedIn());
    // A new secret means that the next guest on this device is not connected with the deleted
    // account.
    EXPECT_NE(TokenStore::DeviceSecret(), secret);
}

TEST_F(Session, AGoogleAccountLinkedElsewhereIsAChoice) {
    SignIn("me", "a1");
    const std::string google = "POST /api/auth/google", resolve = google + "/resolve";
    Api.Say(
        google,
        R"({"reason":"google_linked_elsewhere","current":{"id":"me"},"other":{"id":"friend","xp":7},"linkToken":"t"})",
        409);
    // This refusal is returned as a result and not thrown, because the player has to choose
    // between two accounts. Another 409, such as "already_linked", is still an error.
    const GoogleLinkResult result = Api.Get(Auth.LinkGoogleAsync("code"));
    EXPECT_TRUE(result.Conflict);
    EXPECT_EQ(result.Other.Xp, 7);
    EXPECT_EQ(result.LinkToken, "t");
    Api.Say(google, R"({"reason":"already_linked"})", 409);
    EXPECT_EQ(Api.CodeOf(Auth.LinkGoogleAsync("code")), BackendErrorCode::AlreadyExists);

    Api.Say(resolve, R"({"switched":false})");
    Api.Get(Auth.ResolveGoogleConflictAsync("t", false));
    EXPECT_EQ(Player(), "me");
    EXPECT_EQ(Changes, 0);
    // The session's text loses its opening brace here, so that its fields continue the object
    // begun with "switched".
    Api.Say(resolve, R"({"switched":true,)" + SessionOf("friend", "f1").substr(1));
    Api.Get(Auth.ResolveGoogleConflictAsync("t", true));
    EXPECT_EQ(Player(), "friend");
    EXPECT_EQ(RefreshTokenIn(Api.Last(Logout)), "r-a1");
    EXPECT_EQ(Changes, 1);
}
