#pragma once

#include "engine/base/Math.h"

#include <array>

// The glowing circle that hops from spot to spot.
class HillZone {
public:
    static constexpr float Radius = 2.3f;
    static constexpr float HopTime = 0.6f; // seconds
    static constexpr std::array<Vec2, 5> Spots{{{0, 0}, {3.5f, 3.3f}, {-3.5f, -3.3f}, {-3.5f, 3.3f}, {3.5f, -3.3f}}};
    static constexpr int SpotCount = static_cast<int>(Spots.size());

    int Spot = 0, NextSpot = 1;
    bool Announced = false; // everyone sees the next spot

    Vec2 Center() const { return center; }
    Vec2 NextCenter() const { return Spots[static_cast<std::size_t>(NextSpot)]; }
    float Height() const; // while it hops
    bool Hops() const { return hop < 1; }
    bool Contains(Vec2 point) const; // never while it hops

    void Reset();
    void HopTo(int spot);
    void Tick(float dt);

private:
    Vec2 center{0.0f}, from{0.0f};
    float hop = 1; // 0 to 1
};
