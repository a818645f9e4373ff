#pragma once

#include "engine/scene/Component.h"
#include "game/core/Minigame.h"

#include <array>

// The round island of six stone rings, which fall into the sea one by one, from the outside.
class SumoArena final : public Component, public IArenaInfo {
public:
    // Outer radii of the rings, the outermost one first. Each ring reaches inward to the next one.
    static constexpr std::array<float, 6> RingRadii{7.5f, 6.5f, 5.5f, 4.5f, 3.5f, 2.6f};
    static constexpr int RingCount = static_cast<int>(RingRadii.size());
    static constexpr float RingFallTime = 1;               // seconds that a ring takes to fall into the sea
    static constexpr float SuddenDeathDropInterval = 1.5f; // seconds between two falling rings in sudden death
    static constexpr float SuddenDeathShrinkSpeed = 0.12f; // units per second by which the last ring shrinks

    SumoArena(); // adds the island's visible parts, unless nothing is drawn

    struct Ring {
        enum class State { Standing, Warning, Falling, Gone } State = State::Standing;
        float FallTime = 0; // seconds since the ring began to fall
    };

    Vec2 Center() const override { return Vec2(0.0f); }
    float CurrentRadius() const override { return currentRadius; }
    float SafeRadius() const override;

    void ResetArena();
    void BeginWarning();  // announces the fall of the outermost ring, unless it is the last one
    void EndWarning();    // takes the announcement back: the ring stays
    void DropOuterRing(); // lets the outermost ring fall, unless it is the last one
    void StartSuddenDeath();
    void Tick(float dt); // runs sudden death; called every frame by the game

    bool CanShrink() const { return outer < RingCount - 1; }
    bool IsWarning() const { return rings[static_cast<std::size_t>(outer)].State == Ring::State::Warning; }
    bool InSuddenDeath() const { return suddenDeath; }
    int OuterRing() const { return outer; } // index of the outermost ring that still stands
    const std::array<Ring, RingRadii.size()>& Rings() const { return rings; }

    void Update() override; // moves falling rings

private:
    void SetRadius(float radius);
    void MoveShore() const;

    std::array<Ring, RingRadii.size()> rings;
    int outer = 0;
    float currentRadius = RingRadii[0];
    float suddenDropTimer = 0;
    bool suddenDeath = false;
};
