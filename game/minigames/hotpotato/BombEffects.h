#pragma once

#include "engine/base/Math.h"

// Visual effects of bombs that are passed on or explode.
namespace BombEffects {
void Passed(Vec3 bomb);
void Exploded(Vec3 bomb, Vec2 ground, float reach);
} // namespace BombEffects
