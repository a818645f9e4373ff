#pragma once

#include "engine/base/Math.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <concepts>
#include <limits>
#include <utility>

// Shapes for SdfCanvas. A shape is a function that returns a point's distance to its outline, negative inside, in the
// unit of its own numbers. Shapes can be combined: a | b is the union, a & b the intersection, and a - b is a without
// b. Any function from a point to a distance is also a shape. y points up. Angles are in degrees, counterclockwise from
// +x. The functions are always inlined, because compilers can only vectorise them then.
namespace Shapes {
template <class T>
concept Shape = requires(const T& shape, Vec2 point) {
    { shape(point) } -> std::convertible_to<float>;
};

inline float Length(Vec2 way) { return std::sqrt(way.x * way.x + way.y * way.y); }

// The remainder of a division, never negative.
inline float Repeat(float value, float period) { return value - FastFloor(value / period) * period; }

// Angle from +x in radians, -Pi to Pi. Gives the same result on every device, unlike the C library's atan2.
inline float Angle(Vec2 way) {
    const float x = std::abs(way.x), y = std::abs(way.y), longer = std::max(x, y);
    const float slope = longer > 0.0f ? std::min(x, y) / longer : 0.0f, square = slope * slope;
    constexpr float Series[] = {0.0028662257f,  -0.0161657367f, 0.0429096138f,
                                -0.0752896400f, 0.1065626393f,  -0.1420889944f,
                                0.1999355085f,  -0.3333314528f, 1.0f};
    float sum = 0.0f;
    for (const float factor : Series) sum = sum * square + factor;
    float angle = sum * slope;
    angle = y > x ? 0.5f * Pi - angle : angle;
    angle = way.x < 0.0f ? Pi - angle : angle;
    return way.y < 0.0f ? -angle : angle;
}

struct Circle {
    Vec2 Center;
    float Radius;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return Length(point - Center) - Radius; }
};

// An ellipse. Fast, but distances away from the outline are too short. Sharp edges look right, while wide feathers
// become uneven.
struct Ellipse {
    Vec2 Center, Radii;
    [[gnu::always_inline]] float operator()(Vec2 point) const {
        return std::min(Radii.x, Radii.y) * (Length((point - Center) / Radii) - 1.0f);
    }
};

// An ellipse whose distances are nearly exact everywhere. Slower than Ellipse.
struct FineEllipse {
    Vec2 Center, Radii;
    [[gnu::always_inline]] float operator()(Vec2 point) const {
        const Vec2 share = (point - Center) / Radii;
        const float slope = Length(share / Radii), length = Length(share);
        return slope < 0.00001f ? -std::min(Radii.x, Radii.y) : length * (length - 1.0f) / slope;
    }
};

struct RoundRect {
    Vec2 Center, Half;
    float Corner;
    [[gnu::always_inline]] float operator()(Vec2 point) const {
        const float corner = std::min(Corner, std::min(Half.x, Half.y));
        const Vec2 past = glm::abs(point - Center) - Half + corner;
        return std::min(std::max(past.x, past.y), 0.0f) + Length(glm::max(past, 0.0f)) - corner;
    }
};

// Converts points to a coordinate system that is rotated around a centre.
class Turned {
public:
    Turned(Vec2 center, float degrees)
        : middle(center), cosine(std::cos(Radians(degrees))), sine(std::sin(Radians(degrees))) {}
    [[gnu::always_inline]] Vec2 operator()(Vec2 point) const {
        const Vec2 off = point - middle;
        return {off.x * cosine + off.y * sine, off.y * cosine - off.x * sine};
    }

private:
    Vec2 middle;
    float cosine, sine;
};

class RotatedBox {
public:
    RotatedBox(Vec2 center, Vec2 half, float corner, float degrees)
        : frame(center, degrees), box{Vec2(0.0f), half, corner} {}
    [[gnu::always_inline]] float operator()(Vec2 point) const { return box(frame(point)); }

private:
    Turned frame;
    RoundRect box;
};

