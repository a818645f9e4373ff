#pragma once

#include "engine/base/Math.h"
#include "game/look/JellyTemplate.h"

#include <span>

// Simulates the soft body of a creature: an outline of springs that stretches and ripples, a lean and a squash. It
// follows the creature's motion but never influences it. Positions are relative to the creature's foot. 2D vectors lie
// on the ground plane.
class JellyBody {
public:
    static constexpr std::size_t SpringCount = 24;
    static constexpr float Front = -Pi / 2; // angle that faces the camera, in radians
    static constexpr float TopRing = 8;     // highest latitude, counted in rings of JellyTemplate

    struct Motion {
        float Radius = 1;
        Vec2 Velocity{0.0f}, Facing{0.0f, -1.0f};
        bool IsThin = false, IsDashing = false, IsCelebrating = false;
        float EdgeNoise = 0;
    };

    JellyBody();

    const JellyTemplate& Template() const { return *shape; }
    // Resets the body to its shape at rest, with this radius and velocity.
    void Settle(float bodyRadius, Vec2 velocity);
    void Simulate(const Motion& motion, float volume, float clock, float phase, float dt);
    // Applies the simulated shape to all functions that report the current one. Until then, what is drawn and
    // everything attached to it keep the previous shape.
    void TakeShape();

    // Dents the body where something touches it, and bulges the far side a little. The strength is a speed.
    void Poke(Vec2 toContact, float strength);
    // Pushes the body outward in one direction.
    void Bulge(Vec2 direction, float speed);
    void Spread(float speed); // pushes the outline outward in all directions
    void Squash(float speed) { squashSpeed -= speed; }
    void Lean(Vec2 speed) { leanSpeed += speed; }

    // A point on the surface. The azimuth is in radians, the latitude in rings above the ground. SurfaceFrame also
    // returns the surface normal.
    Vec3 SurfacePoint(float azimuth, float latitude) const;
    void SurfaceFrame(float azimuth, float latitude, Vec3& position, Vec3& normal) const;
    // Writes the current positions of the template's points.
    void WritePoints(std::span<Vec3> into) const;

    Vec2 Center() const { return shown.Center; }
    Vec2 LeanNow() const { return shown.Lean; }
    float Height() const { return shown.HeightScale * JellyTemplate::TopHeight; }
    // Current height divided by the height at rest.
    float HeightSquash() const;

private:
    using Outline = std::array<Vec2, SpringCount>;

    Outline Targets(const Motion& motion, float volume, float clock, float dt);
    Vec2 RimAt(float azimuth) const; // distance from the centre; the azimuth counts the template's RimCount points

    const JellyTemplate* shape;
    float radius = 1;
    Outline offsets{}, velocities{};
    Vec2 lastVelocity{0.0f}, lean{0.0f}, leanSpeed{0.0f};
    Vec2 stretch{1.0f}; // how much the body is stretched along its motion, and across it
    float squash = 0, squashSpeed = 0, heightScale = 0.7f;

    struct {
        std::array<Vec2, JellyTemplate::RimCount> Rim{};
        Vec2 Center{0.0f}, Lean{0.0f};
        float HeightScale = 0.7f;
    } shown;
};
