#include "game/core/Pushable.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>

namespace {
constexpr float FallTime = 1.1f;     // seconds until a fallen prop is removed from play
constexpr float SplashDepth = 0.25f; // distance below the ground at which the prop's top reaches the water
} // namespace

void Pushable::Setup(float radius, float mass) {
    Radius = radius;
    Mass = mass;
    Position = Ground::ToPlane(Object().WorldPosition());
}

void Pushable::Place(Vec2 position, Vec2 velocity) {
    Active = true;
    Position = position;
    Velocity = velocity;
    fallTime = -1;
    splashed = false;
    Object().SetActive(true);
    SyncTransform();
}

void Pushable::Park() {
    Active = false;
    fallTime = -1;
    Velocity = Vec2(0.0f);
    Object().SetActive(false);
}

void Pushable::BeginFall() {
    if (Falling() || !Active) return;
    fallTime = 0;
    splashed = false;
    Active = false;
}

void Pushable::Simulate(float dt) {
    Velocity *= 1 / (1 + Drag * dt);
    const float speed = glm::length(Velocity);
    if (speed > MaxSpeed) Velocity *= MaxSpeed / speed;
    Position += Velocity * dt;
    Roll(dt);
}

void Pushable::Roll(float dt) {
    const float speed = glm::length(Velocity);
    if (speed <= 0.001f) return;
    const Vec3 axis = glm::cross(Up, Ground::Dir(Velocity / speed));
    spin = glm::normalize(glm::angleAxis(speed * dt / std::max(Radius, 0.1f), axis) * spin);
}

void Pushable::SyncTransform() { Object().SetWorldPosition(Ground::ToWorld(Position)); }

void Pushable::Update() {
    if (!Falling()) return;
    const float dt = Clock::Delta();
    Velocity *= 1 / (1 + 1.5f * dt);
    fallTime += dt;
    Position += Velocity * dt;
    Roll(dt);
    const float height = -9 * fallTime * fallTime;
    Object().SetWorldPosition(Ground::ToWorld(Position, height));
    if (!splashed && height + Radius < -SplashDepth) {
        splashed = true;
        const Vec3 place = Ground::ToWorld(Position, height + Radius);
        FxKit::Splash(place, 0.5f * Radius + 0.9f, {0.8f, 0.9f, 1});
        Sfx::PlayAt(SfxId::Splash, place, 0.6f, Sfx::Vary(80) * 0.9f);
    }
    if (fallTime > FallTime) Park();
}

void Pushable::NetApply(bool active, bool falling, Vec2 position, Vec2 velocity) {
    const bool parked = !Active && !Object().IsSwitchedOn();
    if (falling) {
        if (Falling()) return;
        if (parked) Place(position, velocity);
        Position = position;
        Velocity = velocity;
        BeginFall();
    } else if (!active) {
        if (!parked && !Falling()) Park();
    } else {
        if (!Active || !Object().IsSwitchedOn()) Place(position, velocity);
        Position = position;
        Velocity = velocity;
    }
}

void Pushable::PuppetTick(float dt) {
    if (!Active || Falling()) return;
    Position += Velocity * dt;
    Roll(dt);
    SyncTransform();
}
