#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

class Image;

// Makes an icon bob and jiggle, each at its own pace. It squashes when pressed and swells on Pop.
class UiFloatIcon final : public Component {
public:
    static UiFloatIcon& Attach(Image& icon, Vec2 rest, float amplitude = 2.5f);
    // Adds a shadow on the ground below the icon.
    void AddShadow(Vec2 rest, Vec2 size, float alpha = 0.3f);

    void SetPressed(bool on) { pressed = on; }
    void Tap();
    void Pop(float strength);

    Vec2 Rest{0.0f};
    float Amplitude = 2.5f;      // how far the icon bobs, in layout units
    float Period = 3, Phase = 0; // duration of a bob in seconds, and where in it the icon starts, in radians

    void Update() override;
    void Disabled() override;

private:
    float Jiggle(float dt);

    Ref<Image> shadow;
    float shadowAlpha = 0.3f;
    float time = 0;
    // Seconds until the next jiggle, and since the last one began.
    float nextJiggle = 0, jiggleTime = 10, jiggleStrength = 0;
    float tapTime = 0; // seconds left to look pressed after a tap
    bool pressed = false;
    UiSpring press, pop;
};
