#include "game/minigames/drops/DropField.h"

#include "engine/base/Clock.h"
#include "game/core/NorbleBody.h"
#include "game/minigames/drops/DropSplashes.h"
#include "game/scene/Ground.h"

#include <algorithm>

namespace {
constexpr float Gravity = 22; // units per second squared
}

DropField::Drop* DropField::Find(int id) {
    const auto found =
        std::find_if(drops.begin(), drops.end(), [id](auto& d) { return d.Id == id && d.State != DropState::Gone; });
    return found != drops.end() ? &*found : nullptr;
}

DropField::Drop& DropField::Take(DropState state, int value) {
    const auto free = std::find_if(drops.begin(), drops.end(), [](auto& d) { return d.State == DropState::Gone; });
    Drop& drop = free != drops.end() ? *free : drops.emplace_back();
    drop = {.State = state, .Id = nextId++, .Value = value};
    return drop;
}

DropField::Drop& DropField::Rain(Vec2 position, int value) {
    Drop& drop = Take(DropState::Falling, value);
    drop.Position = position;
    return drop;
}

DropField::Drop& DropField::Spray(Vec3 from, Vec3 velocity, int value) {
    Drop& drop = Take(DropState::Flying, value);
    drop.Air = from;
    drop.AirVelocity = velocity;
    drop.Position = Ground::ToPlane(from);
    return drop;
}

void DropField::Collect(Drop& drop, NorbleBody& body) {
    drop.Collector = body;
    drop.State = DropState::Collected;
    drop.Age = 0;
    drop.Air = Ground::ToWorld(drop.Position);
    DropSplashes::Collected(drop);
}

void DropField::ForceLanded(Drop& drop, Vec2 position) {
    if (drop.State != DropState::Falling && drop.State != DropState::Flying) return;
    drop.Position = position;
    drop.Age = FallTime;
}

void DropField::ClearAll() {
    for (Drop& drop : drops) Hide(drop);
}

void DropField::Update() {
    const float dt = Clock::Delta();
    for (Drop& drop : drops) {
        drop.Age += dt;
        switch (drop.State) {
        case DropState::Falling:
            if (drop.Age >= FallTime) Land(drop);
            break;
        case DropState::Landed:
            if (drop.Age <= Life) break;
            DropSplashes::DriedUp(drop);
            Hide(drop);
            break;
        case DropState::Flying:
            Fly(drop, dt);
            break;
        case DropState::Collected:
            if (!drop.Collector || drop.Age > CollectTime) Hide(drop);
            break;
        case DropState::Gone:
            break;
        }
    }
}

void DropField::Fly(Drop& drop, float dt) {
    drop.AirVelocity.y -= Gravity * dt;
    drop.Air += drop.AirVelocity * dt;
    drop.Position = Ground::ToPlane(drop.Air);
    if (drop.Air.y > 0 || drop.AirVelocity.y >= 0) return;
    if (!IsGround || IsGround(drop.Position)) {
        drop.Air.y = 0;
        Land(drop);
    } else {
        DropSplashes::FellIntoWater(drop);
        Hide(drop);
    }
}

void DropField::Land(Drop& drop) {
    drop.State = DropState::Landed;
    drop.Age = 0;
    DropSplashes::Landed(drop);
}
