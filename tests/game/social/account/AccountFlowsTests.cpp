/*
 * Presses the buttons of the account popup against a staged sign-in service that notes each
 * request and can hold or refuse its answer. A table lists the requests with the steps that lead
 * up to them, and three tests run for each entry: sent once, failure reported once, answered after
 * the popup is gone. The fixture prepares with answers flowing and holds them afterwards, so a
 * test can look at the game while a request is pending. Separate tests cover the question before a
 * switch, invalid input and the texts about the current account.
 */
#include "game/social/account/AccountFlows.h"

#include "engine/ui/Label.h"
#include "game/social/account/AccountPopup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "tests/game/social/AccountStage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {
using testing::ElementsAre;

void OpenPopup(AccountStage& stage) {
    // Answers at once with a fixed code, so the Google button works without a real sign-in.
    NativeSignIn::GoogleServerAuthCode = [] { return Finished(std::string("code")); };
    AccountPopup::Open();
    stage.Run(0.6f);
}
void OpenSignIn(AccountStage& stage) {
    OpenPopup(stage);
    stage.Touch("Tab1");
}
// Signing in sends "prepare" and then asks whether to switch. Button1 commits to it and Button0
// cancels.
void AskForOther(AccountStage& stage) {
    OpenSignIn(stage);
    stage.Fill("SignInPage", "deniz", "secret123");
    stage.Touch("SignIn");
}
void AskWhichGoogle(AccountStage& stage) {
    // Must be set before the button is tapped, because the conflict is what turns the Google
    // request into a question with two answers.
    stage.Auth.HasConflict = true;
    OpenPopup(stage);
    stage.Tap(*AccountStage::Find("Google").FindDeep("Button"));
    stage.Run(0.5f);
}

// Every request that the account popup can send, with the button that sends it.
const struct Request {
    // Must be spelled as the staged service notes the request, since Sent counts entries equal to
    // it.
    const char* Name;
    void (*Prepare)(AccountStage& stage);
    const char* Button;
} Requests[] = {
    {"link",
     [](AccountStage& stage) {
         OpenPopup(stage);
         stage.Fill("LinkPage", "wobbles", "secret123");
     },
     "LinkUser"},
    {"prepare",
     [](AccountStage& stage) {
         OpenSignIn(stage);
         stage.Fill("SignInPage", "deniz", "secret123");
     },
     "SignIn"},
    {"commit", AskForOther, "Button1"},
    {"sign out",
     [](AccountStage& stage) {
         // A guest has no button to sign out, so the account must stop being a device account
         // before the popup opens.
         stage.Auth.Me.IsDeviceAccount = false;
         OpenSignIn(stage);
         stage.Touch("SignOut");
     },
     "Button1"},
    {"google", OpenPopup, "Button"},
    {"switch", AskWhichGoogle, "Button1"},
    {"stay", AskWhichGoogle, "Button0"},
};

struct AccountRequests : testing::TestWithParam<Request> {
    AccountRequests() {
        // Preparing may send requests itself, as "commit" needs an answered "prepare". Therefore
        // answers are held only afterwards, and what was noted and shown until then is forgotten.
        GetParam().Prepare(stage);
        UiToasts::Clear();
        stage.Auth.Asked.clear();
        stage.Auth.IsHeld = true;
    }
    void Press() { stage.Tap(AccountStage::Find(GetParam().Button)); }
    void Wait() { stage.Run(2); } // some requests first save the progress
    long Sent() const { return std::ranges::count(stage.Auth.Asked, GetParam().Name); }

    AccountStage stage;
};

