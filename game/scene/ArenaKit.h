#pragma once

#include "engine/base/Math.h"

#include <memory>
#include <span>
#include <vector>

class NorbleWorld;
class Obstacle;

// Grounds of islands. An outline is closed, convex and runs counter-clockwise.
namespace ArenaKit {
using Outline = std::vector<Vec2>;

Outline Circle(Vec2 center, float radius, int segments);
Outline RoundedRect(Vec2 center, Vec2 half, float corner, int cornerSegments);
// At least margin inside every edge; with a negative margin it may lie that far outside.
bool Inside(std::span<const Vec2> outline, Vec2 point, float margin);

// A capsule along every edge of the path, and along the one that closes it when asked to.
// The mode keeps them for as long as the world has them.
void AddFenceColliders(NorbleWorld& world, std::span<const Vec2> path, bool closed, float radius,
                       std::vector<std::unique_ptr<Obstacle>>& into);
} // namespace ArenaKit
