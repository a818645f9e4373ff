#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

// A round prop that bodies can push around, such as a ball or a boulder.
class Pushable final : public Component {
public:
    float Radius = 0.6f, Mass = 2;
    float Drag = 1.3f; // rate at which the prop slows down, per second
    float Bounciness = 1, MaxSpeed = 30;
    Vec2 Position{0.0f}, Velocity{0.0f};
    bool Active = true; // whether the prop is in play

    // Call this after adding the parts that draw the prop, see PushableLook.
    void Setup(float radius, float mass);
    void Place(Vec2 position, Vec2 velocity);
    void Park(); // takes the prop out of play and hides it
    void BeginFall();
    bool Falling() const { return fallTime >= 0; }
    Quat Spin() const { return spin; }

    void Simulate(float dt);
    void Roll(float dt);
    void SyncTransform();
    void Update() override; // animates the fall into the water

    void NetApply(bool active, bool falling, Vec2 position, Vec2 velocity);
    void PuppetTick(float dt);

private:
    Quat spin{1.0f, 0.0f, 0.0f, 0.0f};
    float fallTime = -1;
    bool splashed = false;
};
