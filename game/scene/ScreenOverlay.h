#pragma once

#include "engine/scene/Component.h"
#include "game/scene/ScreenFx.h"

#include <memory>

class Image;
class Label;
class Sprite;

// The layer that draws the screen effects: callers raise levels, and it lets them fade.
class ScreenOverlay final : public Component, public ScreenFx::Output {
public:
    static constexpr int SortingOrder = 90; // above the scene, below every other layer

    ScreenOverlay();
    ~ScreenOverlay() override;

    void Flash(Color color, float alpha, float seconds) override;
    void Pulse(Color color, float alpha, float seconds) override;
    void SpeedLines(float strength, float seconds) override;
    void SetDanger(float level) override;
    void Punch(float strength) override;
    void ClearAll() override;

    void Update() override;
    void Destroyed() override;

private:
    // 1 when it is raised to the full, and what it loses a second.
    struct Effect {
        float Level = 0, Decay = 1;
        void Raise(float to, float seconds, float shortest);
        void Fade(float dt);
    };
    void ShowEdge(float dt);
    void ShowSpeedLines();
    void ShowFrameRate();

    std::unique_ptr<Sprite> speedArt;
    Ref<Image> flashImage, edgeImage, speedImage;
    Ref<Label> frameRate; // with the option -fps
    Effect flash, edge, speed;
    Color flashColor, edgeColor;
    float danger = 0, dangerTarget = 0, punch = 0;
    float seconds = 0; // that are counted, with their frames
    int frames = 0;
};
