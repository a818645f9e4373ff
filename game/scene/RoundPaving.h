#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <span>

class MeshBuilder3D;

// Paves circles on the ground: each ring shows a row of slabs from the straight floor's texture, bent around the
// centre. The rings lie slightly above that floor. Add them to its mesh first, so that the floor below them isn't
// shaded.
struct SlabRow {
    float Inner, Outer; // inner and outer radius of the ring
    int Row = -1;       // row of the texture, 0 to 3; -1 for one smooth stone without joints
    Color Tone = Color::White;
};
void AddRoundPaving(MeshBuilder3D& floor, Vec2 center, std::span<const SlabRow> rows);
