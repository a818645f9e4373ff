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

// Hears when a finger comes down on the graphic of its object.
class UiTapCatcher final : public Component, public PressHandler {
public:
    std::function<void()> Tapped;
    void PointerPressed(const PointerEvent&) override {
        if (Tapped) Tapped();
    }
};

// A few seconds that belong to a creature alone: the menu darkens, and on a canvas of its own something appears in
// light, glitter and confetti. It has a stage of 1600 x 900 that shrinks to fit the screen; places on it count from its
// middle. One is shown at a time: the next one starts when the last one's close callback runs.
class NorbleReveal : public Component {
public:
    static NorbleReveal* Current(); // none when none is shown
    static void CloseImmediate();   // it is gone at once, and nobody is told
    static void ResetStatics();

    virtual void OnTap() = 0; // beside all buttons
    virtual void Back() = 0;  // the back key
    virtual bool ShowingResult() const = 0;
    void Update() override; // those who reveal something call it first, and stand still while it closes
    void Destroyed() override;

    RectTransform& Root() const { return *root; }
    RectTransform& Stage() const { return *stage; }
    Image& Rays() const { return *rays; }
    Image& Glow() const { return *glow; }
    bool Closing() const { return closing; }

    // Fades away; the callback runs when nothing is left of it. Until then no press gets through to the menu.
    void Close(std::function<void()> onClosed);

    void SetMood(const Color& shade); // that the dark behind it all turns to
    void Flash(float alpha);          // white, over everything
    void Confetti(Vec2 from, int count, float speed);
    void Sparkles(Vec2 from, int count, float speed, Color color, float size);
    void Shards(Vec2 from, int count, Color color);
    void RingBurst(Vec2 from, Color color, float size);

    static Color RarityGlow(Rarity rarity);
    // A star for each level that a creature can reach, those that it has in gold.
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
        Vec2 Velocity{0.0f}; // layout units a second
        float Spin = 0;      // degrees a second
        float Life = 1, Age = 0;
        float Gravity = 0;
        float Size = 0; // that a ring grows to; 0 for all others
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
    std::vector<Ref<Component>> resting; // what draws the island and the menu, while nothing shows of them
    std::vector<Particle> particles;
    Color dusk, mood; // of the dark, now and soon
    float flashAlpha = 0;
    float time = 0, closeTime = 0; // seconds
    bool closing = false;
    std::function<void()> closed;
};
