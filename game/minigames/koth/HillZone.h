#pragma once

#include "engine/base/Math.h"

#include <array>

// The glowing circle that earns points. It hops from spot to spot.
class HillZone {
public:
    static constexpr float Radius = 2.3f;
    static constexpr float HopTime = 0.6f; // seconds
    static constexpr std::array<Vec2, 5> Spots{{{0, 0}, {3.5f, 3.3f}, {-3.5f, -3.3f}, {-3.5f, 3.3f}, {3.5f, -3.3f}}};
    static constexpr int SpotCount = static_cast<int>(Spots.size());

    int Spot = 0, NextSpot = 1;
    bool Announced = false; // whether the next spot is shown

    Vec2 Center() const { return center; }
    Vec2 NextCenter() const { return Spots[static_cast<std::size_t>(NextSpot)]; }
    float Height() const; // above the ground, while the circle hops
    bool Hops() const { return hop < 1; }
    bool Contains(Vec2 point) const; // always false while the circle hops

    void Reset();
    void HopTo(int spot);
    void Tick(float dt);

private:
    Vec2 center{0.0f}, from{0.0f};
    float hop = 1; // progress of the current hop, 0 to 1
};
