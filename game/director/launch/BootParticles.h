#pragma once

#include "engine/base/Color.h"
#include "game/ui/Ui.h"

#include <memory>
#include <vector>

class Sprite;

// Drops and sparkles that fly over the launch screen and are gone within a second.
class BootParticles {
public:
    BootParticles();
    ~BootParticles();
    void AddDropLayer(RectTransform& content); // behind the mascots, to keep their faces free
    void AddStarLayer(RectTransform& content); // in front of everything
    // Throws drops to both sides of a mascot that landed at this point; `scale` is the mascot's size.
    void Splash(Vec2 at, Color tint, int count, float scale);
    void Sparkle(Vec2 at, int count, float radius);
    void Update(float dt);

private:
    struct Particle {
        Ref<Image> Shown, Glint;
        Vec2 Velocity{0.0f};       // layout units a second
        float Lasts = 0, Life = 0; // seconds
        // Gravity in units per second squared; particles without it slow down instead. Spin in degrees a second.
        float Gravity = 0, Spin = 0;
        float Floor = 0;
        bool Swells = false; // grows, then shrinks again
    };
    static bool IsOver(const Particle& particle);
    Particle& Spawn(RectTransform& layer, Sprite* art, Color tint, UiPlace place, Vec2 velocity, float seconds);

    std::unique_ptr<Sprite> bead;
    Ref<RectTransform> drops, stars;
    std::vector<Particle> particles;
};
