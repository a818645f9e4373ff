#pragma once

#include "engine/scene/SceneObject.h"
#include "tests/support/TouchScreen.h"

#include <string_view>

class RectTransform;

// Runs screens of the game in a test, which taps with real touch events and steps frames itself.
class UiStage : public TouchScreen {
public:
    explicit UiStage(Int2 pixels = {1600, 900}, std::string_view language = "en");

    void Run(float seconds) { Frame(RoundToInt(seconds / FrameTime)); }

    using TouchScreen::Press;
    using TouchScreen::Tap;
    static RectTransform& Page(); // a canvas for test widgets, created on first use
    static Vec2 MiddleOf(const SceneObject& object);
    void Tap(const SceneObject& object, int finger = 0) { TouchScreen::Tap(MiddleOf(object), finger); }
    void Press(const SceneObject& object, int finger = 0) { TouchScreen::Press(MiddleOf(object), finger); }
};
