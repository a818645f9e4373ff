#pragma once

#include "engine/scene/Component.h"
#include "game/scene/ScreenFx.h"

#include <memory>

class Image;
class Label;
class Material;
class Sprite;

// Draws the screen effects. Callers raise an effect's level, and the overlay fades it out.
class ScreenOverlay final : public Component, public ScreenFx::Output {
public:
    static constexpr int SortingOrder = 90; // layer of the effects: above the scene, below all others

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
    // Strength of one effect: the level is 1 at most and falls by the decay every second.
    struct Effect {
        float Level = 0, Decay = 1;
        void Raise(float to, float seconds, float shortest);
        void Fade(float dt);
    };
    void ShowEdge(float dt);
    void ShowSpeedLines();
    void ShowFrameRate();

    std::unique_ptr<Sprite> speedArt;
    std::unique_ptr<Material> edgeLook; // material of the picture's coloured edge; null until first shown
    Ref<Image> flashImage, edgeImage, speedImage;
    Ref<Label> frameRate; // label with the frame rate, shown with the option -fps
    Effect flash, edge, speed;
    Color flashColor, edgeColor;
    float danger = 0, dangerTarget = 0, punch = 0;
    float seconds = 0; // duration and number of the frames since the frame rate was last shown
    int frames = 0;
};
