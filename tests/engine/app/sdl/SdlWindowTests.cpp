/*
 * Feeds hand-made SDL events to SdlEvents::Take and checks what arrives in Input and Lifecycle,
 * then opens windows on SDL video drivers that need no screen. The state behind Input and
 * Lifecycle is static and shared by the tests, so the fixture resets it after each of its tests.
 * Within a test, Input::EndFrame separates one frame's presses and touches from the next.
 */
#include "engine/app/sdl/SdlEvents.h"

#include "engine/app/Lifecycle.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "engine/input/Input.h"

#include <gtest/gtest.h>
#include <thread>

namespace {
struct SdlEventsTest : testing::Test {
    SdlEvents events;

    // A high-resolution screen: one point is two pixels wide.
    SdlEventsTest() { events.SetSize({800, 450}, {1600, 900}); }
    ~SdlEventsTest() override { Statics::ResetAll(); }

    // The code is what the keyboard layout names the key, the place is where it sits on the board.
    // Inside the fixture this method hides the global enum Key, hence the alias Is.
    void Key(SDL_Keycode code, SDL_Scancode place, bool held, Uint16 with = KMOD_NONE) {
        SDL_Event event{};
        event.type = held ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.state = held ? SDL_PRESSED : SDL_RELEASED;
        event.key.keysym.sym = code;
        event.key.keysym.scancode = place;
        event.key.keysym.mod = with;
        events.Take(event);
    }
    // SDL gives finger positions as fractions of the window from 0 to 1, counted from the upper
    // left corner.
    void Finger(Uint32 type, SDL_FingerID id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        events.Take(event);
    }
    void Window(Uint8 what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = what;
        events.Take(event);
    }
};
using Is = ::Key;

TEST_F(SdlEventsTest, NameLettersByTheirPositionExceptInShortcuts) {
    const struct {
        SDL_Keycode Code;
        SDL_Scancode Place;
        Is Expected;
        Uint16 With = KMOD_NONE;
    } cases[] = {
        {SDLK_w, SDL_SCANCODE_W, Is::W},
        {SDLK_z, SDL_SCANCODE_W, Is::W}, // a French keyboard has Z in this place
        {SDLK_z, SDL_SCANCODE_W, Is::Z, KMOD_LCTRL},
        {0x446, SDL_SCANCODE_W, Is::W}, // a Russian keyboard has no Latin letters
        {SDLK_AMPERSAND, SDL_SCANCODE_1, Is::Digit1},
        {SDLK_0, SDL_SCANCODE_0, Is::Digit0},
        {SDLK_F12, SDL_SCANCODE_F12, Is::F12},
        {SDLK_AC_BACK, SDL_SCANCODE_AC_BACK, Is::Escape},
        {SDLK_RETURN, SDL_SCANCODE_RETURN, Is::Enter},
    };
    for (const auto& [code, place, expected, with] : cases) {
        Key(code, place, true, with);
        EXPECT_TRUE(Input::WasPressed(expected)) << code;
        // The release comes without the modifier, as when Ctrl is let go first. The key pressed as
        // Z must then be released as Z, although its place alone would now name it W.
        Key(code, place, false);
        EXPECT_FALSE(Input::IsHeld(expected)) << code;
        // Several cases expect W, so each needs a frame of its own, or the press of an earlier
        // case could satisfy the check.
        Input::EndFrame();
    }
}

TEST_F(SdlEventsTest, CountPixelsFromTheLowerLeftCorner) {
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = 10;
    event.button.y = 0; // in the top row of the window
    events.Take(event);
    // 10 points are 20 pixels, and the middle of the two-pixel point is 21. Row 0 from the top
    // becomes 900 - 0 - 1 = 899 from the bottom.
    EXPECT_EQ(Input::MousePosition(), Vec2(21, 899));
    EXPECT_EQ(Input::Mouse(MouseButton::Left).PressPosition, Vec2(21, 899));

    // The upper edge of the area lies 100 + 60 = 160 pixels above the bottom, so 900 - 160 = 740
    // pixels below the top, which is 370 points.
    const SDL_Rect area = events.ToPoints({200, 100, 400, 60});
    EXPECT_EQ(area.x, 100);
    EXPECT_EQ(area.y, 370);
    EXPECT_EQ(area.h, 30);
}

TEST_F(SdlEventsTest, KeepFingersApart) {
    // This id does not fit into 32 bits. Input gets small ids of its own instead, given in order
    // of arrival: 0 for this finger and 1 for the one SDL calls 0.
    Finger(SDL_FINGERDOWN, 7'000'000'000, 0.25f, 0.75f);
    Finger(SDL_FINGERDOWN, 0, 1.0f, 0.0f);
    Finger(SDL_FINGERMOTION, 7'000'000'000, 0.5f, 0.5f);
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[0].Id, 0);
    EXPECT_EQ(Input::Touches()[0].Position, Vec2(800, 450));
    EXPECT_EQ(Input::Touches()[1].Id, 1);
    EXPECT_EQ(Input::Touches()[1].Position, Vec2(1599.5f, 899.5f)) << "the far edge lies inside";

    Finger(SDL_FINGERUP, 7'000'000'000, 0.5f, 0.5f);
    Input::EndFrame();
    Finger(SDL_FINGERDOWN, 9, 0.1f, 0.1f);
    // The finger that stayed has moved up to index 0 and keeps its id 1, so the new one stands at
    // index 1 with the id that was given back.
    EXPECT_EQ(Input::Touches()[1].Id, 0) << "a free id serves again";
}

TEST_F(SdlEventsTest, ReleaseEverythingWhenTheWindowLosesFocus) {
    Key(SDLK_w, SDL_SCANCODE_W, true);
    Finger(SDL_FINGERDOWN, 1, 0.5f, 0.5f);
    Window(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(Input::IsHeld(Is::W));
    Input::EndFrame();
    Finger(SDL_FINGERMOTION, 1, 0.6f, 0.5f);
    EXPECT_TRUE(Input::Touches().empty()) << "that finger was let go of";
}

TEST_F(SdlEventsTest, PauseWhileMinimised) {
    Window(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_TRUE(Lifecycle::IsPaused());
    Window(SDL_WINDOWEVENT_RESTORED);
    EXPECT_FALSE(Lifecycle::IsPaused());
}
TEST(Window, IsNullWithoutAScreen) {
    const Log::Recorder log;
    // Override priority is needed because an environment variable that names a video driver would
    // win over a plain hint.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "nowhere", SDL_HINT_OVERRIDE);
    EXPECT_EQ(Window::Open({}), nullptr);
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    EXPECT_EQ(log.Count("[Window] no screen"), 1);
}

TEST(Window, KeepsItsAspectRatioOnASmallScreen) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    for (const bool fits : {true, false}) {
        const std::unique_ptr<Window> window = Window::Open({.Width = 3200, .Height = 1800, .FitsScreen = fits});
        if (!window) GTEST_SKIP() << "there is no OpenGL ES 3 here to draw with";
        SDL_Rect screen;
        ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
        // On a wider screen both windows would fit and the comparison below would prove nothing.
        ASSERT_LT(screen.w, 3200);
        EXPECT_EQ(window->Width() <= screen.w && window->Height() < screen.h, fits);
        EXPECT_NEAR(double(window->Width()) / window->Height(), 16.0 / 9, 0.01);
    }
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}

TEST(Window, TellsTheMainThreadWhatTheSystemSaysOnAnother) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    const std::unique_ptr<Window> window = Window::Open({.Hidden = true});
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!window) GTEST_SKIP() << "there is no OpenGL ES 3 here to draw with";
    std::vector<std::thread::id> listeners;
    Lifecycle::LowMemory.Add([&] { listeners.push_back(std::this_thread::get_id()); });
    const auto warn = [] {
        SDL_Event event{.type = SDL_APP_LOWMEMORY};
        SDL_PushEvent(&event);
    };
    // SDL runs event watchers on the thread that pushes the event. Once the thread is joined, an
    // empty list means that the message waits for RunPosted rather than being late.
    std::thread(warn).join();
    EXPECT_TRUE(listeners.empty());
    MainThread::RunPosted();
    EXPECT_EQ(listeners, std::vector{std::this_thread::get_id()});
    warn();
    EXPECT_EQ(listeners.size(), 2u) << "on the main thread at once";
    // There is no fixture here to do this, and the listener refers to a vector that ends with the
    // test.
    Statics::ResetAll();
}
} // namespace
