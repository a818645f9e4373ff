/*
 * Polls a condition against a real-time deadline, testing it before the first pause, so one that
 * already holds returns true at once.
 */
#include "game/devtools/selftests/Until.h"

#include "engine/base/Clock.h"

Task<bool> Until(std::function<bool()> condition, float seconds) {
    constexpr float PollSeconds = 0.1f;
    const double end = Clock::RealTime() + seconds;
    while (!condition()) {
        if (Clock::RealTime() > end) co_return false;
        co_await RealSeconds(PollSeconds);
    }
    co_return true;
}
