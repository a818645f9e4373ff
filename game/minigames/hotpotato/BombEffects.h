#pragma once

#include "engine/base/Math.h"

// Fire and smoke around bombs.
namespace BombEffects {
void Passed(Vec3 bomb);
void Exploded(Vec3 bomb, Vec2 ground, float reach);
} // namespace BombEffects
