#pragma once

#include "game/hud/HudView.h"

class Image;
class RectTransform;

// The on-screen joystick: two discs below the rest of the HUD. Its alpha only changes during calls of the Show
// functions, so one of them must be called every frame.
class HudJoystick final : public JoystickView {
public:
    bool Hidden = false;

    explicit HudJoystick(RectTransform& root);
    void ShowIdle() override;
    void ShowActive(Vec2 base, Vec2 knob, float radius, bool thin) override;

private:
    void Place(Vec2 base, float baseSize, Vec2 knob, float knobSize);
    void Fade(float target, bool thin);

    RectTransform* area;
    Image *base, *knob;
    float alpha;
};
