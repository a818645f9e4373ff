/*
 * Plays the account part of the backend self-test: it links a username, switches to a second
 * account and back, replays refresh tokens and finally wipes the player's data. The steps share
 * fields and rely on their order. CheckSignIn registers the account in other and stores deviceXp;
 * CheckSignOut compares with deviceXp, and CheckTokens logs in to the registered account again.
 * CheckDeletion needs the username from CheckLinking, and the friend and device account that were
 * set before this group runs.
 */
#include "game/backend/Backend.h"
#include "game/backend/BackendError.h"
#include "game/backend/rest/ApiJson.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/devtools/selftests/Until.h"
#include "game/director/GameBootstrap.h"
#include "game/online/CloudSync.h"
#include "game/player/GuestAccount.h"
#include "game/social/account/AccountPopup.h"
#include "game/ui/UiPopup.h"

#include <fmt/format.h>

namespace {
// The waits in CheckSignIn recognise the third account's save by this value, so it should differ
// from the XP of the device profile.
constexpr int OtherXp = 777;

// Returns an empty id while the backend isn't ready, so that the polling conditions below can call
// it during a switch or a restart.
std::string PlayerId() { return Backend::IsReady() ? Backend::PlayerId() : std::string(); }
int Xp() { return GuestAccount::HasProfile() ? GuestAccount::Current()->Xp : 0; }

// The text of the server's refusal, or none if the request succeeded.
template <class T> Task<std::optional<std::string>> RefusalOf(Task<T> task) {
    try {
        // A refusal is an expected result here and becomes a value. Exceptions of other types pass
        // through to Run, which records a failure and skips the remaining checks.
        co_await task;
    } catch (const BackendException& refusal) {
        co_return refusal.what();
    }
    co_return std::nullopt;
}
} // namespace

Task<> BackendSelfTest::PictureOfAccount(std::string name) {
    AccountPopup::Open();
    co_await RealSeconds(1.3f);
    co_await Picture(std::move(name));
    UiPopups::CloseAll();
    co_await RealSeconds(0.4f);
}

Task<> BackendSelfTest::CheckLinking() {
    co_await Backend::Auth().LinkUsernamePasswordAsync(username, password);
    // The unchanged player id shows that the name was added to the device account instead of
    // creating a new one.
    Check(Me().Has(AuthProvider::Username) && Me().Username == username && Me().PlayerId == deviceAccount,
          fmt::format("link: username {} on the same account", username));
    // This name is new in the run, so a refusal comes from the account already having a username,
    // not from the name being taken.
    const auto refusal = co_await RefusalOf(Backend::Auth().LinkUsernamePasswordAsync("e2b-" + suffix, password));
    Check(refusal.has_value(), refusal ? fmt::format("link: a second username is refused ({})", *refusal)
                                       : "link: a second username is refused");
    co_await PictureOfAccount("account");
}

// Signs in to an account that was created on another device and has its own save.
Task<> BackendSelfTest::CheckSignIn() {
    const JsonValue credentials = JsonValue::Object{{"username", otherUsername}, {"password", otherPassword}};
    other = PlayerIn(co_await Ask("POST", "/api/auth/register", credentials));
    Check(!other.Access.empty(), fmt::format("login: third account registered ({})", otherUsername));
    // Copying the device profile fills the fields that aren't set below. The new id makes it a
    // different guest's profile.
    PlayerProfile profile = *GuestAccount::Current();
    profile.Id = "g_" + RandomHex(16);
    profile.Name = "Pudding";
    profile.Wins = 7;
    profile.Xp = OtherXp;
    profile.Matches = 9;
    // The account was registered a moment ago and has no save yet, hence version 0.
    const ApiResult stored = co_await Store(profile, "e2e-c", 0, other.Access);
    Check(stored.Ok, "login: the third account has a cloud save");

    const auto refusal = co_await RefusalOf(Backend::Auth().PrepareSignInAsync(otherUsername, NewPassword("wrong")));
    Check(refusal.has_value(), refusal ? fmt::format("login: a wrong password is refused ({})", *refusal)
                                       : "login: a wrong password is refused");
    const PendingSignIn pending = co_await Backend::Auth().PrepareSignInAsync(otherUsername, otherPassword);
    Check(pending.Summary.HasSave && pending.Summary.Xp == OtherXp && Me().PlayerId == deviceAccount,
          fmt::format("login: prepared without switching; summary for the prompt (xp {})", pending.Summary.Xp));

    // Must be read before the commit: afterwards Xp() returns the other account's 777.
    deviceXp = Xp();
    co_await CloudSync::FlushNowAsync();
    co_await Backend::Auth().CommitSignInAsync(pending);
    // The id, the profile and the end of syncing needn't arrive together, so the wait requires the
    // three at once.
    const bool switched =
        co_await Until([this] { return PlayerId() == other.Id && Xp() == OtherXp && !CloudSync::Syncing(); }, 15);
    Check(switched && !Me().IsDeviceAccount, "login: switched; the account's cloud profile replaced the local one");
    co_await PictureOfAccount("account_switched");
}

