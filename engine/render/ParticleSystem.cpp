/*
 * Simulates particles and turns them into instances to draw. Emit appends a particle with its
 * start values, Update ages and moves the living ones and closes the gaps left by the dead, and
 * Prepare computes size, colour and rotation from each particle's age for one viewpoint. Positions
 * and velocities are therefore the only motion carried from frame to frame, along with the drift
 * of the wind. Emit refuses particles beyond the capacity, so the reserved lists do not have to
 * grow.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/base/Clock.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float EarthGravity = 9.81f;  // in units per second squared
constexpr float DampeningRate = 60.0f; // how many times per second the dampening is applied

// A random number from 0 to 1 for a particle. The game's shared random generator is not used, because effects on screen
// must not change what happens in a match.
float Chance(std::uint32_t particle, std::uint32_t which) {
    // Sets four inputs aside per particle, so that its random numbers do not overlap with the next
    // one's: particle 5 starts at 20, particle 6 at 24.
    std::uint32_t bits = particle * 4 + which;
    bits = (bits ^ (bits >> 16)) * 0x7feb352dU;
    bits = (bits ^ (bits >> 15)) * 0x846ca68bU;
    // The shift leaves 24 bits, which a float holds exactly. Their largest value is 16777215, so
    // the result reaches 1 but does not exceed it.
    return static_cast<float>((bits ^ (bits >> 16)) >> 8) / 16777215.0f;
}

// One infinite or NaN component makes the sum infinite or NaN, so a single test covers all three.
bool IsFinite(Vec3 vector) { return std::isfinite(vector.x + vector.y + vector.z); }
} // namespace

ParticleSystem::ParticleSystem(int most) : capacity(static_cast<std::size_t>(std::max(most, 0))) {
    particles.reserve(capacity);
    order.reserve(capacity);
    instances.reserve(capacity);
}

void ParticleSystem::Emit(const Emission& emission) {
    // Written as a negated comparison so that a NaN lifetime is refused too. Prepare divides by
    // the lifetime, so it must not be zero.
    if (particles.size() >= capacity || !(emission.Lifetime > 0)) return;
    // A NaN position would give Prepare a NaN distance, and std::sort needs distances that can be
    // ordered.
    if (!IsFinite(emission.Position) || !IsFinite(emission.Velocity) || !std::isfinite(emission.Size)) return;
    const std::uint32_t number = emitted++;
    const Vec3 chance(Chance(number, 0), Chance(number, 1), Chance(number, 2));
    particles.push_back({.Position = emission.Position,
                         .Velocity = emission.Velocity,
                         .Size = emission.Size,
                         .Age = 0,
                         .Lifetime = emission.Lifetime,
                         .Tint = Color32(emission.Tint),
                         .Rotation = Euler(emission.Rotation),
                         .Spin = glm::mix(Spin.Slowest, Spin.Fastest, chance)});
}

void ParticleSystem::Clear() {
    particles.clear();
    Instances = {};
}

// Three crossing waves. They are smooth, and particles neither gather nor thin out anywhere.
Vec3 ParticleSystem::WindAt(Vec3 position) const {
    const Vec3 at = position * (Turbulence.Frequency * Pi) + static_cast<float>(scroll) * Vec3(1.0f, 1.3f, 0.7f);
    const Vec3 sine = glm::sin(at), cosine = glm::cos(at * 1.31f);
    // Each component depends only on the other two coordinates, so the flow has no sources or
    // sinks. A sine plus a cosine reaches at most 2, and the factor 0.5 brings that back to
    // Strength per axis.
    return Vec3(sine.z + cosine.y, sine.x + cosine.z, sine.y + cosine.x) * (Turbulence.Strength * 0.5f);
}

void ParticleSystem::Update() {
    if (particles.empty()) return;
    const float delta = UsesUnscaledTime ? Clock::UnscaledDelta() : Clock::Delta();
    if (delta <= 0) return;
    // The wrap does not make the wind jump. After 1000 turns, the factors 1, 1.3 and 0.7 in
    // WindAt, also when multiplied by 1.31, all give whole numbers of turns, such as 1300 or 1703.
    scroll = std::fmod(scroll + Turbulence.ScrollSpeed * Pi * delta, 1000.0 * Tau);
    const Vec3 fall = Vec3(0, -EarthGravity * Gravity, 0) * delta;
    // Raising to a power makes the loss independent of the frame rate. With a dampening of 0.1, a
    // frame of 1/30 second keeps 0.9 squared, or 0.81, of the excess.
    const float keptExcess = std::pow(1 - Clamp01(Drag.Dampening), delta * DampeningRate);

    // Survivors move forward over the dead in the same list, which keeps them oldest first and
    // needs no second list.
    auto alive = particles.begin();
    for (Particle& particle : particles) {
        particle.Age += delta;
        if (particle.Age >= particle.Lifetime) continue;
        const Vec3 before = particle.Velocity;
        particle.Velocity += fall;
        if (Drag.Dampening > 0) {
            const float speed = glm::length(particle.Velocity);
            // Only the excess shrinks, and the direction stays: a speed of 10 with a limit of 4
            // and 0.81 kept becomes 4 + 6 * 0.81 = 8.86.
            if (speed > Drag.Limit) particle.Velocity *= (Drag.Limit + (speed - Drag.Limit) * keptExcess) / speed;
        }
        // The mean of the old and new velocity gives the exact path under constant gravity,
        // whatever the length of the frame.
        particle.Position += (before + particle.Velocity) * (0.5f * delta);
        // The wind moves the position and leaves the velocity alone, so it does not build up and
        // drag does not slow it.
        if (Turbulence.Strength != 0) particle.Position += WindAt(particle.Position) * delta;
        *alive++ = particle;
    }
    particles.erase(alive, particles.end());
}

void ParticleSystem::Prepare(const Viewpoint& view) {
    order.clear();
    for (std::uint32_t index = 0; index < particles.size(); ++index)
        order.push_back({glm::dot(particles[index].Position - view.Position, view.Forward), index});
    if (SortsByDistance)
        std::sort(order.begin(), order.end(), [](Place a, Place b) {
            // std::sort does not keep the order of equal elements. Comparing the index as well
            // stops particles at the same distance from swapping places between frames.
            return a.Distance != b.Distance ? a.Distance > b.Distance : a.Index < b.Index;
        });

    const float largest = LargestOnScreen * 2 * view.HalfHeight; // largest size, one unit away
    instances.clear();
    for (const Place& place : order) {
        const Particle& particle = particles[place.Index];
        const float life = particle.Age / particle.Lifetime;
        const Color tint = ColorOverLife.At(life);
        const auto shade = [](std::uint8_t start, float share) {
            // The clamp comes before the cast, because converting a float outside the byte's range
            // is undefined. Adding 0.5 rounds: 101 * 0.5 = 50.5 becomes 51.
            return static_cast<std::uint8_t>(Clamp(static_cast<float>(start) * share, 0, 255) + 0.5f);
        };
        Instance& instance = instances.emplace_back();
        instance.Position = particle.Position;
        instance.Size = particle.Size * SizeOverLife.At(life);
        // The limit grows with distance, so the size in the picture stays the same: a limit of 0.6
        // at one unit is 6 at ten units. At or behind the camera it would be zero or negative, so
        // it is not applied there.
        if (place.Distance > 0) instance.Size = std::min(instance.Size, largest * place.Distance);
        instance.Rotation = particle.Rotation;
        // The angle comes from the age and not from adding up steps, so no error accumulates. A
        // spin of zero has no axis and would divide by zero.
        if (const float rate = glm::length(particle.Spin); rate > 0)
            instance.Rotation = particle.Rotation * glm::angleAxis(rate * particle.Age, particle.Spin / rate);
        instance.Tint = {shade(particle.Tint.R, tint.R), shade(particle.Tint.G, tint.G), shade(particle.Tint.B, tint.B),
                         shade(particle.Tint.A, tint.A)};
    }
    Instances = instances;
}
