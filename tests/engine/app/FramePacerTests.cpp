#include "engine/app/FramePacer.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
constexpr double Interval = 1.0 / 60;

// Returns the duration of this many frames, in seconds. Each takes the given time for its work; a display interval
// other than 0 also makes it wait for the display.
double Play(int frames, double work, double display = 0) {
    FramePacer pacer;
    double now = 100;
    pacer.Rest(now, Interval);
    const double start = now;
    for (int frame = 0; frame < frames; ++frame) {
        now += work;
        if (display > 0) now = start + std::ceil((now - start) / display - 1e-6) * display;
        const double rest = pacer.Rest(now, Interval);
        if (rest > 0) now += rest + 0.0001; // sleeping takes slightly longer than asked
    }
    return now - start;
}

TEST(FramePacer, KeepsTheRateWithoutCatchingUp) {
    EXPECT_NEAR(Play(600, 0.004), 10, 0.001) << "quick frames";
    EXPECT_NEAR(Play(600, 0.020), 12, 0.001) << "slow frames";
}

TEST(FramePacer, FollowsADisplayOfAboutTheSameRate) {
    for (const double rate : {59.94, 60.0, 60.05}) EXPECT_NEAR(Play(6000, 0.004, 1 / rate), 6000 / rate, 1e-3) << rate;
    EXPECT_NEAR(Play(6000, 0.004, 1 / 144.0), 100, 0.1) << "a quicker one shows each picture longer";
}
} // namespace
