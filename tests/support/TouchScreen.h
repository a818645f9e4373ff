#pragma once

#include "engine/input/Input.h"

// A touch screen without a window: the test steps frames and moves fingers. The destructor resets all static state.
class TouchScreen {
public:
    static constexpr float FrameTime = 1.0f / 60.0f;

    TouchScreen() = default;
    ~TouchScreen();
    TouchScreen(const TouchScreen&) = delete;
    TouchScreen& operator=(const TouchScreen&) = delete;

    void Frame(int count = 1, float seconds = FrameTime);

    // Each call takes at least one frame.
    void Press(Vec2 point, int finger = 0);
    void Drag(Vec2 point, int frames = 1, int finger = 0); // moves the finger there at an even speed
    void Lift(int finger = 0);
    void Tap(Vec2 point, int finger = 0);
    void Click(Vec2 point, MouseButton button = MouseButton::Left);
    void Type(std::string_view text);
    void Strike(Key key, std::initializer_list<Key> with = {});
};
