/*
 * Moves a ring of springs around a creature's foot and turns it into a surface that can be
 * queried. Simulate derives target positions from the motion, then integrates outline, lean and
 * squash. TakeShape copies the result into `shown`, which the surface and height functions read.
 * Poke, Bulge and Spread change spring velocities alone, so their effect appears after the next
 * Simulate and TakeShape. Settle has to come first, because until then the whole outline sits on
 * the foot.
 */
#include "game/look/JellyBody.h"

#include "engine/base/Noise.h"
#include "game/core/Plane.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <cmath>

namespace {
// Strength and damping of the springs that hold the outline.
constexpr float Stiffness = 170, NeighbourStiffness = 60, Damping = 11;
// The stretch reaches its limit at a speed of 0.5 / 0.045, about 11 units per second. Dashing adds
// its 0.2 on top of that limit.
constexpr float StretchPerSpeed = 0.045f, MaxStretch = 0.5f, DashStretch = 0.2f;
constexpr float BackStretch = 1.4f; // stretch of a moving body's back, as a multiple of the front's
constexpr Vec2 ThinShape{1.6f, 0.55f};
constexpr float ShapeSharpness = 10; // how fast the stretch adapts, per second
constexpr float InertiaGain = 0.25f, MaxAcceleration = 120;
constexpr float LeanGain = 0.018f, LeanStiffness = 150, LeanDamping = 7;
constexpr float MaxLeanTarget = 0.4f, MaxLean = 0.6f; // limits of the body's lean, in multiples of its radius
constexpr float SquashStiffness = 230, SquashDamping = 8, LowestSquash = -0.55f, HighestSquash = 0.6f;
constexpr float Ripple = 0.02f, CheeringRipple = 0.05f, NoiseRipple = 0.09f;
constexpr float Breath = 0.025f;

using Plane::LengthSquared;

// Directions of the springs at rest, 15 degrees apart. They are built on first use and shared by
// all bodies.
const std::array<Vec2, JellyBody::SpringCount>& RestWays() {
    static const auto ways = [] {
        std::array<Vec2, JellyBody::SpringCount> made;
        for (std::size_t spring = 0; spring < made.size(); ++spring)
            made[spring] = Plane::OfAngle(Tau * static_cast<float>(spring) / JellyBody::SpringCount);
        return made;
    }();
    return ways;
}

// With a positive limit, a zero vector comes back unchanged and is never divided by its length.
Vec2 Limited(Vec2 vector, float longest) {
    const float length = glm::length(vector);
    return length > longest ? vector * (longest / length) : vector;
}

// On a unit circle of 24 points this gives a radius of 0.9999, where the plain midpoint would cut
// the corner at 0.9914.
Vec2 HalfwayOnCurve(Vec2 before, Vec2 from, Vec2 to, Vec2 after) {
    // Catmull-Rom interpolation, halfway between `from` and `to`.
    return (from + to) * 0.5625f - (before + after) * 0.0625f;
}
} // namespace

// Borrows the shared template, so a body must not be used after JellyTemplate::ResetStatics has
// freed it.
JellyBody::JellyBody() : shape(&JellyTemplate::Shared()) {}

// Storing the velocity keeps the next Simulate from reading a sudden change as a huge
// acceleration. TakeShape runs last, so the reset is visible at once.
void JellyBody::Settle(float bodyRadius, Vec2 velocity) {
    radius = bodyRadius;
    for (std::size_t spring = 0; spring < SpringCount; ++spring) offsets[spring] = RestWays()[spring] * radius;
    velocities.fill(Vec2(0.0f));
    lastVelocity = velocity;
    lean = leanSpeed = Vec2(0.0f);
    stretch = Vec2(1.0f);
    squash = squashSpeed = 0;
    heightScale = radius * shape->HeightRatio;
    TakeShape();
}

