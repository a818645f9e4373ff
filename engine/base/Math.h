#pragma once

// World coordinates are left-handed: x points right, y up, and z away from an unrotated camera. A point (x, y) on the
// ground plane is (x, 0, y) in the world.

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Quat = glm::quat;
using Mat4 = glm::mat4;

constexpr float Pi = 3.14159265358979323846f;
constexpr float Tau = 2.0f * Pi;
constexpr Vec3 Up{0.0f, 1.0f, 0.0f};
constexpr Vec3 Right{1.0f, 0.0f, 0.0f};
constexpr Vec3 Forward{0.0f, 0.0f, 1.0f};

constexpr float Radians(float degrees) { return degrees * (Pi / 180.0f); }
constexpr float Degrees(float radians) { return radians * (180.0f / Pi); }

constexpr float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }
constexpr float Lerp(float from, float to, float share) { return from + (to - from) * Clamp01(share); }
// Moves the value toward the target by at most one step, never past it.
float MoveToward(float value, float target, float step);

// Rounds to the nearest whole number, halves to the even one.
int RoundToInt(float value);
int RoundToInt(double value);
inline float RoundToWhole(float value) { return static_cast<float>(RoundToInt(value)); }

// Rounding for values below a few million that, unlike the C library's, the compiler can vectorize.
inline float FastRound(float value) { return (value + 12582912.0f) - 12582912.0f; } // rounds halves to even
inline float FastFloor(float value) {
    const float nearest = FastRound(value);
    return nearest > value ? nearest - 1.0f : nearest;
}

// The vector with length 1, or zero for vectors no longer than 1e-5.
Vec2 Normalized(Vec2 vector);
Vec3 Normalized(Vec3 vector);

// Rotation by angles in degrees: first about z, then x, then y.
Quat Euler(float x, float y, float z);
inline Quat Euler(Vec3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
// Rotation that turns +z toward the direction and keeps its up axis as close as possible to the given one.
Quat LookRotation(Vec3 direction, Vec3 up = Up);

// An axis-aligned rectangle; y grows upward.
struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;

    float XMax() const { return X + Width; }
    float YMax() const { return Y + Height; }
    Vec2 Min() const { return {X, Y}; }
    Vec2 Max() const { return {X + Width, Y + Height}; }
    Vec2 Size() const { return {Width, Height}; }
    Vec2 Center() const { return {X + Width * 0.5f, Y + Height * 0.5f}; }
    // The left and bottom edges belong to the rectangle, the right and top edges don't.
    bool Contains(Vec2 point) const { return point.x >= X && point.y >= Y && point.x < XMax() && point.y < YMax(); }
    // The part that both rectangles cover. Its width or height is not above 0 if they don't overlap.
    Rect Overlap(const Rect& other) const {
        return FromCorners(glm::max(Min(), other.Min()), glm::min(Max(), other.Max()));
    }
    bool operator==(const Rect&) const = default;

    static Rect FromCorners(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
};

struct Bounds {
    Vec3 Center{0.0f};
    Vec3 Extents{0.0f}; // half the box's size on each axis

    Vec3 Min() const { return Center - Extents; }
    Vec3 Max() const { return Center + Extents; }
    Vec3 Size() const { return Extents * 2.0f; }
};
