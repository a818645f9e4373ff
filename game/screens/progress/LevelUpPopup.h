#pragma once

class UiPopup;
struct LevelReward;

// Tells the player about a new level: its reward, and the cosmetics and colours that it unlocks.
namespace LevelUpPopup {
inline constexpr int MaxRows = 2; // unlocked items listed at most

UiPopup& Open(const LevelReward& reward); // the caller may set the popup's Closed callback
} // namespace LevelUpPopup