// The positions that the springs pull toward: an ellipse along the motion with small waves.
JellyBody::Outline JellyBody::Targets(const Motion& motion, float volume, float clock, float dt) {
    Vec2 goal = ThinShape, way = motion.Facing;
    if (!motion.IsThin) {
        const float speed = glm::length(motion.Velocity);
        // At very low speed the direction would be noise, so the body keeps to its facing.
        if (speed > 0.05f) way = motion.Velocity / speed;
        goal.x = 1 + std::min(speed * StretchPerSpeed, MaxStretch) + (motion.IsDashing ? DashStretch : 0);
        // Narrows the body as it lengthens, but not by the full amount: a length of 1.5 gives a
        // width of 0.74, so the area grows to 1.11. Simulate lowers the height to make up for it.
        goal.y = 1 / std::pow(goal.x, 0.75f);
    }
    way = LengthSquared(way) < 0.0001f ? Vec2(1, 0) : glm::normalize(way);
    // The smoothed stretch affects just the height. The outline aims at the goal directly, since
    // its springs already delay it.
    stretch += (goal - stretch) * UiAnim::Share(ShapeSharpness, dt);

    const Vec2 aside = Plane::Perpendicular(way);
    // A front stretch of 1.5 gives a back of 1.7, which makes a moving body trail behind. A thin
    // body stays symmetrical.
    const float back = motion.IsThin ? goal.x : (goal.x - 1) * BackStretch + 1;
    const float wave = motion.IsCelebrating ? CheeringRipple : Ripple;
    Outline targets;
    for (std::size_t spring = 0; spring < SpringCount; ++spring) {
        const auto number = static_cast<float>(spring);
        float size = 1 + wave * std::sin(0.9f * number + 2.6f * clock);
        if (motion.EdgeNoise > 0)
            size += motion.EdgeNoise * NoiseRipple * (Noise::Perlin(0.37f * number, 1.7f * clock) - 0.5f);
        const Vec2 rest = RestWays()[spring];
        // Splits the rest direction into parts along and across the motion, so that each can be
        // scaled on its own. A negative `along` marks the back half.
        const float along = glm::dot(rest, way), across = glm::dot(rest, aside);
        targets[spring] =
            (way * along * (along < 0 ? back : goal.x) + aside * across * goal.y) * (radius * volume * size);
    }
    return targets;
}

void JellyBody::Simulate(const Motion& motion, float volume, float clock, float phase, float dt) {
    radius = motion.Radius;
    // Needs a dt above zero.
    const Vec2 acceleration = (motion.Velocity - lastVelocity) / dt;
    lastVelocity = motion.Velocity;
    const Outline targets = Targets(motion, volume, clock, dt);
    // The top leans against the acceleration. The limit of 0.4 radii is reached at about 22 units
    // per second squared.
    const Vec2 leanTarget = Limited(-acceleration * LeanGain, MaxLeanTarget) * radius;
    const Vec2 inertia = Limited(acceleration, MaxAcceleration) * InertiaGain;

    // Two half steps keep the stiff springs steadier than one full step would.
    const float half = dt / 2;
    for (int step = 0; step < 2; ++step) {
        for (std::size_t spring = 0; spring < SpringCount; ++spring) {
            // Pulling toward the midpoint of both neighbours smooths out dents. The indices wrap,
            // so the outline is a closed ring.
            const Vec2 neighbours =
                (offsets[(spring + SpringCount - 1) % SpringCount] + offsets[(spring + 1) % SpringCount]) * 0.5f;
            velocities[spring] +=
                (Stiffness * (targets[spring] - offsets[spring]) + NeighbourStiffness * (neighbours - offsets[spring])
                 - Damping * velocities[spring] - inertia)
                * half;
        }
        // Offsets move in a second pass, after all velocities are known. Otherwise a spring would
        // see one neighbour already moved, and the result would depend on the order.
        for (std::size_t spring = 0; spring < SpringCount; ++spring) offsets[spring] += velocities[spring] * half;
        squashSpeed += half * (-SquashStiffness * squash - SquashDamping * squashSpeed);
        leanSpeed += ((leanTarget - lean) * LeanStiffness - leanSpeed * LeanDamping) * half;
        lean += leanSpeed * half;
        squash += squashSpeed * half;
    }
    // The clamps limit the positions but leave the speeds as they are.
    squash = Clamp(squash, LowestSquash, HighestSquash);
    lean = Limited(lean, MaxLean * radius);
    // Dividing by the root of the stretched area roughly preserves volume: an area of 1.11 lowers
    // the body by 5%. The floor of 0.3 bounds the division.
    heightScale = (1 + Breath * std::sin(2.4f * clock + phase)) * radius * shape->HeightRatio * volume * (1 + squash)
                  / std::sqrt(std::max(stretch.x * stretch.y, 0.3f));
}

// A contact at the centre has no direction and is ignored, as normalizing it would fail.
void JellyBody::Poke(Vec2 toContact, float strength) {
    if (LengthSquared(toContact) < 0.0001f) return;
    const Vec2 way = glm::normalize(toContact);
    for (std::size_t spring = 0; spring < SpringCount; ++spring) {
        const float length = glm::length(offsets[spring]);
        if (length < 0.0001f) continue;
        // Squaring concentrates the dent: a spring that faces the contact gets 1.6 times the
        // strength, one 60 degrees away gets 0.4 times.
        const float facing = glm::dot(way, offsets[spring] / length);
        velocities[spring] -= way * strength * (facing > 0 ? 1.6f * facing * facing : 0.35f * facing);
    }
}

