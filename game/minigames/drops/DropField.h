#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <deque>
#include <functional>

class NorbleBody;

enum class DropState { Falling, Landed, Flying, Collected, Gone };

// The drops of water that rain onto an arena, lie there, splash out of creatures and are picked up. It knows nothing
// about scores.
class DropField final : public Component {
public:
    static constexpr float FallTime = 0.95f;  // seconds from the sky to the ground
    static constexpr float CatchTime = 0.76f; // seconds after which a falling drop can be caught
    static constexpr float Life = 14;         // seconds on the ground
    static constexpr float CollectTime = 0.2f;
    static constexpr int GoldenValue = 3;

    struct Drop {
        DropState State = DropState::Gone;
        int Id = 0;
        int Value = 1;
        Vec2 Position{0.0f};
        // World position and velocity in flight; for a collected drop, the place where it lay.
        Vec3 Air{0.0f}, AirVelocity{0.0f};
        float Age = 0; // seconds in the current state
        Ref<NorbleBody> Collector;

        bool IsGolden() const { return Value >= 2; }
        bool OnGround() const { return State == DropState::Falling || State == DropState::Landed; }
        bool Catchable() const {
            return State == DropState::Landed || (State == DropState::Falling && Age > CatchTime);
        }
    };

    std::function<bool(Vec2)> IsGround; // where flying drops may land; if not set, they land anywhere

    // All drops ever made. Those that are gone get reused. Drops never move in memory.
    std::deque<Drop>& Drops() { return drops; }
    const std::deque<Drop>& Drops() const { return drops; }
    Drop* Find(int id); // null when the drop is gone

    Drop& Rain(Vec2 position, int value);
    Drop& Spray(Vec3 from, Vec3 velocity, int value);
    void Collect(Drop& drop, NorbleBody& body);
    void Hide(Drop& drop) { drop.State = DropState::Gone; }
    void ForceLanded(Drop& drop, Vec2 position); // lets a falling drop land at the next update
    void ClearAll();

    void Update() override;

private:
    Drop& Take(DropState state, int value);
    void Fly(Drop& drop, float dt);
    void Land(Drop& drop);

    std::deque<Drop> drops;
    int nextId = 1;
};