TEST_P(AccountRequests, AreSentOnce) {
    // The place is remembered before the first tap, because that tap may remove the button. The
    // second one then hits the same spot, like a quick double tap.
    const Vec2 place = UiStage::MiddleOf(AccountStage::Find(GetParam().Button));
    stage.Tap(place);
    stage.Tap(place);
    Wait();
    EXPECT_EQ(Sent(), 1);
    EXPECT_TRUE(AccountFlows::Busy());

    AccountPopup::Open().Close(); // opening the popup again must not allow a second request
    stage.Run(0.5f);
    // The page is built anew while the request is pending, so its button has to take its state
    // from the flow and not from the popup that sent the request.
    OpenSignIn(stage);
    EXPECT_FALSE(AccountStage::Find("SignIn").Get<UiButton>()->IsInteractable());
    // Answering ends the flow, and the popup that is open has to free its button without being
    // opened again.
    stage.Auth.Answer();
    stage.Run(0.5f);
    EXPECT_FALSE(AccountFlows::Busy());
    EXPECT_TRUE(AccountStage::Find("SignIn").Get<UiButton>()->IsInteractable());
}

TEST_P(AccountRequests, ReportOnceWhyTheyFailed) {
    constexpr std::pair<BackendErrorCode, const char*> Codes[] = {{BackendErrorCode::Unknown, "unknown"},
                                                                  {BackendErrorCode::Offline, "offline"},
                                                                  {BackendErrorCode::NotSignedIn, "not_signed_in"},
                                                                  {BackendErrorCode::InvalidInput, "invalid"},
                                                                  {BackendErrorCode::NotFound, "not_found"},
                                                                  {BackendErrorCode::AlreadyExists, "exists"},
                                                                  {BackendErrorCode::RateLimited, "rate"},
                                                                  {BackendErrorCode::Conflict, "conflict"},
                                                                  {BackendErrorCode::Full, "full"},
                                                                  {BackendErrorCode::Forbidden, "forbidden"},
                                                                  {BackendErrorCode::Unsupported, "unsupported"},
                                                                  {BackendErrorCode::Timeout, "timeout"}};
    // One stage serves all the codes, so each round also proves that the failure before left
    // nothing behind that blocks a new attempt.
    for (const auto& [code, name] : Codes) {
        SCOPED_TRACE(name);
        Press();
        Wait();
        ASSERT_EQ(Sent(), 1) << "it can be tried again";
        stage.Auth.Refuse(code);
        stage.Run(0.5f);
        // Exactly one toast with the text for this code: Offline, for example, must show
        // "online.error.offline" in the current language.
        EXPECT_THAT(Toasts(), ElementsAre(Loc::Get(std::string("online.error.") + name)));
        EXPECT_FALSE(AccountFlows::Busy());

        // Repeats what the constructor does. Answers must flow again before Prepare, or its own
        // requests would never be finished.
        stage.Auth.IsHeld = false;
        UiPopups::CloseAll();
        stage.Run(0.5f);
        GetParam().Prepare(stage);
        UiToasts::Clear();
        stage.Auth.Asked.clear();
        stage.Auth.IsHeld = true;
    }
}

TEST_P(AccountRequests, AreAnsweredAfterThePopupWasClosed) {
    Press();
    Wait();
    UiPopups::CloseAll();
    stage.Run(0.5f);
    stage.Auth.Answer();
    stage.Run(0.5f);
    std::vector<std::string> toasts = Toasts();
    // The account's progress is synced in any case.
    for (const char* key : {"cloud.synced_toast", "cloud.restored_toast"}) std::erase(toasts, Loc::Get(key));
    // The result of the request itself may be told in one toast at most, or not at all.
    EXPECT_THAT(toasts, testing::SizeIs(testing::Le(1u)));
    EXPECT_FALSE(UiPopups::AnyOpen()) << "nothing comes up amid whatever the player does now";
    // A prepared sign-in waits for a decision that nobody can make once the popup is gone, so it
    // must be cancelled exactly once. For the other requests the count has to be 0.
    const bool isPrepared = GetParam().Name == std::string_view("prepare");
    EXPECT_EQ(std::ranges::count(stage.Auth.Asked, "cancel"), isPrepared);
}

