/*
 * Plays the game with random input for a fixed number of frames and fails when a body leaves the
 * world or an exception is logged. The window is the driver: the application polls it for events,
 * and there it presses something, checks the bodies and decides whether to go on. All choices come
 * from one seeded generator, so the seed in a failure's trace tells which run to repeat.
 */
#include "engine/app/Application.h"
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/diagnostics/Performance.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiPopup.h"
#include "game/ui/text/Loc.h"
#include "tests/game/support/RunningGame.h"
#include "tests/support/BlindWindow.h"

#include <gtest/gtest.h>
#include <random>

namespace {
// A player who presses anything anywhere, with several fingers, and at odd moments rotates the phone, leaves the match,
// changes settings or starts again.
class ClumsyHands final : public BlindWindow {
public:
    ClumsyHands(unsigned seed, int duration) : random(seed), framesLeft(duration) {}

    bool PollEvents() override {
        if (Number(4) == 0) DoSomething();
        // Closes popups after about 60 frames on average, so that an open one does not hold up the
        // match for the rest of the run.
        if (UiPopups::AnyOpen() && Number(60) == 0) UiPopups::CloseAll();
        const Match* match = GameBootstrap::Instance()->Matches().Current(); // null between the rounds of a tournament
        // The conditional expression yields a list of its own, which lives until the loop ends and
        // is empty without a match.
        for (const NorbleBody* body : match ? match->Norbles : NorbleList())
            if (!(glm::length(body->Position) < 500)) // also true for positions that are not a number
                ADD_FAILURE() << body->NameKey << " is lost with " << std::exchange(framesLeft, 0) << " frames left";
        // A lost body has set the counter to 0, so this gives -1 and ends the run after the
        // current frame. Otherwise a duration of 3600 allows 3600 polls, the last of which returns
        // false.
        return --framesLeft > 0;
    }

private:
    // Gives 0 to below - 1, so below must be at least 1.
    int Number(int below) { return std::uniform_int_distribution(0, below - 1)(random); }
    template <class Value> Value OneOf(std::initializer_list<Value> values) {
        return values.begin()[Number(static_cast<int>(values.size()))];
    }
    // The added 1 includes the far edge: a width of 900 gives 0 to 900.
    Vec2 Anywhere() { return {Number(Display::Width() + 1), Number(Display::Height() + 1)}; }

    void DoSomething() {
        // Presses are twice as likely as releases, so keys and fingers often stay down over many
        // frames.
        const bool held = Number(3) > 0;
        switch (Number(4)) {
        case 0:
            Input::FeedMouse(Anywhere());
            return Input::FeedMouse(OneOf({MouseButton::Left, MouseButton::Right}), held);
        case 1:
            return Input::FeedKey(OneOf({Key::A, Key::D, Key::Up, Key::Down, Key::Space, Key::E, Key::LeftShift}),
                                  held);
        case 2:
            // One frame in 4 * 4 * 25 = 400 gets here, about nine times in 3600 frames.
            return Number(25) == 0 ? DoSomethingOdd() : void();
        default:
            return Input::FeedTouch(Number(3), Anywhere(), held);
        }
    }

    void DoSomethingOdd() {
        GameBootstrap& director = *GameBootstrap::Instance();
        const Int2 size = OneOf<Int2>({{1600, 900}, {900, 1600}, {1, 1}, {3840, 2160}});
        const std::vector<ModeDef>& modes = ModeCatalog::Modes();
        switch (Number(7)) {
        case 0:
            return Display::SetSize(size.x, size.y);
        case 1:
            return Input::ReleaseAll();
        case 2:
            return Performance::SetSetting(OneOf({"auto", "low", "medium", "high"}));
        case 3:
            Loc::SetLanguage(OneOf({"en", "tr", "ar"}), false);
            return;
        case 4:
            return director.Matches().StartGameMode(
                modes[static_cast<std::size_t>(Number(static_cast<int>(modes.size())))]);
        // Takes both 5 and 6, so these keys come up twice as often as any other case. The key is
        // pressed and released within one poll.
        default:
            const Key key = OneOf({Key::R, Key::Enter, Key::Escape, Key::F1});
            Input::FeedKey(key, true);
            return Input::FeedKey(key, false);
        }
    }

    std::mt19937 random;
    int framesLeft;
};

TEST(ClumsyHands, BreakNothing) {
    for (const unsigned seed : {1u, 2u, 3u}) {
        SCOPED_TRACE(seed);
        const Log::Recorder log;
        const RunningGame game;
        ClumsyHands hands(seed, 3600);
        Clock::SetCaptureRate(60);
        EXPECT_EQ(Application::Run(&hands), 0);
        EXPECT_EQ(log.Count("exception"), 0) << log.All();
    }
}
} // namespace
