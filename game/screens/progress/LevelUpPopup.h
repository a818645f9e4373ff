#pragma once

class UiPopup;
struct LevelReward;

// The popup for a new level: it shows the reward, and the cosmetics and colours that the level unlocks.
namespace LevelUpPopup {
inline constexpr int MaxRows = 2; // the popup lists at most this many unlocked items

UiPopup& Open(const LevelReward& reward); // opens the popup; the caller may set its Closed callback
} // namespace LevelUpPopup
