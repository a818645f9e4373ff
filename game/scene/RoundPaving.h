#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <span>

class MeshBuilder3D;

// Slabs that lie in circles around a point: rows of the straight floor's own picture, bent. They lie a hair above that
// floor; added before it, they keep what they hide from being painted twice.
struct SlabRow {
    float Inner, Outer; // radii
    int Row = -1;       // 0 to 3 of the picture; -1 for one smooth stone
    Color Tone = Color::White;
};
void AddRoundPaving(MeshBuilder3D& floor, Vec2 center, std::span<const SlabRow> rows);
