/*
 * Plays whole account changes by touch, with the client talking to an ApiServer that runs inside
 * the test. The fixture points the client at that server, creates a guest, waits until the guest
 * is online and synced, and then leaves a second account with its own save on the server. The
 * tests sign in to that account through the popup and compare player id, XP, name and toasts
 * before and after. Waiting goes through Until, which draws frames between its checks so that the
 * popups keep moving while requests are under way.
 */
#include "engine/base/Log.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/player/GuestAccount.h"
#include "game/social/account/AccountFlows.h"
#include "game/social/account/AccountPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "tests/game/social/AccountStage.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/WaitFor.h"
#include "tools/apiserver/ApiServer.h"

#include <fstream>
#include <gtest/gtest.h>

namespace {
// The two must differ, because one test uses the first as a wrong password for "deniz". They are
// also unusual enough that finding one in a log or file cannot be chance.
const std::string MyPassword = "my-own-secret-1", OtherPassword = "another-secret-2";

// A player on a test server, who uses the account popup by touch.
struct AccountRoad : testing::Test {
    // The order matters: the client needs the address and the guest has to exist before the
    // services start, and the player id is read once they are online. EXPECT_TRUE is used because
    // ASSERT_TRUE contains a return that a constructor does not allow.
    AccountRoad() {
        ApiClient::Configure(server.Address(), false);
        GuestAccount::Create("Wobbles").Xp = 300;
        OnlineServices::StartAsync().Detach();
        EXPECT_TRUE(Until([] { return OnlineServices::IsOnline() && IsInSync(); }));
        device = Backend::PlayerId();
        LeaveBehind("deniz", 5000);
    }
    // Runs before the members are destroyed, so the backend shuts down while the server and the
    // stage still exist.
    ~AccountRoad() override { Backend::Shutdown(); }

    // Not syncing is also true before the first sync has begun, so a result must exist as well.
    static bool IsInSync() { return !CloudSync::LastResultKey().empty() && !CloudSync::Syncing(); }

    // Creates another account on the server, with some progress.
    void LeaveBehind(const std::string& username, int xp) {
        // Asks the server directly and not through the client, so this device stays signed in as
        // the guest. The token in the answer then allows the save to be stored for the new
        // account.
        const ApiAnswer made = server.Ask("POST", "/api/auth/register",
                                          JsonValue::Object{{"username", username}, {"password", OtherPassword}});
        // Works on a copy, because the guest's own profile has to keep its name and XP.
        PlayerProfile profile = *GuestAccount::Current();
        profile.Id = "g_0123456789abcdef0123456789abcdef";
        profile.Name = "Pudding";
        profile.Xp = xp;
        const std::string envelope =
            Json::Write(JsonValue::Object{{"V", 1}, {"Profile", GuestAccount::ToJson(profile, false)}});
        ASSERT_TRUE(server
                        .Ask("PUT", "/api/save", JsonValue::Object{{"data", envelope}, {"device", "tablet"}},
                             made["accessToken"].Text(), "0")
                        .Ok());
    }

    bool Until(const std::function<bool()>& condition) {
        return WaitFor(condition, [this] { stage.Frame(); });
    }
    // Searches only the topmost popup, so while a question is open its buttons are found and not
    // those of the popup below.
    static SceneObject* Find(std::string_view name) { return UiPopups::Top()->Object().FindDeep(name); }
    void Touch(std::string_view name) {
        stage.Tap(*Find(name));
        stage.Run(0.5f);
    }
    // The link page and the sign-in page both have fields called Name and Pass, so the page is
    // looked up first.
    void Fill(std::string_view page, std::string_view username, std::string_view password) {
        stage.Tap(*Find(page)->FindDeep("Name"));
        stage.Type(username);
        stage.Tap(*Find(page)->FindDeep("Pass"));
        stage.Type(password);
    }
    // Ends with the question on top and the account still unchanged; the caller answers it with
    // Button1. A failed ASSERT_TRUE leaves only this helper, not the test that called it.
    void AskForOther() {
        Touch("Tab1");
        Fill("SignInPage", "deniz", OtherPassword);
        Touch("SignIn");
        ASSERT_TRUE(Until([] { return UiPopups::Top()->Object().Name() == "Confirm"; }));
        stage.Run(0.5f);
    }

