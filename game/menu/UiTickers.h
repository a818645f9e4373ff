#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <optional>

class Image;
class LocalizedText;

// Small components that do one thing every frame.

// Turns its object.
class UiSpinner final : public Component {
public:
    float Speed = 30; // degrees a second
    void Update() override;
};

// Lets the image on its object fade a little and come back.
class UiPulse final : public Component {
public:
    float Amount = 0.35f; // the share of its alpha that goes
    float Speed = 3;      // radians a second
    void Update() override;

private:
    float phase = 0;
    Ref<Image> image;
    std::optional<float> fullAlpha;
};

// Shakes its object from side to side, as a head says no.
class UiShake final : public Component {
public:
    static void Begin(SceneObject& object);
    void Update() override;

private:
    Vec2 home{0.0f};
    float time = -1; // seconds; below 0: it stands still
};

// Writes the text on its object anew, four times a second.
class LiveTextRefresher final : public Component {
public:
    void Update() override;

private:
    float timer = 0; // seconds
    Ref<LocalizedText> text;
};