// Expects a unit direction, since its length counts twice: a vector of length 2 would push four
// times as hard. The rest directions make the push independent of current dents.
void JellyBody::Bulge(Vec2 direction, float speed) {
    for (std::size_t spring = 0; spring < SpringCount; ++spring)
        velocities[spring] += direction * (speed * std::max(glm::dot(RestWays()[spring], direction), 0.0f));
}

void JellyBody::Spread(float speed) {
    for (std::size_t spring = 0; spring < SpringCount; ++spring) velocities[spring] += RestWays()[spring] * speed;
}

// Gives 1 right after Settle. The shown height is divided by the newest radius, so the two can
// differ in age between Simulate and TakeShape.
float JellyBody::HeightSquash() const { return shown.HeightScale / std::max(radius * shape->HeightRatio, 0.001f); }

// Doubles 24 springs to 48 rim points: even ones are the springs, odd ones lie on the curve
// between them. RimCount must therefore stay twice SpringCount.
void JellyBody::TakeShape() {
    shown.Lean = lean;
    shown.HeightScale = heightScale;
    shown.Center = Vec2(0.0f);
    for (std::size_t spring = 0; spring < SpringCount; ++spring) {
        const auto at = [&](std::size_t steps) { return offsets[(spring + steps) % SpringCount]; };
        shown.Rim[spring * 2] = at(0);
        shown.Rim[spring * 2 + 1] = HalfwayOnCurve(at(SpringCount - 1), at(0), at(1), at(2));
        shown.Center += shown.Rim[spring * 2] + shown.Rim[spring * 2 + 1];
    }
    shown.Center /= static_cast<float>(shown.Rim.size());
}

// The azimuth must not be negative. Past the last point it wraps: 47.5 mixes points 47 and 0, and
// 48 is point 0 again.
Vec2 JellyBody::RimAt(float azimuth) const {
    const auto before = static_cast<std::size_t>(azimuth);
    return glm::mix(shown.Rim[before % shown.Rim.size()], shown.Rim[(before + 1) % shown.Rim.size()],
                    azimuth - static_cast<float>(before));
}

// The span must not be longer than the template's points. Lean grows with the square of the
// height, so the foot stays planted and a point halfway up moves by a quarter of it.
void JellyBody::WritePoints(std::span<Vec3> into) const {
    constexpr float ToTop = 1 / JellyTemplate::TopHeight;
    for (std::size_t index = 0; index < into.size(); ++index) {
        const JellyTemplate::Point& point = shape->Points[index];
        const float rise = point.Height * ToTop;
        const Vec2 place =
            shown.Center + (RimAt(point.Azimuth) - shown.Center) * point.Out + shown.Lean * (rise * rise);
        into[index] = Vec3(place.x, shown.HeightScale * point.Height, place.y);
    }
}

Vec3 JellyBody::SurfacePoint(float azimuth, float latitude) const {
    // Staying just below the top ring keeps `below + 1` a valid index.
    const float turn = azimuth / Tau, ring = Clamp(latitude, 0, TopRing - 0.001f);
    const auto below = static_cast<std::size_t>(ring);
    const float share = ring - static_cast<float>(below);
    const float out = Lerp(shape->Profile[below], shape->Profile[below + 1], share);
    const float height = Lerp(JellyTemplate::RingHeights[below], JellyTemplate::RingHeights[below + 1], share);
    const float rise = height / JellyTemplate::TopHeight;
    // Any angle is wrapped into one turn first: -Pi / 2 becomes 0.75 of a turn, or rim point 36.
    const Vec2 edge = RimAt(Clamp01(turn - std::floor(turn)) * JellyTemplate::RimCount);
    const Vec2 place = shown.Center + (edge - shown.Center) * out + shown.Lean * (rise * rise);
    return {place.x, height * shown.HeightScale, place.y};
}

void JellyBody::SurfaceFrame(float azimuth, float latitude, Vec3& position, Vec3& normal) const {
    constexpr float Aside = 0.06f, Above = 0.2f;
    position = SurfacePoint(azimuth, latitude);
    // Differences between points on either side give two tangents, whose cross product is the
    // normal. This way it follows dents and lean.
    const Vec3 across = SurfacePoint(azimuth + Aside, latitude) - SurfacePoint(azimuth - Aside, latitude);
    const Vec3 upward = SurfacePoint(azimuth, latitude + Above) - SurfacePoint(azimuth, latitude - Above);
    normal = glm::cross(upward, across);
    // Where the tangents vanish or are parallel, there is no usable normal, so it points up.
    normal = glm::dot(normal, normal) < 1e-8f ? Up : Normalized(normal);
    // Turns the normal away from the body's axis at half the point's height, in case deformation
    // has flipped it.
    if (glm::dot(normal, position - Vec3(shown.Center.x, 0.5f * position.y, shown.Center.y)) < 0) normal = -normal;
}