    // Tokens last a whole day, so none runs out during a test. As the first member the server is
    // also destroyed last, after the stage.
    ApiServer server{{.TokenSeconds = 24 * 3600}};
    UiStage stage;
    TemporaryFolder folder;
    std::string device; // the guest account of this device
};

TEST_F(AccountRoad, LeadsIntoAnotherAccountAndBackWithoutLeakingPasswords) {
    // Created before the first touch, so that everything logged while passwords are typed and sent
    // is recorded.
    const Log::Recorder log;
    AccountPopup::Open();
    stage.Run(0.6f);
    Fill("LinkPage", "wobbles", MyPassword);
    Touch("LinkUser");
    ASSERT_TRUE(Until([] { return OnlineServices::Account()->Username == "wobbles"; }));

    AskForOther();
    EXPECT_EQ(Backend::PlayerId(), device) << "nothing has changed yet";
    // This value exists only on the device. The switch has to save it first, which shows at the
    // end, when the guest comes back with 400 XP and not 300.
    GuestAccount::Current()->Xp = 400; // not saved to the cloud yet
    Touch("Button1");
    // The 5000 XP belong to the account made by LeaveBehind, so seeing them means that its save
    // has arrived.
    ASSERT_TRUE(Until([] { return GuestAccount::Current()->Xp == 5000 && IsInSync() && !AccountFlows::Busy(); }));
    EXPECT_EQ(GuestAccount::DisplayName(), "Pudding");
    EXPECT_NE(Backend::PlayerId(), device);

    Touch("SignOut");
    Touch("Button1");
    ASSERT_TRUE(Until([&] { return Backend::PlayerId() == device && GuestAccount::Current()->Xp == 400; }));
    EXPECT_EQ(GuestAccount::DisplayName(), "Wobbles");

    // Writes that are still waiting must reach the disk before the folder is searched.
    Files::Flush();
    std::string traces = log.All();
    for (const std::string& crumb : CrashReporter::Breadcrumbs()) traces += crumb;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.Path()))
        if (entry.is_regular_file()) traces += folder.Text(entry.path().lexically_relative(folder.Path()).string());
    // Proves that the search has text to look at. If nothing had been collected, the check for
    // passwords below would pass without meaning anything.
    EXPECT_NE(traces.find("Wobbles"), std::string::npos);
    for (const std::string& password : {MyPassword, OtherPassword}) EXPECT_EQ(traces.find(password), std::string::npos);
}

TEST_F(AccountRoad, SaysWhatToDoAboutAWrongPassword) {
    AccountPopup::Open();
    stage.Run(0.6f);
    Touch("Tab1");
    Fill("SignInPage", "deniz", MyPassword);
    // The toasts are compared as a complete list, so older ones have to be gone before the
    // attempt.
    UiToasts::Clear();
    Touch("SignIn");
    ASSERT_TRUE(Until([] { return !AccountFlows::Busy(); }));
    stage.Run(0.5f);
    EXPECT_EQ(Toasts(), std::vector{Loc::Get("account.bad_username")});
}

// The player must not switch accounts before the current progress is saved, because it exists nowhere else.
TEST_F(AccountRoad, KeepsTheAccountWhileItsProgressCannotBeSaved) {
    AccountPopup::Open();
    stage.Run(0.6f);
    AskForOther();
    UiToasts::Clear();
    // Saving has to fail before the XP changes, otherwise a sync could store the 400 and the
    // switch would be allowed.
    server.Fail({.Where = "PUT /api/save*", .Count = 0});
    GuestAccount::Current()->Xp = 400;
    Touch("Button1");
    // Signing in has already opened a session for the other account. Giving up the switch ends it
    // with one logout request, which also tells the test that the attempt is over.
    ASSERT_TRUE(Until([&] { return server.Received("POST /api/auth/logout").size() == 1; })) << "the other session";
    stage.Run(0.5f);
    EXPECT_EQ(Backend::PlayerId(), device);
    EXPECT_EQ(GuestAccount::Current()->Xp, 400);
    EXPECT_EQ(Toasts(), std::vector{Loc::Get("online.error.offline")});

    server.Heal();
    // The abandoned attempt leaves nothing to continue from, so the player signs in and confirms
    // again.
    AskForOther();
    Touch("Button1");
    EXPECT_TRUE(Until([] { return GuestAccount::Current()->Xp == 5000; }));
}
} // namespace
