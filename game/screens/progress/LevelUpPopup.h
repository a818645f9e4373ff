#pragma once

class UiPopup;
struct LevelReward;

// A level was reached: what it paid, and what one can wear or be from now on.
namespace LevelUpPopup {
inline constexpr int MaxRows = 2; // of new things

UiPopup& Open(const LevelReward& reward); // its Closed is free for the caller
} // namespace LevelUpPopup