class RotatedEllipse {
public:
    RotatedEllipse(Vec2 center, Vec2 radii, float degrees) : frame(center, degrees), ellipse{Vec2(0.0f), radii} {}
    [[gnu::always_inline]] float operator()(Vec2 point) const { return ellipse(frame(point)); }

private:
    Turned frame;
    FineEllipse ellipse;
};

// A line with round ends.
struct Capsule {
    Vec2 From, To;
    float HalfWidth;
    [[gnu::always_inline]] float operator()(Vec2 point) const {
        const Vec2 way = To - From, off = point - From;
        const float share = Clamp01((off.x * way.x + off.y * way.y) / std::max(way.x * way.x + way.y * way.y, 0.0001f));
        return Length(off - way * share) - HalfWidth;
    }
};

// Part of a circle's line with round ends, counterclockwise from one angle to the other.
class Arc {
public:
    Arc(Vec2 center, float radius, float fromDegrees, float toDegrees, float halfWidth)
        : middle(center),
          reach(radius),
          start(fromDegrees),
          sweep(toDegrees - fromDegrees),
          half(halfWidth),
          first(EndAt(fromDegrees)),
          last(EndAt(toDegrees)) {}
    [[gnu::always_inline]] float operator()(Vec2 point) const {
        const Vec2 off = point - middle;
        const float along = std::abs(Length(off) - reach), beyond = std::min(Length(off - first), Length(off - last));
        return (Repeat(Degrees(Angle(off)) - start, 360.0f) <= sweep ? along : beyond) - half;
    }

private:
    Vec2 EndAt(float degrees) const { return reach * Vec2(std::cos(Radians(degrees)), std::sin(Radians(degrees))); }

    Vec2 middle;
    float reach, start, sweep, half;
    Vec2 first, last; // end points of the arc, relative to its centre
};

// Distance to a spiral around the origin. Pitch is the distance between two of its turns.
inline float SpiralDistance(Vec2 off, float pitch) {
    const float turns = Length(off) / pitch - (Angle(off) + Pi) / Tau;
    return std::abs(turns - FastRound(turns)) * pitch;
}

// A closed polygon. Where the outline crosses itself, overlapping areas are alternately inside and outside (even-odd
// rule).
template <std::size_t Corners> struct Polygon {
    std::array<Vec2, Corners> Points;

    explicit constexpr Polygon(const std::array<Vec2, Corners>& points) : Points(points) {}
    explicit constexpr Polygon(const Vec2 (&points)[Corners]) : Points(std::to_array(points)) {}

    [[gnu::always_inline]] float operator()(Vec2 point) const {
        return Measure(point, std::make_index_sequence<Corners>());
    }

private:
    template <std::size_t... Corner>
    [[gnu::always_inline]] float Measure(Vec2 point, std::index_sequence<Corner...>) const {
        float nearest = std::numeric_limits<float>::max(), side = 1.0f;
        (Pass(Points[Corner], Points[(Corner + 1) % Corners], point, nearest, side), ...);
        return side * std::sqrt(nearest);
    }
    // Handles one edge of a polygon: updates the squared distance, and changes the side if the edge lies to the right
    // of the point.
    [[gnu::always_inline]] static void Pass(Vec2 from, Vec2 to, Vec2 point, float& nearest, float& side) {
        const Vec2 way = to - from, off = point - from;
        const float length = std::max(way.x * way.x + way.y * way.y, 0.0001f);
        const Vec2 rest = off - way * Clamp01((off.x * way.x + off.y * way.y) / length);
        nearest = std::min(nearest, rest.x * rest.x + rest.y * rest.y);
        const bool crossed = (to.y > point.y) != (from.y > point.y) && off.x < off.y * way.x / way.y;
        side = crossed ? -side : side;
    }
};
// A star. One tip points straight up when the angle is 0.
template <std::size_t Tips> struct Star : Polygon<Tips * 2> {
    Star(Vec2 center, float outer, float inner, float degrees = 0.0f)
        : Polygon<Tips * 2>(Corners(center, outer, inner, degrees)) {}

private:
    static std::array<Vec2, Tips * 2> Corners(Vec2 center, float outer, float inner, float degrees) {
        std::array<Vec2, Tips * 2> corners;
        for (std::size_t corner = 0; corner < corners.size(); ++corner) {
            const float angle = Radians(degrees) + Pi * (0.5f + static_cast<float>(corner) / static_cast<float>(Tips));
            corners[corner] = center + (corner % 2 ? inner : outer) * Vec2(std::cos(angle), std::sin(angle));
        }
        return corners;
    }
};
using Sparkle = Star<4>;

