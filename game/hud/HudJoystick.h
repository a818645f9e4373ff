#pragma once

#include "game/hud/HudView.h"

class Image;
class RectTransform;

// Two discs. They fade only while they are told where to be, and lie below everything else.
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
