/*
 * Checks whole matches from the countdown to the results, through the same input and screen that a
 * player uses. Most tests build a running game, step it to a phase of the round, interfere by
 * moving or removing bodies or by striking a key, and then look at the scores, the camera, the
 * clock or the interface. Phases only advance while frames are stepped, so changes made between
 * two steps take effect together in the next one. Each game starts from its own options, and
 * several tests restart it to see what is kept and what begins anew.
 */
#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "game/core/BotBrain.h"
#include "game/core/BotRoster.h"
#include "game/core/NorbleAbility.h"
#include "game/minigames/koth/KingHillGame.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/FriendList.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/scene/Ground.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/AudioKit.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
// The object must exist already, as nothing here handles a missing one. Call it just before the
// tap, because the layout may change.
Vec2 CenterOf(std::string_view path) { return Scene::Find(path)->Get<RectTransform>()->ScreenRect().Center(); }

TEST(Match, EveryModeRunsFromItsOption) {
    for (const std::string& mode : RoomSession::RoomModeIds()) {
        SCOPED_TRACE(mode);
        RunningGame game({"-norbleshotmode", mode});
        EXPECT_EQ(game.Round().Game().TitleKey(), "mode." + mode);
        EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 8u);
        // The limit is just above three seconds, so a countdown that takes longer fails here.
        ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing, 3.1f));
        game.Screen.Frame(120);
        // At least half of the eight must still be in after the first 120 frames, so that a mode
        // does not throw its players out at the start.
        EXPECT_GE(game.Round().AliveCount(), 4);
    }
    RunningGame yard({"-norbleshotmode", "playground"});
    EXPECT_EQ(yard.Director().Matches().Current()->Norbles.size(), 4u);
    // The playground has bodies but no round, so tests must not ask it for phases.
    EXPECT_FALSE(yard.Director().Round());
    yard.Screen.Frame(60);
    yard.Screen.Strike(Key::R);
    EXPECT_EQ(yard.Director().Matches().Current()->Norbles.size(), 4u) << "it is built anew";
}

TEST(Match, HasNoMoreBotsThanPlaces) {
    BotRoster::DrawLineup(9); // a lineup of nine, left over from a match that was never started
    const RunningGame game({"-norbleshotmode", "sumo"});
    // The player takes one of the eight places, so only seven of the nine bots fit.
    EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 8u);
}

TEST(Match, CountsForThePlayer) {
    RunningGame game;
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    EXPECT_EQ(PlayerStats::Get(Stat::Matches), 1);
    // All eight players of the match except the player.
    EXPECT_EQ(FriendList::Recent().size(), 7u);
    ASSERT_TRUE(MatchRewards::Unshown);
    EXPECT_EQ(MatchRewards::Unshown->Total, 8);
}

// The pause menu warns of it.
TEST(Match, CountsOnlyForPlayersWhoWaitForTheResults) {
    RunningGame game;
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    // The player is out while the round goes on. That is the moment in which leaving would cost
    // the rewards.
    game.Round().Eliminate(&game.Player());
    game.Player().Vanish();
    EXPECT_TRUE(game.Director().Matches().RewardsAtStake());
    game.Screen.Strike(Key::R);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown);
    // The match that was broken off is not counted. The next one is played to its results and
    // brings the number to 1, not 2.
    EXPECT_EQ(PlayerStats::Get(Stat::Matches), 0);

    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    EXPECT_FALSE(game.Director().Matches().RewardsAtStake());
    EXPECT_EQ(PlayerStats::Get(Stat::Matches), 1);
}

TEST(Match, CountsASurvivalWhenTheWinnerFallsLast) {
    RunningGame game({"-norbleshotmode", "hexfall"});
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    // No frame runs during this loop, so all bots are out before the round looks again at who is
    // left.
    for (NorbleBody* body : game.Round().Norbles()) {
        if (body->IsPlayer) continue;
        game.Round().Eliminate(body);
        body->Vanish();
    }
    game.Player().Position = {30, 0}; // the player falls in the same frame, but after all others
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    ASSERT_EQ(game.Round().Winner(), &game.Player());
    // The survival counts although the winner has fallen too.
    EXPECT_EQ(PlayerStats::Get(Stat::HexSurvive), 1);
}

