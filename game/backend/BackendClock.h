#pragma once

#include "engine/base/Clock.h"

namespace BackendClock {
// The current time as the backend's records store it: seconds since 1970, UTC.
inline std::int64_t NowUtc() { return Clock::UtcSeconds(); }

// The current time as stored in profiles and match names: 100-nanosecond ticks since the year 1.
inline std::int64_t NowTicks() {
    constexpr std::int64_t PerMillisecond = 10'000, Until1970 = 621'355'968'000'000'000;
    return Clock::UtcMilliseconds() * PerMillisecond + Until1970;
}
} // namespace BackendClock
