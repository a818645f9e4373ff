#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

class Image;

// Lets an icon bob and jiggle, each in its own time; it squashes when pressed and swells when it is cheered.
class UiFloatIcon final : public Component {
public:
    static UiFloatIcon& Attach(Image& icon, Vec2 rest, float amplitude = 2.5f);
    // On the ground below it.
    void AddShadow(Vec2 rest, Vec2 size, float alpha = 0.3f);

    void SetPressed(bool on) { pressed = on; }
    void Tap();
    void Pop(float strength);

    Vec2 Rest{0.0f};
    float Amplitude = 2.5f;      // layout units
    float Period = 3, Phase = 0; // seconds, radians

    void Update() override;
    void Disabled() override;

private:
    float Jiggle(float dt);

    Ref<Image> shadow;
    float shadowAlpha = 0.3f;
    float time = 0;
    float nextJiggle = 0, jiggleTime = 10, jiggleStrength = 0; // seconds until the next, and since the last began
    float tapTime = 0;                                         // seconds for which it still counts as pressed
    bool pressed = false;
    UiSpring press, pop;
};
