#pragma once

#include "engine/base/Clock.h"

namespace BackendClock {
// All times in the backend's records: seconds since 1970, UTC.
inline std::int64_t NowUtc() { return Clock::UtcSeconds(); }

// Profiles and the names of matches count finer: in ten-millionths of a second since the year 1.
inline std::int64_t NowTicks() {
    constexpr std::int64_t PerMillisecond = 10'000, Until1970 = 621'355'968'000'000'000;
    return Clock::UtcMilliseconds() * PerMillisecond + Until1970;
}
} // namespace BackendClock
