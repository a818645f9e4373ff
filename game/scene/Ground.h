#pragma once

#include "engine/base/Math.h"

// The ground plane: its point (x, y) is the world point (x, 0, y).
namespace Ground {
inline constexpr float WaterLevel = -0.55f; // height of the sea

inline Vec3 ToWorld(Vec2 point, float height = 0.0f) { return {point.x, height, point.y}; }
inline Vec2 ToPlane(Vec3 world) { return {world.x, world.z}; }
inline Vec3 Dir(Vec2 direction) { return {direction.x, 0.0f, direction.y}; }
// Rotation that lays a mesh from the x-y plane flat on the ground: its point (x, y) becomes the ground point (x, y).
Quat Flat();
} // namespace Ground

namespace SortOrder {
inline constexpr int Foam = -5200, Shadow = -4000, Marker = -3900, NorbleBase = 1000, Effects = 6000, Crown = 6500;

// Sorting order for an object at this y of the ground plane. Objects nearer to the camera are drawn later.
int ForY(float planeY);
} // namespace SortOrder
