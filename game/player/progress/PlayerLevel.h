#pragma once

#include "engine/base/Event.h"

#include <vector>

struct ColorDef;
struct CosmeticDef;

struct LevelReward {
    int Level = 0, Damla = 0, Kristal = 0;
    std::vector<const ColorDef*> Colors;
    std::vector<const CosmeticDef*> Cosmetics;
};

// Experience points and the player's level. The level is not stored but computed from the points.
namespace PlayerLevel {
inline constexpr int MaxLevel = 60;
inline constexpr int MaxXp = 50'000'000;

int XpToNext(int level);
int LevelOf(int totalXp);
void Split(int totalXp, int& level, int& into, int& needed);
float ProgressOf(int totalXp);
int TotalXp();
int Level();
std::vector<LevelReward> AddXp(int amount);
LevelReward RewardFor(int level);
extern Event<int, int> Changed; // raised when the experience points change; passes the old and the new total
void ResetStatics();
} // namespace PlayerLevel
