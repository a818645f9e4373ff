#pragma once

#include "engine/base/Clock.h"

// All times in the backend's records: seconds since 1970, UTC.
namespace BackendClock {
inline std::int64_t NowUtc() { return Clock::UtcSeconds(); }
} // namespace BackendClock