TEST(Match, ShowsTheWinnerBesideTheResults) {
    RunningGame game({"-norbleshotmode", "race"}); // the camera turns round at the finish
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    // With all others out of the running, the player is sure to win.
    for (NorbleBody* body : game.Round().Norbles())
        if (!body->IsPlayer) game.Round().Forfeit(body);
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    ASSERT_EQ(game.Round().Winner(), &game.Player());
    game.Screen.Frame(180);
    const Camera& camera = *Camera::Main();
    // The viewport runs from 0 at the left to 1 at the right, so the winner must stand between
    // 0.82 and 0.90, leaving the rest of the width to the results.
    EXPECT_NEAR(camera.ToViewport(game.Player().Object().WorldPosition()).x, 0.86f, 0.04f);
    // The product compares where the winner looks with where the camera looks. Below -0.5 the two
    // directions are more than 120 degrees apart, so the face is turned towards the camera.
    const Vec3 face = game.Player().Object().WorldRotation() * -Forward;
    EXPECT_LT(glm::dot(face, camera.Object().WorldRotation() * Forward), -0.5f) << "the camera sees their back";
}

TEST(Match, KeepsThePlacesOnTheScoreboardWhenSomebodyFallsAfterTheEnd) {
    RunningGame game({"-norbleshotmode", "koth"});
    dynamic_cast<KingHillGame&>(game.Round().Game()).Duration = 0.1f; // too short for any points
    // The changed duration is meant for a new round, so the match is restarted.
    game.Screen.Strike(Key::R);
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Ending));
    ASSERT_EQ(game.Round().Ranking().front(), &game.Player());
    // Far outside the arena, so the player falls after the ranking is settled but before the
    // results are shown.
    game.Player().Position = {30, 0};
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    game.Screen.Frame(30);
    // Proves that the fall really happened. Otherwise the places below would say nothing about it.
    ASSERT_FALSE(game.Player().Collides());
    EXPECT_EQ(Scene::Find("Quorbel/HUD")->FindDeep("Row0")->Find("Name")->Get<Label>()->Text(), "You");
    EXPECT_EQ(Scene::Find("Quorbel/HUD")->FindDeep("Row0")->Find("Rank")->Get<Label>()->Text(), "1");
}

TEST(Match, ShowsNoPalmInFrontOfTheWinner) {
    RunningGame game({"-norbleshotmode", "hotpotato"});
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    const Vec2 palm = game.Round().Game().Trees().back();
    game.Player().Position = palm + Vec2(2.4f, 1.6f); // behind it, as the camera sees it
    for (NorbleBody* body : game.Round().Norbles())
        if (!body->IsPlayer) game.Round().Forfeit(body);
    // Looks at both the ending and the results, each after enough frames for the camera to move.
    for (const auto& [phase, frames] : {std::pair(RoundPhase::Ending, 90), {RoundPhase::Results, 180}}) {
        ASSERT_TRUE(game.PlayUntil(phase));
        game.Screen.Frame(frames);
        const Vec3 eye = Camera::Main()->Object().WorldPosition(), winner = game.Player().Object().WorldPosition();
        // Measures how far the leaves, three units above the foot of the palm, are from the line
        // between eye and winner. With the winner 10 units away, leaves at 6 along the line and 1
        // beside it would hide them. Leaves more than 2 beside it, or at 12 along it, do not.
        const Vec3 leaves = Ground::ToWorld(palm, 3), sight = glm::normalize(winner - eye);
        const float along = glm::dot(leaves - eye, sight), aside = glm::distance(leaves, eye + sight * along);
        EXPECT_TRUE(aside > 2 || along > glm::distance(winner, eye)) << aside;
    }
}