// A heart with its tip at the bottom. It is slightly taller than its radius.
struct Heart {
    Vec2 Center;
    float Radius;
    [[gnu::always_inline]] float operator()(Vec2 point) const {
        const float scale = 0.95f / Radius;
        const Vec2 off((std::abs(point.x - Center.x)) * scale, (point.y - Center.y) * scale + 0.55f);
        if (off.x + off.y > 1.0f) return (Length(off - Vec2(0.25f, 0.75f)) - 0.35355f) / scale;
        const float side = 0.5f * std::max(off.x + off.y, 0.0f);
        const float distance = std::min(Length(off - Vec2(0, 1)), Length(off - side)) / scale;
        return off.x < off.y ? -distance : distance;
    }
};

// A shape that contains every point, for painting a whole canvas.
struct Everywhere {
    [[gnu::always_inline]] float operator()(Vec2) const { return -1.0f; }
};

// The half plane below a height.
struct Below {
    float Height;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return point.y - Height; }
};
struct Above {
    float Height;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return Height - point.y; }
};

template <Shape A, Shape B> struct Union {
    A First;
    B Second;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return std::min<float>(First(point), Second(point)); }
};
template <Shape A, Shape B> struct Intersection {
    A First;
    B Second;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return std::max<float>(First(point), Second(point)); }
};
template <Shape A, Shape B> struct Without {
    A First;
    B Second;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return std::max<float>(First(point), -Second(point)); }
};
template <Shape A, Shape B> Union<A, B> operator|(A first, B second) { return {first, second}; }
template <Shape A, Shape B> Intersection<A, B> operator&(A first, B second) { return {first, second}; }
template <Shape A, Shape B> Without<A, B> operator-(A first, B second) { return {first, second}; }

// The union of several shapes of the same type.
template <Shape A, std::size_t Count> struct Several {
    std::array<A, Count> Parts;

    [[gnu::always_inline]] float operator()(Vec2 point) const {
        return Measure(point, std::make_index_sequence<Count>());
    }

private:
    template <std::size_t... Part>
    [[gnu::always_inline]] float Measure(Vec2 point, std::index_sequence<Part...>) const {
        float nearest = std::numeric_limits<float>::max();
        ((nearest = std::min<float>(nearest, Parts[Part](point))), ...);
        return nearest;
    }
};
template <Shape A, std::same_as<A>... More> Several(A, More...) -> Several<A, 1 + sizeof...(More)>;

// Moves a shape's outline outward, or inward if By is negative.
template <Shape A> struct Grown {
    A Of;
    float By;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return Of(point) - By; }
};
// A line along a shape's outline.
template <Shape A> struct Ring {
    A Of;
    float HalfWidth;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return std::abs(Of(point)) - HalfWidth; }
};
template <Shape A> struct Moved {
    A Of;
    Vec2 By;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return Of(point - By); }
};
// Enlarges a shape, with the origin as the fixed point.
template <Shape A> struct Scaled {
    A Of;
    float Times;
    [[gnu::always_inline]] float operator()(Vec2 point) const { return Of(point / Times) * Times; }
};
template <class A> Grown(A, float) -> Grown<A>;
template <class A> Ring(A, float) -> Ring<A>;
template <class A> Moved(A, Vec2) -> Moved<A>;
template <class A> Scaled(A, float) -> Scaled<A>;

// Rises smoothly from 0 to 1 between two values. From may be larger than to.
inline float SmoothStep(float from, float to, float value) {
    const float share = Clamp01((value - from) / (to - from));
    return share * share * (3.0f - 2.0f * share);
}
} // namespace Shapes
