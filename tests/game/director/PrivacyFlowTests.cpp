/*
 * Plays through a new player's consent question and the deletion of the player's data, by tapping
 * controls in a running game. The fixture owns the player, who owns the game, and the options
 * decide whether a simulated world stands behind it. Tests follow the taps with checks of what is
 * on screen and of the state in Privacy, GuestAccount and OnlineServices. The last test does
 * without the fixture and talks to an ApiServer in the same process, to see what is said when the
 * answer is lost.
 */
#include "game/director/PrivacyFlow.h"

#include "engine/ui/Label.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/Progression.h"
#include "game/social/account/PrivacyConsentPopup.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/NewPlayer.h"
#include "tools/apiserver/ApiServer.h"

#include <algorithm>
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace {
// The first minutes of a new player, with every question that the game asks.
struct FirstMinutes : testing::Test {
    explicit FirstMinutes(std::vector<std::string> options = {"-offline", "-mockworld", "-fastmock"})
        : player(std::move(options)) {}

    // Stops after the confirming tap. What comes next is for the caller to check: "Rename" after a
    // deletion, "Confirm" again after a failure.
    void AskForDeletion() {
        SettingsPopup::Open();
        game.Screen.Frame(40);
        player.Tap("Tab3");
        player.Tap("Delete");
        player.Tap("Button1");
    }

    NewPlayer player;
    // Refers into player, so player has to stay declared before it.
    RunningGame& game = player.Game;
};

TEST_F(FirstMinutes, EndWithAConsentQuestionThatMustBeAnswered) {
    player.EnterMenu();
    game.Screen.Frame(60);
    EXPECT_FALSE(UiPopups::AnyOpen()) << "first one looks around";
    ASSERT_TRUE(player.Shows("Consent"));
    // A tap in the corner, beside the question, must not dismiss it, and neither may CloseTop,
    // which returns false here.
    game.Screen.Tap(Vec2(5, 5));
    EXPECT_FALSE(UiPopups::CloseTop());
    EXPECT_FALSE(Privacy::ConsentAsked());
    player.Tap("Button1");
    EXPECT_TRUE(Privacy::ConsentAsked());
    EXPECT_TRUE(Privacy::AnalyticsConsent() && Privacy::DiagnosticsConsent() && Privacy::PersonalizedAds());
    EXPECT_FALSE(PrivacyConsentPopup::IsOpen());
}

TEST_F(FirstMinutes, StartAgainAfterTheDataIsDeleted) {
    player.EnterMenu();
    ASSERT_TRUE(player.Shows("Consent"));
    UiPopups::CloseAll(); // closing the question counts as a no
    game.Screen.Frame(40);
    EXPECT_TRUE(Privacy::ConsentAsked());
    EXPECT_FALSE(Privacy::AnalyticsConsent());

    // Both ids are copied now, because the deletion replaces the profile and the online account
    // that they come from.
    const std::string profile = GuestAccount::Current()->Id, account = OnlineServices::PlayerId();
    // A new profile has 0 Xp as well, so without this value the check for 0 below would prove
    // nothing.
    GuestAccount::Current()->Xp = 900;
    AskForDeletion();
    ASSERT_TRUE(player.Shows("Rename"));
    EXPECT_NE(GuestAccount::Current()->Id, profile);
    EXPECT_EQ(GuestAccount::Current()->Xp, 0);
    // The new online id arrives later than the new profile. An empty id would also differ from the
    // old one, so the test waits for a real one first.
    EXPECT_TRUE(game.RunUntil([&] { return !OnlineServices::PlayerId().empty(); }));
    EXPECT_NE(OnlineServices::PlayerId(), account);
    player.Tap("Button0");
    EXPECT_TRUE(player.Shows("Consent")) << "for the new player too";
}

TEST_F(FirstMinutes, DeletingTheDataEndsTheMatch) {
    player.EnterMenu();
    ASSERT_TRUE(player.Shows("Consent"));
    player.Tap("Button0");
    game.Director().Matches().StartMatch(ModeCatalog::Modes().front());
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().CurrentFlow() == GameBootstrap::Flow::Match; }));
    game.Screen.Frame(90); // until the screen transition is over
    // Counts on the very stat that the first daily challenge asks for, so that a completion is
    // waiting to be announced when the data goes.
    Progression::Count(Challenges::Find(Challenges::Of(ChallengePeriod::Daily)[0].Id)->Stat, 100);
    AskForDeletion();
    ASSERT_TRUE(player.Shows("Rename"));
    EXPECT_TRUE(game.Director().InMenu());
    EXPECT_TRUE(Challenges::TakeCompleted().empty()) << "nobody hears what another player completed";
}

struct FirstMinutesOffline : FirstMinutes {
    FirstMinutesOffline() : FirstMinutes({"-offline"}) {}
};

TEST_F(FirstMinutesOffline, DeletionFailsWithoutAServerAndCanBeRetried) {
    player.EnterMenu();
    ASSERT_TRUE(player.Shows("Consent"));
    player.Tap("Button0");
    const std::string profile = GuestAccount::Current()->Id;
    AskForDeletion();
    // The first "Confirm" follows the failed request of AskForDeletion. Button1 sends another one,
    // and the second round finds the same question and the same profile.
    for (int attempt = 0; attempt < 2; ++attempt) {
        ASSERT_TRUE(player.Shows("Confirm")) << "it can be tried again";
        EXPECT_EQ(GuestAccount::Current()->Id, profile);
        player.Tap("Button1");
    }
}

// The server may have received the request and deleted everything, although no answer came.
TEST(DataDeletion, PromisesNothingWhenTheServerDoesNotAnswer) {
    // Declared before the game, so it is destroyed after it and the game never outlives its
    // server.
    ApiServer server;
    RunningGame game({"-api", server.Address()}, RunningGame::Beginning::Menu);
    const auto becomes = [&](const std::function<bool()>& condition) {
        return game.RunUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // gives the server time to answer
            return condition();
        });
    };
    const auto tells = [&](std::string_view text) {
        std::vector<Label*> labels;
        game.Director().Object().Collect(labels);
        return std::ranges::any_of(labels, [&](const Label* label) { return label->Text().starts_with(text); });
    };
    // The deletion has to be really sent for this test, so the player must be signed in before the
    // route is cut.
    ASSERT_TRUE(becomes([] { return OnlineServices::IsOnline() && !OnlineServices::PlayerId().empty(); }));
    server.Fail({.Where = "POST /api/me/delete", .Kind = ApiTrouble::Cut, .Count = 0});
    game.Director().WipeAndRestart();
    ASSERT_TRUE(becomes([&] { return tells("That didn't work"); }));
    EXPECT_TRUE(tells("No connection"));
    EXPECT_FALSE(tells("Nothing was deleted")); // this text is only for requests that were never sent
}
} // namespace
