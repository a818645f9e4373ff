/*
 * Feeds touches, clicks, text and keys to Input and steps the engine by hand. Each gesture ends
 * its events with Frame, which runs the stages of a frame in a fixed order, so the scene has
 * reacted when the gesture returns.
 */
#include "tests/support/TouchScreen.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "engine/net/Transport.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointer.h"

#include <enet/enet.h>

namespace {
Vec2 WhereIs(int finger) {
    for (const Touch& touch : Input::Touches())
        if (touch.Id == finger) return touch.Position;
    return Vec2(0.0f);
}
} // namespace

TouchScreen::~TouchScreen() { Statics::ResetAll(); }

void TouchScreen::Frame(int count, float seconds) {
    for (int frame = 0; frame < count; ++frame) {
        Clock::Advance(seconds);
        // The network's time-outs must not depend on how fast these frames run.
        enet_time_set(enet_time_get() + static_cast<enet_uint32>(seconds * 1000));
        // Posted work, network input and pointers run before the scene steps, and the flush
        // follows it. Input ends its frame only after these stages have run.
        MainThread::RunPosted();
        Transport::ReceiveAll();
        Pointers::Run();
        Scene::Step();
        Transport::FlushAll();
        Input::EndFrame();
        Scene::EndFrame();
    }
}

void TouchScreen::Press(Vec2 point, int finger) {
    Input::FeedTouch(finger, point, true);
    Frame();
}

void TouchScreen::Drag(Vec2 point, int frames, int finger) {
    // The start is read once, since each fed touch moves the finger. From x = 0 to 100 in 4
    // frames, the steps are 25, 50, 75 and 100.
    const Vec2 from = WhereIs(finger);
    for (int frame = 1; frame <= frames; ++frame) {
        Input::FeedTouch(finger, from + (point - from) * (static_cast<float>(frame) / static_cast<float>(frames)),
                         true);
        Frame();
    }
}

void TouchScreen::Lift(int finger) {
    // Lifting at the finger's last position adds no extra movement.
    Input::FeedTouch(finger, WhereIs(finger), false);
    Frame();
}

void TouchScreen::Tap(Vec2 point, int finger) {
    Press(point, finger);
    Lift(finger);
}

void TouchScreen::Click(Vec2 point, MouseButton button) {
    Input::FeedMouse(point);
    Input::FeedMouse(button, true);
    // Press and release get a frame each, so the scene steps once with the button down.
    Frame();
    Input::FeedMouse(button, false);
    Frame();
}

void TouchScreen::Type(std::string_view text) {
    Input::FeedText(text);
    Frame();
}

void TouchScreen::Strike(Key key, std::initializer_list<Key> with) {
    for (const Key held : with) Input::FeedKey(held, true);
    Input::FeedKey(key, true);
    Input::FeedKey(key, false);
    for (const Key held : with) Input::FeedKey(held, false);
    Frame();
}
