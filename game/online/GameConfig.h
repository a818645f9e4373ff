#pragma once

// Values that can be changed for all players at once, without a new version. Offline each has its default.
namespace GameConfig {
inline bool DoubleXpForced() { return false; }
inline bool DoubleXpWeekend() { return true; }
} // namespace GameConfig
