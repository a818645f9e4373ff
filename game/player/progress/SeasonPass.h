#pragma once

#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "game/player/progress/RewardDef.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class RecordFields;

struct SeasonTier {
    int Cost = 80; // season points from the previous tier to this one; values below 1 count as 1
    RewardDef Free, Premium;

    void Describe(RecordFields& field);
};

struct SeasonDef {
    int Number = 1;
    std::string NameKey = "season.1.name";
    Color Theme{0.62f, 0.32f, 1};
    int PremiumKristal = 380, PremiumBonusTiers = 2;
    std::vector<SeasonTier> Tiers;

    int TierCount() const { return static_cast<int>(Tiers.size()); }
    int PointsToTier(int tier) const;
    int TotalPoints() const { return PointsToTier(TierCount()); }
    int TierOf(int points, int& into, int& needed) const;
    void Describe(RecordFields& field);
};

// The season pass: a season lasts 42 days, and each tier has a free and a premium reward. Tiers count from 1.
namespace SeasonPass {
inline constexpr int LengthDays = 42;
inline constexpr int StartDay = 20738; // first day of the first season: Monday, 12 October 2026
inline constexpr int MaxPoints = 10'000'000;
inline constexpr std::size_t MaxLeftSeasons = 8; // how many past seasons the profile remembers
inline constexpr std::string_view Folder = "Quorbel/Progression";

int Number();
int Day();
std::int64_t TimeLeft(); // seconds until the season ends
int Today();
const SeasonDef& Def();
int TierCount();
int Points();
bool Premium();
int Tier();
int TierOf(int points);
float Progress(int& into, int& needed);
bool IsClaimed(int tier, bool premium);
bool CanClaim(int tier, bool premium);
int ClaimableCount();
RewardDef RewardOf(int tier, bool premium);
void Sync();
int AddPoints(int amount);
std::optional<RewardDef::Granted> Claim(int tier, bool premium);
bool BuyPremium();
extern Event<> Changed;
void ResetStatics();
} // namespace SeasonPass

namespace SeasonDefaults {
inline constexpr int TierCount = 30;
SeasonDef Create(int number);
std::vector<SeasonTier> CreateTiers();
} // namespace SeasonDefaults
