#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

enum class ObstacleShape { Circle, Segment };

// A solid circle or capsule on the ground. The mode that owns it moves it; the world only asks how fast
// its surface moves where something touches it.
class Obstacle final : public Referable {
public:
    Obstacle(Vec2 center, float radius);
    Obstacle(Vec2 a, Vec2 b, float radius);

    ObstacleShape Shape;
    Vec2 A, B;
    float Radius;
    Vec2 Velocity{0.0f};
    float AngularVelocity = 0; // radians per second about the pivot, counter-clockwise
    Vec2 Pivot;
    float Restitution = 0.5f;
    float Kick = 0; // least outward speed after a hard hit: bumpers
    float Stun = 0.35f;
    bool Enabled = true, AffectsPushables = true;
    float LastHitAge = 99; // seconds since the last kick
    int Tag = 0;           // for its owner

    Vec2 VelocityAt(Vec2 point) const;
    Vec2 ClosestPoint(Vec2 point) const;
    float Distance(Vec2 point) const; // negative inside
    // Moves a circle out and bounces it. True when they touched.
    bool Resolve(Vec2& position, Vec2& velocity, float radius, Vec2& normal, float& impact);
};
