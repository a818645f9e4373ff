#pragma once

#include "engine/base/Math.h"

#include <array>
#include <vector>

// Sent by number.
enum class TileState {
    Solid,
    Cracked,
    Weak,    // the next step sinks it
    Sinking, // it warns first, then drops
    Gone,
    Rising,
};

struct HexTile {
    static constexpr float LongAgo = 99; // seconds

    int Q = 0, R = 0; // axial coordinates
    Vec2 Center{0.0f};
    TileState State = TileState::Solid;
    float Timer = 0;             // seconds sinking, gone or rising; below 0 while it only warns
    float SinceChange = LongAgo; // seconds since the last stage
    float Occupied = 0;          // seconds someone has stood on it without a break
    bool Touched = false;        // someone stands on it in this frame

    bool IsSafe() const { return State <= TileState::Weak; }
    bool Carries() const { return IsSafe() || (State == TileState::Sinking && Timer < 0); }
    float Height() const;
};

// The floor of hexagonal stones in the sea. Stones wear down step by step, sink, and rise again.
class HexTiles {
public:
    static constexpr int Rings = 5;            // around the stone in the middle
    static constexpr float TileRadius = 1.05f; // from centre to corner
    static constexpr int Across = 2 * Rings + 1;
    static constexpr float StageCooldown = 1.3f, SinkDelay = 0.9f, RegrowDelay = 6, RiseTime = 0.9f; // seconds

    HexTiles();

    // Always in the same order: their place in it is their name on the net.
    std::vector<HexTile>& All() { return tiles; }
    const std::vector<HexTile>& All() const { return tiles; }
    int IndexAt(Vec2 point) const; // -1 beside the floor
    HexTile* At(Vec2 point);
    const HexTile* At(Vec2 point) const;
    float Safety(Vec2 point) const;         // 0 for water to 1, as bots see it
    float Radius() const { return radius; } // of the whole floor

    bool Collapsing = false; // what is gone stays gone

    void Reset();
    bool CanWear(const HexTile& tile) const { return tile.SinceChange >= StageCooldown; }
    void Wear(HexTile& tile); // one stage down
    void SinkOne();           // mostly from the outside inward
    void Settle();            // what still carries someone won't sink any more
    void Tick(float dt);
    void Follow(HexTile& tile, TileState state, float timer); // what a host says

private:
    std::vector<HexTile> tiles;
    std::array<int, Across * Across> places; // by coordinates
    float radius = 0;
};