TEST(Match, RestartsWithANewClock) {
    RunningGame game;
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    const float first = game.Director().Matches().Seconds();
    EXPECT_GT(first, 8);
    // A copy of the list of pointers. Comparing it after the restart shows that the same bodies
    // are used again instead of new ones.
    const NorbleList same = game.Director().Matches().Current()->Norbles;
    game.Screen.Strike(Key::Enter);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown);
    EXPECT_LT(game.Director().Matches().Seconds(), 0.1f);
    EXPECT_EQ(game.Director().Matches().Current()->Norbles, same);
    EXPECT_EQ(game.Round().AliveCount(), 8);
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    // During play Enter must do nothing, while R restarts at any time that is tried here.
    game.Screen.Strike(Key::Enter);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Playing) << "Enter is for the results";
    game.Screen.Strike(Key::R);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown);
}

// All numbers that describe the state of a match.
std::vector<float> Everything(const RunningGame& game) {
    std::vector<float> all{game.Round().PhaseTime(), game.Round().TimeLeft(), game.Director().Matches().Seconds(),
                           static_cast<float>(Clock::Time())};
    // The time since the last hit is taken relative to the clock, so it grows with each moment
    // that passes, even for a body that stands still.
    for (const NorbleBody* body : game.Director().Matches().Current()->Norbles)
        all.insert(all.end(), {body->Position.x, body->Position.y, body->DashCooldownLeft, body->FallTime,
                               body->Ability->CooldownLeft(), static_cast<float>(Clock::Time() - body->LastHitTime)});
    // Particles are counted too, because effects could run on while the bodies already stand
    // still.
    std::vector<ParticleSystem*> sprays;
    game.Director().Object().Collect(sprays);
    for (const ParticleSystem* spray : sprays) all.push_back(static_cast<float>(spray->LiveCount()));
    return all;
}

TEST(Match, StandsStillWhilePaused) {
    RunningGame game;
    for (const RoundPhase phase : {RoundPhase::Countdown, RoundPhase::Playing, RoundPhase::Ending}) {
        SCOPED_TRACE(static_cast<int>(phase));
        ASSERT_TRUE(game.PlayUntil(phase));
        game.Screen.Frame(30);
        for (NorbleBody* body : game.Director().Matches().Current()->Norbles) {
            body->Ability->Kind = AbilityKind::WaterJet; // this ability creates new drops in every frame
            // Recharged first, so that a cooldown left from play does not prevent the activation.
            body->Ability->Recharge();
            body->Ability->TryActivate({1, 0});
        }
        game.Screen.Frame(2);
        // Remembers the speed before the pause, since the ending runs slower than normal. Closing
        // the popup must bring back this speed and not simply 1.
        const float pace = Clock::Scale();
        game.Screen.Strike(Key::Escape);
        EXPECT_TRUE(UiPopups::AnyOpen());
        const std::vector<float> before = Everything(game);
        game.Screen.Frame(300);
        game.Screen.Strike(Key::R);
        // The numbers are compared exactly, so a single frame of progress would show. The R struck
        // during the pause must not have restarted the match either.
        EXPECT_EQ(Everything(game), before);
        // Playing uses the button of the pause menu and the other phases the tap beside the card,
        // so both ways of closing are tried.
        game.Screen.Tap(phase == RoundPhase::Playing ? CenterOf("Quorbel/PopupCanvas/Pause/Card/Body/Resume")
                                                     : Vec2(40, 40)); // closes the popup with a tap beside its card
        EXPECT_FALSE(UiPopups::AnyOpen());
        EXPECT_NEAR(Clock::Scale(), pace, 0.05f);
        game.Screen.Frame(2);
        // Shows that the match goes on afterwards, and that the equality above did not come from a
        // game that was stuck anyway.
        EXPECT_NE(Everything(game), before);
    }
}

