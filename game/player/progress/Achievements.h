/*
 * Declares the achievement definitions, their rewards per tier, and the queries, claims and events
 * built on them. A definition names the counter it follows and three targets; a tier number
 * indexes those targets as well as the reward arrays.
 */
#pragma once

#include "engine/base/Event.h"
#include "game/player/progress/RewardDef.h"
#include "game/ui/art/PillStyle.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

enum class UiIcon;

struct AchievementDef {
    std::string Id, Stat;
    // Counter totals needed for tiers 0, 1 and 2, in rising order. They are totals since the
    // start, not amounts per tier.
    std::array<int, 3> Targets;
    UiIcon Icon;
    UiArt::PillStyle Style;

    std::string NameKey() const { return "achievement." + Id; }
    std::string DescKey() const { return "achievement." + Id + ".desc"; }
    int TierCount() const { return static_cast<int>(Targets.size()); }
};

// Long-term goals, three tiers each, claimed in order. Tiers count from 0.
namespace Achievements {
// Indexed by tier, so the first tier pays 3 Kristal, 60 Damla and 40 XP and is worth 10 points.
inline constexpr std::array<int, 3> KristalPerTier{3, 6, 12}, DamlaPerTier{60, 180, 450}, XpPerTier{40, 120, 300},
    PointsPerTier{10, 25, 50};

// Sums over one ClaimAll() call. BestTier stays -1 if nothing was claimed.
struct ClaimAllResult {
    int Tiers = 0, Achievements = 0, Kristal = 0, Damla = 0, Xp = 0, BestTier = -1;
};

const std::vector<AchievementDef>& All();
void Init();
const AchievementDef* Find(std::string_view id);
std::string Key(const AchievementDef& def, int tier);
int Value(const AchievementDef& def);
int ReachedTier(const AchievementDef& def);
bool IsClaimed(const AchievementDef& def, int tier);
int ClaimedTiers(const AchievementDef& def);
int CurrentTier(const AchievementDef& def);
int ClaimableTier(const AchievementDef& def);
bool IsComplete(const AchievementDef& def);
float Progress(const AchievementDef& def, int& value, int& target);
int ReadyTiers(const AchievementDef& def);
int ClaimableCount();
int ReadyTierCount();
int TotalPoints();
int TotalClaimedTiers();
int TotalTiers();
std::array<RewardDef, 3> RewardsOf(int tier);
int Claim(const AchievementDef& def); // returns the claimed tier, or -1
ClaimAllResult ClaimAll();
extern Event<> Changed;
// Raised with the tier just reached, before Changed.
extern Event<const AchievementDef&, int> Reached;
void ResetStatics();
} // namespace Achievements
