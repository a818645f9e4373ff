#pragma once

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

// Writes the text on its object anew, four times a second.
class LiveTextRefresher final : public Component {
public:
    void Update() override;

private:
    float timer = 0; // seconds
    Ref<LocalizedText> text;
};
