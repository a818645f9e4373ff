#pragma once

#include "engine/base/Math.h"

#include <array>
#include <cstdint>

// The game's shared random numbers. Every run differs until Seed is called; a seed gives the same numbers everywhere.
namespace Random {
void Seed(std::uint32_t seed);

float Value();                     // a random number from 0 to 1, both included
float Range(float from, float to); // a random number in this range, both ends included
int Range(int from, int below);
inline bool Chance(float share) { return Value() < share; }

Vec2 InCircle(); // a random point inside the circle of radius 1
Vec3 InSphere();
Vec3 OnSphere();

void ResetStatics();
} // namespace Random

// A random generator whose exact sequence must never change: it lays out arenas, paints skins and rolls challenges.
class SeededRandom {
public:
    explicit SeededRandom(int seed);

    int Next(); // a random number from 0 to 2147483646
    int Next(int below);
    int Next(int from, int below);
    double NextDouble(); // a random number from 0, always below 1

private:
    std::array<int, 56> table{}; // the generator's state; entry 0 is never used
    std::size_t first = 0, second = 21;
};
