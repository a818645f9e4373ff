#pragma once

#include "engine/base/Math.h"

#include <deque>
#include <span>
#include <vector>

class NorbleWorld;
class Obstacle;

// What islands are made of. Outlines are closed and run counter-clockwise, seen from above.
namespace ArenaKit {
std::vector<Vec2> Circle(Vec2 center, float radius, int segments); // from +x
std::vector<Vec2> RoundedRect(Vec2 center, Vec2 half, float corner, int cornerSegments);

// At least so far inside every edge of a convex outline. A negative margin lets a point hang over.
bool Inside(std::span<const Vec2> outline, Vec2 point, float margin);

// A wall along every edge of the path. They go into the list, which has to outlive their stay in the world.
void AddFenceColliders(NorbleWorld& world, std::span<const Vec2> path, bool closed, float radius,
                       std::deque<Obstacle>& into);
} // namespace ArenaKit
