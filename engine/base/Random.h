#pragma once

#include "engine/base/Math.h"

#include <array>
#include <cstdint>

// The shared source of chance. Every run differs until it is seeded; one seed gives the same numbers on every device.
namespace Random {
void Seed(std::uint32_t seed);

float Value();                     // 0 to 1, both included
float Range(float from, float to); // both included
int Range(int from, int below);
inline bool Chance(float share) { return Value() < share; }

Vec2 InCircle(); // anywhere inside the circle of radius 1
Vec3 InSphere();
Vec3 OnSphere();

void ResetStatics();
} // namespace Random

// A source whose exact numbers are part of the game: they lay out arenas, paint skins and roll challenges.
class SeededRandom {
public:
    explicit SeededRandom(int seed);

    int Next(); // 0 to 2147483646
    int Next(int below);
    int Next(int from, int below);
    double NextDouble(); // below 1

private:
    std::array<int, 56> table{}; // entry 0 is never used
    std::size_t first = 0, second = 21;
};
