/*
 * Steps a displayed whole number toward a target at a speed that is set when the count starts. A
 * new live value is picked up only after the current count has ended and while nothing is held.
 */
#include "game/screens/rewards/CountUp.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <cstdlib>

void CountUp::Hold(int value) {
    shown = target = value;
    speed = 0;
    holding = true;
}

void CountUp::Run(int from, int to, float seconds) {
    constexpr float Slowest = 20, Shortest = 0.2f;
    holding = false;
    shown = from;
    target = to;
    speed = std::max(Slowest, static_cast<float>(std::abs(to - from)) / std::max(Shortest, seconds));
}

bool CountUp::Jump(int value) {
    if (holding) return false;
    shown = target = value;
    speed = 0;
    return true;
}

bool CountUp::Step(int live, float dt) {
    // Speed of a count that wasn't started with Run: the minimum, and a factor for the difference.
    constexpr float Slowest = 60, PerUnit = 2;
    if (shown == target) speed = 0;
    if (!holding && speed <= 0 && live != target) {
        target = live;
        speed = std::max(Slowest, PerUnit * static_cast<float>(std::abs(live - shown)));
    }
    if (shown == target) return false;
    // Moves at least one unit, since 60 units a second over 0.005 s is 0.3 and would round to no
    // movement.
    const int step = std::max(1, RoundToInt(dt * speed));
    shown = shown < target ? std::min(shown + step, target) : std::max(shown - step, target);
    return true;
}
