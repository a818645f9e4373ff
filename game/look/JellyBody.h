#pragma once

#include "engine/base/Math.h"
#include "game/look/JellyTemplate.h"

#include <span>

// The soft body of a creature: an outline of springs that bends, stretches and ripples, a lean, and a squash.
// It follows the motion that it is told of and feeds nothing back. Places are relative to the creature's foot; plane
// vectors are those of the ground.
class JellyBody {
public:
    static constexpr std::size_t SpringCount = 24;
    static constexpr float Front = -Pi / 2; // azimuth toward the camera
    static constexpr float TopRing = 8;     // the highest latitude of a surface point

    struct Motion {
        float Radius = 1;
        Vec2 Velocity{0.0f}, Facing{0.0f, -1.0f};
        bool IsThin = false, IsDashing = false, IsCelebrating = false;
        float EdgeNoise = 0;
    };

    JellyBody();

    const JellyTemplate& Template() const { return *shape; }
    // At rest, with that radius and from that velocity on.
    void Settle(float bodyRadius, Vec2 velocity);
    void Simulate(const Motion& motion, float volume, float clock, float phase, float dt);
    // What is drawn, and everything that rides on it, stays as it was until then.
    void TakeShape();

    // A dent where something touches, with a slight bulge on the far side. The strength is a speed.
    void Poke(Vec2 toContact, float strength);
    // Pushes the front out.
    void Bulge(Vec2 direction, float speed);
    void Spread(float speed); // all around
    void Squash(float speed) { squashSpeed -= speed; }
    void Lean(Vec2 speed) { leanSpeed += speed; }

    // A point of the surface at an azimuth, so many rings above the ground; and the way out there.
    Vec3 SurfacePoint(float azimuth, float latitude) const;
    void SurfaceFrame(float azimuth, float latitude, Vec3& position, Vec3& normal) const;
    // Where the points of the template are now.
    void WritePoints(std::span<Vec3> into) const;

    Vec2 Center() const { return shown.Center; }
    Vec2 LeanNow() const { return shown.Lean; }
    float Height() const { return shown.HeightScale * JellyTemplate::TopHeight; }
    // Over its height at rest.
    float HeightSquash() const;

private:
    using Outline = std::array<Vec2, SpringCount>;

    Outline Targets(const Motion& motion, float volume, float clock, float dt);
    Vec2 RimAt(float azimuth) const; // in rim units

    const JellyTemplate* shape;
    float radius = 1;
    Outline offsets{}, velocities{};
    Vec2 lastVelocity{0.0f}, lean{0.0f}, leanSpeed{0.0f};
    Vec2 stretch{1.0f}; // along the motion and across it
    float squash = 0, squashSpeed = 0, heightScale = 0.7f;

    struct {
        std::array<Vec2, JellyTemplate::RimCount> Rim{};
        Vec2 Center{0.0f}, Lean{0.0f};
        float HeightScale = 0.7f;
    } shown;
};
