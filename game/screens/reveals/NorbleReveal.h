#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"
#include "game/player/Rarity.h"

#include <functional>
#include <string>
#include <vector>

class CanvasGroup;
class Image;
class Sprite;

// A component that calls Tapped when a pointer is pressed on the object's graphic.
class UiTapCatcher final : public Component, public PressHandler {
public:
    std::function<void()> Tapped;
    void PointerPressed(const PointerEvent&) override {
        if (Tapped) Tapped();
    }
};

// Base of the full-screen animations that present a creature. Darkens the menu and shows light, sparkles and confetti
// on a canvas of its own. Positions are relative to the centre of a stage of 1600 x 900 units, which shrinks to fit the
// screen. Only one reveal is shown at a time: start the next one in the callback of Close.
class NorbleReveal : public Component {
public:
    static NorbleReveal* Current(); // the reveal on the screen, or null
    static void CloseImmediate();   // removes the reveal at once, without any callback
    static void ResetStatics();

    virtual void OnTap() = 0; // called when the player taps anywhere except on a button
    virtual void Back() = 0;  // called when the player presses the back key
    virtual bool ShowingResult() const = 0;
    // Advances the animation. Subclasses call it first, and skip their own animation while Closing() is true.
    void Update() override;
    void Destroyed() override;

    RectTransform& Root() const { return *root; }
    RectTransform& Stage() const { return *stage; }
    Image& Rays() const { return *rays; }
    Image& Glow() const { return *glow; }
    bool Closing() const { return closing; }

    // Fades out, then removes the reveal and calls the callback. The menu gets no input until then.
    void Close(std::function<void()> onClosed);

    void SetMood(const Color& shade); // fades the dark background to this colour
    void Flash(float alpha);          // shows a white flash over everything
    void Confetti(Vec2 from, int count, float speed);
    void Sparkles(Vec2 from, int count, float speed, Color color, float size);
    void Shards(Vec2 from, int count, Color color);
    void RingBurst(Vec2 from, Color color, float size);

    static Color RarityGlow(Rarity rarity);
    // A row of stars, one for each level that a creature can reach. Stars up to its own level are gold, the others dim.
    static std::vector<Ref<Image>> StarRow(RectTransform& parent, Vec2 anchor, Vec2 position, int level, float size);

protected:
    template <class T> static T& Create(std::string name) {
        RectTransform& canvas = CreateCanvas(std::move(name));
        T& reveal = canvas.Object().Add<T>();
        reveal.Setup(canvas);
        return reveal;
    }

private:
    struct Particle {
        Ref<RectTransform> Rt;
        Ref<::Image> Image;
        Vec2 Velocity{0.0f}; // speed of the particle, in layout units a second
        float Spin = 0;      // rotation of the particle, in degrees a second
        float Life = 1, Age = 0;
        float Gravity = 0;
        float Size = 0; // final size of a growing ring; 0 for other particles
    };

    static RectTransform& CreateCanvas(std::string name);
    void Setup(RectTransform& canvas);
    void Fit();
    void Darken(float dt);
    void ShowMenu();
    Vec2 ToFx(Vec2 stagePoint) const;
    Particle& Spawn(Sprite* sprite, Color color, Vec2 position, Vec2 velocity, Vec2 size, float life, float gravity,
                    float spin);
    void MoveParticles(float dt);

    Ref<RectTransform> root, stage, fxLayer;
    Ref<CanvasGroup> group;
    Ref<Image> dim, rays, glow, flash;
    // The island's camera and the menu's canvas, disabled while the reveal hides them.
    std::vector<Ref<Component>> resting;
    std::vector<Particle> particles;
    Color dusk, mood; // current and target colour of the dark background
    float flashAlpha = 0;
    float time = 0, closeTime = 0; // seconds since the reveal opened, and since Close
    bool closing = false;
    std::function<void()> closed;
};
