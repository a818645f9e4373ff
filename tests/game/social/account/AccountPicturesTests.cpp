/*
 * Keeps a table of named scenes for the account, rename, consent and settings popups, and uses it
 * for two purposes. One test draws every scene at two screen sizes for people to look at, the
 * other opens them all in each language at three sizes and expects no layout findings. A scene
 * says which kind of stage it needs and brings a function that opens it, so the matching
 * AccountStage has to exist before that function runs. The picture test builds a new stage for
 * each scene, while the audit shares one among the scenes of a place and clears it in between.
 */
#include "game/social/account/AccountPopup.h"
#include "game/social/account/NamePickerPopup.h"
#include "game/social/account/PrivacyConsentPopup.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "tests/game/social/AccountStage.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

#include <cstdlib>
#include <fmt/format.h>

// Every screen about the player's own account and profile. Pictures are saved for a check by eye when QUORBEL_PICTURES
// names a folder.
namespace {
using Place = AccountStage::Place;

void OpenSettings(int tab) {
    SettingsPopup::Open();
    SettingsPopup::Tabs()->Select(tab, true);
}

// Replaces the sign-in hook by one that finishes at once with a fixed code, so no Google dialog is
// involved. The scenes call it before they open the popup.
void OfferGoogle() {
    NativeSignIn::GoogleServerAuthCode = [] { return Finished(std::string("code")); };
}

// Twelve frames of 0.05 s give the popup 0.6 s to open before its second tab is touched.
void OpenSignIn(AccountStage& stage) {
    AccountPopup::Open();
    stage.Frame(12, 0.05f);
    stage.Touch("Tab1");
}

// The name ends up in the picture's file name and in the audit's message, so it has to be unique.
// The functions are plain pointers, hence the lambdas cannot capture anything: what a scene needs
// must come from the stage or from global state.
const struct {
    const char* Name;
    Place Where;
    void (*Open)(AccountStage& stage);
} Scenes[] = {
    {"rename", Place::Alone, [](AccountStage&) { NamePickerPopup::Open(); }},
    {"rename_wrong", Place::Alone,
     [](AccountStage& stage) {
         // The picker refuses dots because of the characters, not because of the length, and the
         // touch below submits them so that the error is visible.
         GuestAccount::Current()->Name = "...";
         NamePickerPopup::Open();
         stage.Frame(12, 0.05f);
         stage.Touch("Button1");
     }},
    {"rename_long", Place::Alone,
     [](AccountStage&) {
         // W is one of the widest letters, so a long run of it needs far more room than a usual
         // name and shows text that does not fit.
         GuestAccount::Current()->Name = "WWWWWWWWWWWWWWWWWW";
         NamePickerPopup::Open();
     }},
    {"consent", Place::Alone, [](AccountStage&) { PrivacyConsentPopup::Open(); }},
    {"general", Place::Server, [](AccountStage&) { OpenSettings(0); }},
    {"general_alone", Place::Alone,
     [](AccountStage&) {
         GuestAccount::Current()->Name = "WWWWWWWWWWWWWWWWWW";
         OpenSettings(0);
     }},
    {"audio", Place::Alone, [](AccountStage&) { OpenSettings(1); }},
    {"graphics", Place::Alone, [](AccountStage&) { OpenSettings(2); }},
    {"privacy", Place::Alone, [](AccountStage&) { OpenSettings(SettingsPopup::PrivacyTab); }},
    {"about", Place::Alone, [](AccountStage&) { OpenSettings(4); }},
    {"delete", Place::Alone,
     [](AccountStage& stage) {
         OpenSettings(SettingsPopup::PrivacyTab);
         stage.Frame(12, 0.05f);
         stage.Touch("Delete");
     }},
    {"account_guest", Place::PretendedWorld, [](AccountStage&) { AccountPopup::Open(); }},
    {"account_alone", Place::Alone, [](AccountStage&) { AccountPopup::Open(); }},
    {"account_google", Place::Server,
     [](AccountStage&) {
         OfferGoogle();
         AccountPopup::Open();
     }},
    {"account_linked", Place::Server,
     [](AccountStage& stage) {
         OfferGoogle();
         stage.Auth.Me.Username = "wwwwwwwwwwwwwwwwwwww";
         stage.Auth.Me.Linked = {AuthProvider::Guest, AuthProvider::Username, AuthProvider::Google};
         AccountPopup::Open();
     }},
    {"account_busy", Place::Server,
     [](AccountStage& stage) {
         // Held back before the form is sent, so the request stays unanswered and the popup is
         // still busy when it is drawn or checked.
         stage.Auth.IsHeld = true;
         AccountPopup::Open();
         stage.Frame(12, 0.05f);
         stage.Fill("LinkPage", "wobbles", "secret123");
         stage.Touch("LinkUser");
     }},
    {"account_signin", Place::Server, OpenSignIn},
    {"account_other", Place::Server,
     [](AccountStage& stage) {
         // Replaces the whole player before the popup opens. This one is linked by user name only,
         // without the guest link of the device.
         stage.Auth.Me = {.PlayerId = "p_2", .Username = "deniz", .Linked = {AuthProvider::Username}};
         OpenSignIn(stage);
     }},
    {"account_question", Place::Server,
     [](AccountStage& stage) {
         OpenSignIn(stage);
         // Signing in to a different account asks for confirmation first, and the wide user name
         // tests the room in that question.
         stage.Fill("SignInPage", "wwwwwwwwwwwwwwwwwwww", "secret123");
         stage.Touch("SignIn");
     }},
    {"account_conflict", Place::Server,
     [](AccountStage& stage) {
         OfferGoogle();
         // Must be set before the Google button is tapped, because that tap starts the linking
         // which runs into the conflict.
         stage.Auth.HasConflict = true;
         AccountPopup::Open();
         stage.Frame(12, 0.05f);
         stage.Tap(*AccountStage::Find("Google").FindDeep("Button"));
     }},
    {"sign_out", Place::Server,
     [](AccountStage& stage) {
         stage.Auth.Me = {.PlayerId = "p_2", .Username = "deniz", .Linked = {AuthProvider::Username}};
         OpenSignIn(stage);
         stage.Touch("SignOut");
     }},
};

// GoogleTest sets the parameter before it constructs the fixture, so the base class can already be
// given the screen size here.
struct AccountPictures : ScreenPictures, testing::WithParamInterface<Int2> {
    AccountPictures() : ScreenPictures(GetParam()) {}
};

// The language comes from QUORBEL_LANGUAGE, or is English without it. A picture is called after
// the scene and the width, for example "rename_1600", so two sizes of equal width would get the
// same name.
TEST_P(AccountPictures, AreDrawn) {
    if (!std::getenv("QUORBEL_PICTURES")) GTEST_SKIP() << "only for eyes";
    const char* language = std::getenv("QUORBEL_LANGUAGE");
    for (const auto& scene : Scenes) {
        AccountStage stage(scene.Where, GetParam(), language ? language : "en");
        ShowSky();
        scene.Open(stage);
        stage.Run(1.2f);
        Look(fmt::format("{}_{}", scene.Name, GetParam().x));
    }
}
// Test names may hold only letters, digits and underscores, so the sizes are written like
// "1600x900".
INSTANTIATE_TEST_SUITE_P(Sizes, AccountPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });

TEST(AccountAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const Int2 size : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)})
        for (const char* language : Languages)
            for (const Place place : {Place::Server, Place::PretendedWorld, Place::Alone}) {
                AccountStage stage(place, size, language);
                for (const auto& scene : Scenes) {
                    // The stage was built for one place, and a scene meant for another would open
                    // under the wrong conditions.
                    if (scene.Where != place) continue;
                    scene.Open(stage);
                    // Twenty frames of 0.05 s let one second pass, so the layout is checked after
                    // opening and not in the middle of it.
                    stage.Frame(20, 0.05f);
                    ExpectNoFindings(fmt::format("{} {} {}", size.x, language, scene.Name));
                    // The next scene opens on the same stage, so the popups of this one have to go
                    // first.
                    stage.Clear();
                }
            }
}
} // namespace
