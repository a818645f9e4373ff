#pragma once

#include "engine/base/Event.h"
#include "game/player/PlayerProfile.h"
#include "game/ui/art/PillStyle.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

enum class UiIcon;

enum class ChallengePeriod { Daily, Weekly };

struct ChallengeDef {
    std::string Id, Stat;
    int DailyTarget = 0, WeeklyTarget = 0; // how often to do it; 0 if not offered in that period
    UiIcon Icon{};
    UiArt::PillStyle Style;

    std::string NameKey() const { return "challenge." + Id; }
    bool Daily() const { return DailyTarget > 0; }
    bool Weekly() const { return WeeklyTarget > 0; }
};

struct ChallengeReward {
    int Points = 0, Damla = 0, Xp = 0, Kristal = 0;
    bool operator==(const ChallengeReward&) const = default;
};

// Daily and weekly challenges.
namespace Challenges {
inline constexpr ChallengeReward DailyReward{30, 40, 25, 0}, WeeklyReward{120, 160, 100, 3}, DailyBonus{20, 60, 20, 0};
inline constexpr int PerPeriod = 3;

const std::vector<ChallengeDef>& Pool();
void Init();
void Sync();
// The list stored in the profile, so changes stay. Empty if there is no profile.
std::vector<ChallengeState>& Of(ChallengePeriod period);
const ChallengeDef* Find(std::string_view id);
ChallengeReward RewardOf(ChallengePeriod period);
// `state` must point into one of the lists returned by Of().
bool Claim(ChallengeState* state, ChallengeReward& reward);
int ClaimableCount();
int DailyClaimedCount();
bool DailyBonusReady();
bool DailyBonusTaken();
bool ClaimDailyBonus(ChallengeReward& reward);
bool CanReroll();
bool Reroll(ChallengeState* state);
std::vector<ChallengeState> TakeCompleted();

int Today();
int ThisWeek(); // week number; weeks begin on Monday, 00:00 UTC
std::int64_t UntilDailyReset();
std::int64_t UntilWeeklyReset();
void Repair(PlayerProfile& profile);
extern Event<> Changed;
void ResetStatics();
} // namespace Challenges