Task<> BackendSelfTest::CheckSignOut() {
    co_await CloudSync::FlushNowAsync();
    co_await Backend::Auth().SignOutAsync();
    const bool back =
        co_await Until([this] { return PlayerId() == deviceAccount && Xp() == deviceXp && !CloudSync::Syncing(); }, 15);
    Check(back && Me().IsDeviceAccount,
          fmt::format("logout: back on the device account with its progress (xp {})", Xp()));
}

Task<> BackendSelfTest::CheckTokens() {
    const RawPlayer login = PlayerIn(co_await Ask(
        "POST", "/api/auth/login", JsonValue::Object{{"username", otherUsername}, {"password", otherPassword}}));
    const auto refresh = [](const std::string& token) {
        return Ask("POST", "/api/auth/refresh", JsonValue::Object{{"refreshToken", token}});
    };
    // The order matters. Login gives token R1, and the first refresh trades it for R2. Sending R1
    // again must give 401, and then R2 must give 401 too, although it was not used before: the
    // reuse has revoked both.
    const ApiResult rotated = co_await refresh(login.Refresh);
    const ApiResult reused = co_await refresh(login.Refresh);
    const ApiResult newest = co_await refresh(PlayerIn(rotated).Refresh);
    // The first condition is essential: PlayerIn returns an empty token after a failed refresh,
    // and a 401 for that would prove nothing about revoking.
    Check(rotated.Ok && reused.Status == 401 && newest.Status == 401,
          fmt::format("tokens: refresh rotates; reusing an old one revokes the family ({})", reused.Reason()));
}

// Has to stay the last check, since it destroys the device account that the others work with. The
// friend's account survives and is used to look for traces.
Task<> BackendSelfTest::CheckDeletion() {
    // Copied before the wipe, because the new profile is recognised by an id that differs from
    // this one.
    const std::string guest = GuestAccount::HasProfile() ? GuestAccount::Current()->Id : "";
    GameBootstrap::Instance()->WipeAndRestart();
    const bool wiped =
        co_await Until([guest] { return GuestAccount::HasProfile() && GuestAccount::Current()->Id != guest; }, 60);
    Check(wiped, "delete: the device data was wiped, a new guest profile exists");

    const ApiResult login =
        co_await Ask("POST", "/api/auth/login", JsonValue::Object{{"username", username}, {"password", password}});
    Check(login.Status == 401, fmt::format("delete: the username no longer signs in ({})", login.Status));
    // The id is searched for in the raw text, wherever it might stand. Ok is tested as well,
    // because an error reply wouldn't contain the id either.
    const ApiResult friends = co_await Ask("GET", "/api/friends", {}, friendly.Access);
    Check(friends.Ok && friends.Text.find(deviceAccount) == std::string::npos, "delete: gone from the friend's list");
    const ApiResult board = co_await Ask("GET", "/api/leaderboards/wins_weekly?limit=100", {}, friendly.Access);
    Check(board.Ok && board.Text.find(deviceAccount) == std::string::npos, "delete: gone from the leaderboard");

    // The new local profile doesn't imply a finished sign-in, so this waits separately. The empty
    // id of a backend that isn't ready doesn't count as a new account.
    const bool reborn = co_await Until(
        [this] { return Backend::IsOnline() && !PlayerId().empty() && PlayerId() != deviceAccount; }, 20);
    Check(reborn && Me().IsDeviceAccount,
          fmt::format("delete: a brand-new guest account is signed in ({})", PlayerId()));
    UiPopups::CloseAll();
    co_await RealSeconds(1.2f);
    co_await Picture("after_delete");
}
