#pragma once

#include "engine/base/Math.h"

class SceneObject;

// Extra objects for the pictures of the game modes. Sizes are in world units.
namespace Props {
void Drop(SceneObject& parent, Vec3 place, float size, bool isGolden, float lean = 0);
void Bomb(SceneObject& parent, Vec3 place, float size);
void Football(SceneObject& parent, Vec3 place, float size);
void BeachBall(SceneObject& parent, Vec3 place, float size);
} // namespace Props
