/*
 * Derives the level from the total experience points and pays for the levels a player reaches.
 * Split holds the conversion that the level and progress functions rely on, so the thresholds
 * exist in one place. AddXp is where points enter the profile: it compares the level before and
 * after, and pays a reward for each level passed.
 */
#include "game/player/progress/PlayerLevel.h"

#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"

#include <algorithm>

Event<int, int> PlayerLevel::Changed;

namespace {
const Statics::Entry reset{&PlayerLevel::ResetStatics};
}

// Level 1 takes 100 points, level 2 takes 140, and each further level 40 more. The result is at
// least 100, so ProgressOf can divide by it.
int PlayerLevel::XpToNext(int level) { return 40 * std::max(level, 1) + 60; }

int PlayerLevel::LevelOf(int totalXp) {
    int level = 0, into = 0, needed = 0;
    Split(totalXp, level, into, needed);
    return level;
}

// Subtracts the cost of one level after another. A total of 250 pays 100 and 140, which leaves
// level 3 with 10 of 180 points.
void PlayerLevel::Split(int totalXp, int& level, int& into, int& needed) {
    level = 1;
    into = std::max(totalXp, 0);
    while (level < MaxLevel && into >= XpToNext(level)) into -= XpToNext(level++);
    needed = XpToNext(level);
    into = std::min(into, needed); // at the highest level, more experience doesn't overfill the progress bar
}

float PlayerLevel::ProgressOf(int totalXp) {
    int level = 0, into = 0, needed = 0;
    Split(totalXp, level, into, needed);
    return Clamp01(static_cast<float>(into) / static_cast<float>(needed));
}

int PlayerLevel::TotalXp() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile ? profile->Xp : 0;
}

int PlayerLevel::Level() { return LevelOf(TotalXp()); }

LevelReward PlayerLevel::RewardFor(int level) {
    // Level 5 pays 50 + 125 = 175 Damla and 10 Kristal; the Kristal comes only at multiples of
    // five.
    LevelReward reward{level, 50 + 25 * level, level % 5 == 0 ? 10 : 0, {}, PlayerCosmetics::UnlocksAt(level)};
    for (const ColorDef& color : SkinCatalog::Colors())
        if (color.UnlockLevel == level) reward.Colors.push_back(&color);
    return reward;
}

std::vector<LevelReward> PlayerLevel::AddXp(int amount) {
    std::vector<LevelReward> rewards;
    PlayerProfile* profile = GuestAccount::Current();
    if (amount <= 0 || !profile) return rewards;

    const GuestAccount::Batch batch;
    const int before = profile->Xp;
    const int after = ClampedSum(before, amount, 0, MaxXp);
    profile->Xp = after;
    const int newLevel = LevelOf(after);
    // Starts one above the old level, so a gain that jumps from level 3 to 5 collects the rewards
    // of 4 and 5.
    for (int level = LevelOf(before) + 1; level <= newLevel; ++level) rewards.push_back(RewardFor(level));
    GuestAccount::Persist();
    // Listeners are called when the new total is stored but the level currency is not yet in the
    // wallet.
    Changed(before, after);
    for (const LevelReward& reward : rewards) {
        PlayerWallet::Add(Currency::Damla, reward.Damla);
        PlayerWallet::Add(Currency::Kristal, reward.Kristal);
    }
    if (!rewards.empty()) PlayerCosmetics::GrantLevelRewards(newLevel);
    return rewards;
}

void PlayerLevel::ResetStatics() { Changed.Clear(); }
