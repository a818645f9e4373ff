#pragma once

#include "engine/render/Curve.h"
#include "engine/render/Drawable.h"

#include <cstdint>
#include <vector>

// One particle as it starts, in the world.
struct Emission {
    Vec3 Position{0.0f}, Velocity{0.0f}; // units, units per second
    float Size = 1.0f;                   // times the mesh; a billboard's side
    float Lifetime = 1.0f;               // seconds
    Color Tint;                          // channels above 1 count as 1; what should glow gets a bright material
    Vec3 Rotation{0.0f};                 // degrees; a billboard turns about z
};

// Particles that are emitted one by one and live their short lives by themselves, as billboards or
// with a mesh as their Shape. All memory is taken when the system is made.
class ParticleSystem final : public InstanceRenderer {
public:
    explicit ParticleSystem(int capacity);

    float Gravity = 0.0f; // times 9.81 downward
    ColorGradient ColorOverLife;
    Curve SizeOverLife; // times the starting size

    // A wind that differs from place to place and changes with time.
    struct {
        float Strength = 0.0f;    // units per second at most, roughly
        float Frequency = 0.5f;   // eddies per unit
        float ScrollSpeed = 0.0f; // of the eddies, in their own size per second
    } Turbulence;

    // Each particle turns at a rate of its own between these, radians per second about its axes.
    struct {
        Vec3 Slowest{0.0f}, Fastest{0.0f};
    } Spin;

    // What is faster than the limit loses this share of the excess in a sixtieth of a second.
    struct {
        float Limit = 0.0f; // units per second
        float Dampening = 0.0f;
    } Drag;

    bool SortsByDistance = false;  // for looks that blend
    float LargestOnScreen = 0.5f;  // share of the picture's height that one particle may fill
    bool UsesUnscaledTime = false; // goes on while the game is slowed down or stopped

    // Nothing happens when as many live as the system holds.
    void Emit(const Emission& emission);
    void Clear();
    int LiveCount() const { return static_cast<int>(particles.size()); }

    void Update() override;
    void Prepare(const Viewpoint& view) override;

private:
    struct Particle {
        Vec3 Position, Velocity;
        float Size, Age, Lifetime;
        Color32 Tint;
        Quat Rotation;
        Vec3 Spin;
    };
    struct Place {
        float Distance;
        std::uint32_t Index;
    };
    Vec3 WindAt(Vec3 position) const;

    std::size_t capacity;
    std::vector<Particle> particles; // in order of emission
    std::vector<Place> order;
    std::vector<Instance> instances;
    double scroll = 0; // how far the eddies have moved
    std::uint32_t emitted = 0;
};
