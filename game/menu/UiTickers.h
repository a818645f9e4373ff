#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <optional>

class Image;
class LocalizedText;

// Small components that do one thing every frame.

// Rotates its object.
class UiSpinner final : public Component {
public:
    float Speed = 30; // degrees per second
    void Update() override;
};

// Pulses the alpha of the image on its object.
class UiPulse final : public Component {
public:
    float Amount = 0.35f; // fraction of the alpha that is lost at the lowest point
    float Speed = 3;      // radians per second
    void Update() override;

private:
    float phase = 0;
    Ref<Image> image;
    std::optional<float> fullAlpha;
};

// Shakes its object from side to side, like a head that says no.
class UiShake final : public Component {
public:
    static void Begin(SceneObject& object);
    void Update() override;

private:
    Vec2 home{0.0f};
    float time = -1; // seconds since the start; negative: not shaking
};

// Updates the text on its object four times a second.
class LiveTextRefresher final : public Component {
public:
    void Update() override;

private:
    float timer = 0; // seconds
    Ref<LocalizedText> text;
};
