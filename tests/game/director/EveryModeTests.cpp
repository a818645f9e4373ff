/*
 * Plays each room mode to its results twice, once with one finger and once with keys. Play holds
 * the common loop and takes the way of steering as two functions, which it calls in turn while it
 * goes round the four directions. Between them it compares the player's input with the wanted
 * direction.
 */
#include "game/online/rooms/RoomSession.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
constexpr float LongestRound = 400; // seconds
constexpr Vec2 Thumb{400, 250};     // where the thumb goes down, in pixels
constexpr float FullPush = 110;     // pixels that the thumb moves for full speed

struct Way {
    Vec2 Toward;
    Key Pressed;
};
// Each direction is a quarter turn from the one before, so the player runs round in a square
// instead of straight off the edge.
constexpr Way Ways[] = {{{0, 1}, Key::W}, {{1, 0}, Key::D}, {{0, -1}, Key::S}, {{-1, 0}, Key::A}};

// Runs a little in this direction, then dashes.
void RunByFinger(RunningGame& game, const Way& way) {
    game.Screen.Press(Thumb);
    // The finger stays down afterwards. DashByFinger lifts it, so the two belong together.
    game.Screen.Drag(Thumb + way.Toward * FullPush, 20);
}
void DashByFinger(RunningGame& game, const Way& way) {
    game.Screen.Lift();
    game.Screen.Press(Thumb);
    game.Screen.Drag(Thumb + way.Toward * FullPush);
    game.Screen.Lift();
}
void RunByKey(RunningGame& game, const Way& way) {
    Input::FeedKey(way.Pressed, true);
    game.Screen.Frame(20);
}
void DashByKey(RunningGame& game, const Way& way) {
    // The direction key is still held from RunByKey while Space is struck, and is released only
    // then.
    game.Screen.Strike(Key::Space);
    Input::FeedKey(way.Pressed, false);
}

struct EveryMode : testing::TestWithParam<std::string> {
    void Play(void (*run)(RunningGame&, const Way&), void (*dash)(RunningGame&, const Way&)) {
        RunningGame game({"-norbleshotmode", GetParam()});
        ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
        NorbleBody& player = game.Player();
        int steered = 0, obeyed = 0, dashes = 0;
        player.DashStarted.Add([&](NorbleBody&, Vec2) { ++dashes; });
        // The time limit makes a mode that never ends fail below instead of running forever.
        for (int turn = 0; game.Round().IsPlaying() && game.Round().PlayTime() < LongestRound; ++turn) {
            const Way& way = Ways[turn % std::size(Ways)];
            run(game, way);
            // Turns in which the player cannot steer at this moment are left out of the count.
            if (player.CanAct() && player.StunTimer <= 0 && !player.IsDashing() && game.Round().IsPlaying()) {
                ++steered;
                // For a full push, 0.9 allows about 25 degrees of deviation. A neighbouring
                // diagonal gives only 0.71 and does not count.
                obeyed += glm::dot(player.MoveInput, way.Toward) > 0.9f;
            }
            dash(game, way);
        }
        EXPECT_GT(steered, 0);
        // Integer division rounds down: with 19 steered turns the limit is 17, so at least 18 must
        // have obeyed.
        EXPECT_GT(obeyed, steered * 9 / 10); // after a fall or a goal, control may just have come back
        EXPECT_GT(dashes, 0);
        EXPECT_TRUE(game.PlayUntil(RoundPhase::Results));
        game.Screen.Frame(60);
        EXPECT_TRUE(game.Director().Hud().ResultsShown());
    }
};

TEST_P(EveryMode, CanBePlayedToTheResultsWithOneFinger) { Play(RunByFinger, DashByFinger); }
TEST_P(EveryMode, CanBePlayedToTheResultsWithKeys) { Play(RunByKey, DashByKey); }

// The mode ids become parts of test names, so they may contain only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Modes, EveryMode, testing::ValuesIn(RoomSession::RoomModeIds()),
                         [](const auto& mode) { return mode.param; });
} // namespace