INSTANTIATE_TEST_SUITE_P(All, AccountRequests, testing::ValuesIn(Requests), [](const auto& request) {
    // GoogleTest allows no spaces in the names of tests, so "sign out" becomes "signout".
    std::string name = request.param.Name;
    std::erase(name, ' ');
    return name;
});

TEST(AccountQuestion, CancelsThePreparedSignInHoweverItIsClosed) {
    // Each way gets a stage of its own. The exact list of requests proves that closing cancels
    // once and never commits.
    const std::pair<const char*, void (*)(AccountStage&)> ways[] = {
        {"cancel", [](AccountStage& stage) { stage.Touch("Button0"); }},
        {"cross", [](AccountStage& stage) { stage.Touch("Close"); }},
        {"beside", [](AccountStage& stage) { stage.Tap(Vec2{100, 100}); }},
        {"back key", [](AccountStage&) { UiPopups::CloseTop(); }},
        {"the game goes elsewhere", [](AccountStage&) { UiPopups::CloseAll(); }}};
    for (const auto& [name, close] : ways) {
        SCOPED_TRACE(name);
        AccountStage stage;
        AskForOther(stage);
        close(stage);
        stage.Run(1);
        EXPECT_THAT(stage.Auth.Asked, ElementsAre("prepare", "cancel"));
    }
}

TEST(AccountPopup, DoesNotSendInvalidInput) {
    // Each row breaks the rules in one field and has a value in the other that is accepted
    // elsewhere, so the toast shows which field was refused. The names contain a space, contain a
    // sign or are too short.
    const struct {
        const char *Username, *Password, *Toast;
    } typed[] = {{"de niz", "secret123", "account.bad_username"},
                 {"deniz@", "secret123", "account.bad_username"},
                 {"de", "secret123", "account.bad_username"},
                 {"deniz", "secrets", "account.bad_password"},
                 {"deniz", "secretsecret", "account.bad_password"}};
    for (const auto& [username, password, toast] : typed) {
        AccountStage stage;
        OpenPopup(stage);
        stage.Fill("LinkPage", username, password);
        stage.Touch("LinkUser");
        EXPECT_THAT(Toasts(), ElementsAre(Loc::Get(toast))) << username << ' ' << password;
        // The check happens on the device: the service must not have been asked at all.
        EXPECT_TRUE(stage.Auth.Asked.empty());
    }
}

TEST(AccountPopup, ShowsWhoIsSignedIn) {
    AccountStage stage;
    OpenPopup(stage);
    const auto text = [](const char* name) { return AccountStage::Find(name).Get<Label>()->Text(); };
    EXPECT_EQ(text("Title"), "Online  ·  Guest");
    EXPECT_EQ(text("Sub"), "Player p_31415926…  ·  Just saved");
    EXPECT_FALSE(AccountStage::Find("SignOut").IsSwitchedOn());

    Clock::FreezeUtc(Clock::UtcMilliseconds() + 90'000);
    stage.Auth.Me = {.PlayerId = "p_2", .Username = "deniz", .Linked = {AuthProvider::Username, AuthProvider::Google}};
    // The account was replaced directly, so the popup learns of it through this event and needs a
    // moment to show it.
    stage.Auth.Changed();
    stage.Run(0.1f);
    EXPECT_EQ(text("Title"), "Online  ·  deniz");
    EXPECT_EQ(text("Methods"), "Sign-in: username · Google");
    EXPECT_TRUE(AccountStage::Find("SignOut").IsSwitchedOn());
    // This account already has a username, so there is nothing left to link and the form must be
    // gone.
    EXPECT_FALSE(AccountStage::Find("LinkUser").Get<UiButton>()->IsInteractable());
    EXPECT_FALSE(AccountStage::Find("LinkPage").FindDeep("Name")->IsSwitchedOn());
    // The popup stays open here, so its texts have to follow the language without being built
    // again.
    Loc::SetLanguage("de", false);
    EXPECT_EQ(text("Methods"), "Anmeldung: Benutzername · Google");
}
} // namespace
