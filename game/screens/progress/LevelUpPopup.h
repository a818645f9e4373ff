#pragma once

class UiPopup;
struct LevelReward;

// Tells the player about a new level: its reward, and the cosmetics and colours that it unlocks.
namespace LevelUpPopup {
inline constexpr int MaxRows = 2; // the popup lists at most this many unlocked items

UiPopup& Open(const LevelReward& reward); // opens the popup; the caller may set its Closed callback
} // namespace LevelUpPopup
