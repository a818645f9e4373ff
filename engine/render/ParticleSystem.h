#pragma once

#include "engine/render/Curve.h"
#include "engine/render/Drawable.h"

#include <cstdint>
#include <vector>

// The start values of a particle, in world space.
struct Emission {
    Vec3 Position{0.0f}, Velocity{0.0f}; // start position in units, velocity in units per second
    float Size = 1.0f;                   // factor for the mesh's size; side length of a billboard
    float Lifetime = 1.0f;               // seconds until the particle disappears
    Color Tint;                          // colour; channels above 1 are cut to 1; for a glow, use a bright material
    Vec3 Rotation{0.0f};                 // start rotation in degrees; billboards turn around z
};

// Draws particles as billboards, or as copies of a mesh if Shape is set. Once emitted, a particle moves and ends by
// itself. All memory is allocated in the constructor.
class ParticleSystem final : public InstanceRenderer {
public:
    explicit ParticleSystem(int capacity);

    float Gravity = 0.0f; // downward pull, in multiples of 9.81 units per second squared
    ColorGradient ColorOverLife;
    Curve SizeOverLife; // scales the particle's starting size during its life

    // Wind that varies with place and time.
    struct {
        float Strength = 0.0f;    // approximate top speed of the wind in units per second
        float Frequency = 0.5f;   // number of wind eddies per unit
        float ScrollSpeed = 0.0f; // how fast the wind's eddies drift, in eddy sizes per second
    } Turbulence;

    // Each particle spins at its own random rate between these two, in radians per second around its axes.
    struct {
        Vec3 Slowest{0.0f}, Fastest{0.0f};
    } Spin;

    // Slows down particles that are faster than the limit. They lose this fraction of the excess speed every 1/60
    // second.
    struct {
        float Limit = 0.0f; // speed limit of the particles in units per second
        float Dampening = 0.0f;
    } Drag;

    bool SortsByDistance = false;  // draws far particles first, as blended materials need it
    float LargestOnScreen = 0.5f;  // maximum size of a particle, as a fraction of the picture's height
    bool UsesUnscaledTime = false; // true: particles move at full speed while the game is slowed down or paused

    // Adds a particle. Does nothing when the system is full.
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
    std::vector<Particle> particles; // living particles, oldest first
    std::vector<Place> order;
    std::vector<Instance> instances;
    double scroll = 0; // how far the wind's eddies have drifted
    std::uint32_t emitted = 0;
};
