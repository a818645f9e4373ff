#pragma once

#include "engine/base/Math.h"

#include <array>
#include <vector>

// State of a stone in the floor. Sent to clients as a number, so the order must not change.
enum class TileState {
    Solid,
    Cracked,
    Weak,    // the next step makes the stone sink
    Sinking, // the stone shakes as a warning at first, then drops
    Gone,
    Rising,
};

struct HexTile {
    static constexpr float LongAgo = 99; // seconds; the value of SinceChange for stones that haven't worn down yet

    int Q = 0, R = 0; // the tile's axial coordinates in the hexagonal grid
    Vec2 Center{0.0f};
    TileState State = TileState::Solid;
    float Timer = 0; // seconds in the state Sinking, Gone or Rising; below 0 while a sinking tile still warns
    float SinceChange = LongAgo; // seconds since the stone last wore down
    float Occupied = 0;          // seconds for which someone has stood on the stone without a break
    bool Touched = false;        // whether someone stands on the stone in this frame

    bool IsSafe() const { return State <= TileState::Weak; }
    bool Warns() const { return State == TileState::Sinking && Timer < 0; } // shakes before it drops
    bool Carries() const { return IsSafe() || Warns(); }
    float Height() const;
};

// The floor of hexagonal stones in the sea. Steps wear the stones down until they sink. Later they rise again.
class HexTiles {
public:
    static constexpr int Rings = 5;            // number of rings around the middle stone
    static constexpr float TileRadius = 1.05f; // distance from a stone's centre to its corners
    static constexpr int Across = 2 * Rings + 1;
    // Seconds between two steps that count, of warning, under water, and of rising again.
    static constexpr float StageCooldown = 1.3f, SinkDelay = 0.9f, RegrowDelay = 6, RiseTime = 0.9f;

    HexTiles();

    // All stones, always in the same order, because network messages refer to them by index.
    std::vector<HexTile>& All() { return tiles; }
    const std::vector<HexTile>& All() const { return tiles; }
    int IndexAt(Vec2 point) const; // index of the stone at this point; -1 when the point is not on the floor
    HexTile* At(Vec2 point);
    const HexTile* At(Vec2 point) const;
    float Safety(Vec2 point) const; // for bots: how safe it is to stand here, from 0 for water to 1 for a sound stone
    float Radius() const { return radius; } // radius of the whole floor

    bool Collapsing = false; // true in sudden death: sunken stones don't rise again

    void Reset();
    bool CanWear(const HexTile& tile) const { return tile.SinceChange >= StageCooldown; }
    void Wear(HexTile& tile); // wears a stone down by one stage
    void SinkOne();           // lets a random stone sink, most likely an outer one
    void Settle();            // at the end of a round: saves the sinking stones that still carry someone
    void Tick(float dt);
    void Follow(HexTile& tile, TileState state, float timer); // on clients: applies a state that the host sent

private:
    std::vector<HexTile> tiles;
    std::array<int, Across * Across> places; // index of the tile at each pair of hexagon coordinates; -1 for none
    float radius = 0;
};