TEST(Match, WaitsForItsMinimisedWindow) {
    RunningGame game;
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    Lifecycle::Pause();
    // One frame passes before the numbers are taken, so that the pause has taken effect.
    game.Screen.Frame();
    const std::vector<float> before = Everything(game);
    game.Screen.Frame(300);
    EXPECT_EQ(Everything(game), before);
    Lifecycle::Resume();
    game.Screen.Frame(2);
    EXPECT_NE(Everything(game), before);
}

TEST(Match, TakesNoMemoryForAFrameInWhichNothingHappens) {
    RunningGame game;
    AudioKit::MusicClip(MusicTrack::Arena)->LoadNow(); // music loads on another thread, which also takes memory
    // The finger goes down before the measurement, so that only holding and moving it is measured.
    game.Screen.Press({400, 250});
    while (game.Round().PhaseTime() < 1.1f) game.Screen.Frame(); // until just after a digit of the countdown
    Lifecycle::KeepFiles(); // writes the files that are still waiting from the sign-in
    // Lets the effects of writing the files pass before the count begins. The measured frames must
    // end before the next digit, because a new text may take memory.
    game.Screen.Frame();
    const std::int64_t before = HeapCounter::Total();
    game.Screen.Drag({490, 250}, 50);
    EXPECT_EQ(HeapCounter::Total() - before, 0);
}

TEST(Match, RestartsAtNormalSpeed) {
    RunningGame game;
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Ending)); // the end runs in slow motion
    // Restarts while the game is both slowed down and paused. Resuming must not bring back the
    // slow speed from before the restart, so the scale has to be exactly 1.
    Lifecycle::Pause();
    game.Screen.Frame();
    game.Screen.Strike(Key::R);
    Lifecycle::Resume();
    game.Screen.Frame(2);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown);
    EXPECT_EQ(Clock::Scale(), 1);
}

TEST(Match, MufflesMusicButNotButtonsBehindAPopup) {
    // Takes the place of both sound outputs and only notes what matters here. It is declared
    // before the game and so outlives it, which keeps the attached pointers valid while the game
    // shuts down.
    struct Ears final : Sfx::Output, Music::Output {
        bool Muffled = false;
        int Taps = 0;
        void Play(SfxId id, float, float) override { Taps += id == SfxId::UiTap; }
        void PlayAt(SfxId, Vec3, float, float) override {}
        void Play(MusicTrack, float) override {}
        void Duck(float, float) override {}
        void SetMuffled(bool muffled) override { Muffled = muffled; }
    } ears;
    RunningGame game;
    Sfx::Attach(&ears);
    Music::Attach(&ears);
    game.Screen.Strike(Key::F1);
    EXPECT_TRUE(ears.Muffled);
    // Gives the popup time to reach its final place, because the tap below aims at where the
    // button is then.
    game.Screen.Frame(60);
    game.Screen.Tap(CenterOf("Quorbel/PopupCanvas/UiKitGallery/Card/Close"));
    EXPECT_FALSE(ears.Muffled);
    // The tap is heard although the popup was muffling the music when the button was pressed.
    EXPECT_EQ(ears.Taps, 1);
}

TEST(Match, CanFlashTheWholeScreen) {
    RunningGame game;
    ScreenFx::Flash(Color::White, 0.5f, 1);
    game.Screen.Frame(2);
    EXPECT_GT(Scene::Find("Quorbel/ScreenFxCanvas/Flash")->Get<Image>()->Tint().A, 0.1f);
}

TEST(Match, UsesTheAbilityWhenItsButtonIsPressed) {
    RunningGame game;
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    // Without this, a cooldown could refuse the tap. One tap must count as exactly one use.
    game.Player().Ability->Recharge();
    game.Screen.Tap(CenterOf("Quorbel/HUD/SafeArea/AbilityButton"));
    EXPECT_EQ(game.Player().Ability->Uses, 1);
}
} // namespace
