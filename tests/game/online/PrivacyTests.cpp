/*
 * Deletes the player's data and checks what is left on the device afterwards, and also that the
 * consent to analytics is kept where it should be. A deletion needs the game to be online and
 * clears the device when it succeeds. When it fails, the profile and the consent stay, and the
 * outcome tells the stage and whether the server may have acted after all.
 */
#include "game/online/Privacy.h"

#include "engine/base/CommandLine.h"
#include "game/online/CloudSync.h"
#include "tests/game/online/OnlineGame.h"

namespace {
class PrivacySuite : public OnlineGameSuite {};
} // namespace
RUN_ONLINE_GAME(PrivacySuite);

TEST_P(PrivacySuite, ADeletionLeavesNothingOfThePlayer) {
    game.Start();
    // Waits for the first sync to end, so that no upload overlaps with the deletion.
    ASSERT_TRUE(game.Until([] { return !CloudSync::LastResultKey().empty() && !CloudSync::Syncing(); }));
    Privacy::Answer(true);
    EXPECT_TRUE(Privacy::AnalyticsConsent());
    const std::string account = OnlineServices::PlayerId();
    EXPECT_EQ(Privacy::SupportId().size(), 14);

    // Not awaited, so the second call meets a deletion that is still running. It is turned away as
    // busy and does not disturb the first.
    const Task<Privacy::DeleteOutcome> deletion = Privacy::DeleteAllDataAsync();
    EXPECT_EQ(game.Get(Privacy::DeleteAllDataAsync()).Reason, "busy");
    const Privacy::DeleteOutcome outcome = game.Get(deletion);
    EXPECT_TRUE(outcome.Ok) << outcome.Reason;
    EXPECT_FALSE(GuestAccount::HasProfile());
    EXPECT_FALSE(Privacy::ConsentAsked());
    EXPECT_FALSE(Privacy::AnalyticsConsent());
    EXPECT_EQ(Privacy::SupportId(), "-");
    EXPECT_NE(OnlineServices::PlayerId(), account);
}

TEST(Privacy, AFailedDeletionKeepsTheDataOnTheDevice) {
    OnlineGame game(true);
    const std::string id = GuestAccount::Current()->Id;
    // Nothing was sent, because the game is not online yet.
    const Privacy::DeleteOutcome unasked = game.Get(Privacy::DeleteAllDataAsync());
    EXPECT_EQ(unasked.FailedAt, Privacy::DeleteStage::Offline);
    EXPECT_FALSE(unasked.IsUncertain);
    game.Start();
    Privacy::Answer(false);
    game.Server.Fail({.Where = "POST /api/me/delete", .Kind = ApiTrouble::Cut, .Count = 0});
    const Privacy::DeleteOutcome outcome = game.Get(Privacy::DeleteAllDataAsync());
    EXPECT_FALSE(outcome.Ok);
    // The stage is the same as for the attempt before the start, so IsUncertain is what tells a
    // lost answer from a request that was not sent.
    EXPECT_EQ(outcome.FailedAt, Privacy::DeleteStage::Offline) << outcome.Reason;
    EXPECT_TRUE(outcome.IsUncertain) << "it may have heard, and only its answer is lost";
    EXPECT_EQ(GuestAccount::Current()->Id, id);
    EXPECT_TRUE(Privacy::ConsentAsked());
}

TEST(Privacy, ADeletionIncludesDataFromBeforeTheServerAnswered) {
    OnlineGame game(true);
    game.Server.Fail({.Kind = ApiTrouble::Cut, .Count = 0});
    // Called directly, because game.Start() would insist on being online. Without a route, the
    // trouble above hits whatever the start asks for.
    game.Get(OnlineServices::StartAsync());
    const Files::Path kept = Files::PersistentFolder() / "mock_backend";
    // Data from the time without a server has to exist first. Otherwise the last check would hold
    // with nothing to delete.
    ASSERT_TRUE(game.Until([&] { return !Files::List(kept, "*.json").empty(); }));
    game.Server.Heal();
    Clock::Advance(61); // seconds until the server is contacted again
    game.Get(OnlineServices::RetryAsync());
    ASSERT_TRUE(OnlineServices::IsOnline());
    EXPECT_TRUE(game.Get(Privacy::DeleteAllDataAsync()).Ok);
    EXPECT_TRUE(Files::List(kept, "*.json").empty());
}

TEST(Privacy, CaptureToursDoNotChangeThePlayersConsent) {
    OnlineGame game(false);
    Privacy::Answer(true);
    CommandLine::Set({"quorbel", "-norbleshot", "a.png"});
    // Takes effect for the running tour but is not stored, so the restart below finds the earlier
    // consent again.
    Privacy::SetAnalyticsConsent(false);
    EXPECT_FALSE(Privacy::AnalyticsConsent());
    Privacy::ResetStatics(); // simulates a restart of the game
    EXPECT_TRUE(Privacy::AnalyticsConsent());
}
