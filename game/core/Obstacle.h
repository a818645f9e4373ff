#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

enum class ObstacleShape { Circle, Segment };

// A solid circle or capsule on the ground. The game mode that owns it also moves it. The physics only needs the speed
// of its surface where something touches it.
class Obstacle final : public Referable {
public:
    Obstacle(Vec2 center, float radius);
    Obstacle(Vec2 a, Vec2 b, float radius);

    ObstacleShape Shape;
    Vec2 A, B;
    float Radius;
    Vec2 Velocity{0.0f};
    float AngularVelocity = 0; // in radians per second around the pivot, counterclockwise
    Vec2 Pivot;
    float Restitution = 0.5f;
    float Kick = 0; // minimum speed at which hard hits are thrown back; for bumpers
    float Stun = 0.35f;
    bool Enabled = true, AffectsPushables = true;
    float LastHitAge = 99; // seconds since Kick last threw something back
    int Tag = 0;           // a number that the owner can use freely

    Vec2 VelocityAt(Vec2 point) const;
    Vec2 ClosestPoint(Vec2 point) const;
    float Distance(Vec2 point) const; // distance to a point, negative inside the obstacle
    // Moves a circle out of the obstacle and bounces it off. Returns false if they don't touch.
    bool Resolve(Vec2& position, Vec2& velocity, float radius, Vec2& normal, float& impact);
};
