/*
 * Derives the season and its day from the calendar and keeps the player's points, premium flag and
 * claimed tiers in the current profile. The queries read that progress through one check that the
 * profile is in the current season, and otherwise report no progress. AddPoints, Claim and
 * BuyPremium first run Sync, which stores the old season in the profile, pays out finished ones
 * and enters the current one. After a change the profile is persisted before `Changed` is raised.
 * Tier costs and rewards come from a season definition that is cached until the season number
 * changes.
 */
#include "game/player/progress/SeasonPass.h"

#include "engine/base/Log.h"
#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "game/player/DataFiles.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/PlayerStats.h"

#include <algorithm>
#include <fmt/format.h>

Event<> SeasonPass::Changed;

namespace {
std::optional<SeasonDef> loaded;
// The season number that was asked for, which can differ from the number inside `loaded` when a
// fallback was used. Comparing with it keeps Def from trying the missing file again on every call.
int loadedNumber = 0;

// Loads a season from the game's resources. None if there is no such file or it is damaged.
std::optional<SeasonDef> Load(int number) {
    const std::string path = fmt::format("{}/Season_{}", SeasonPass::Folder, number);
    const std::optional<std::string> text = Resources::Text(path);
    if (!text) return std::nullopt;
    Result<SeasonDef> season = Record::FromJson<SeasonDef>(*text);
    if (season) return std::move(*season);
    Log::Warning(fmt::format("[Quorbel] Sezon verisi okunamadı: {}: {}", path, season.Error()));
    return std::nullopt;
}

// A clock set before StartDay counts as day 0, so the season number never drops below 1.
int DaysIntoSeasons() { return std::max(SeasonPass::Today() - SeasonPass::StartDay, 0); }

// The profile if it has entered the current season, otherwise null.
const PlayerProfile* InThisSeason() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && profile->SeasonId == SeasonPass::Number() ? profile : nullptr;
}

struct Payout {
    std::int64_t Damla = 0, Kristal = 0;

    void Add(const RewardDef& reward) {
        switch (reward.Kind) {
        case RewardKind::Damla:
            Damla += reward.Amount;
            break;
        case RewardKind::Kristal:
            Kristal += reward.Amount;
            break;
        case RewardKind::Egg:
            Damla += reward.Id == "legend" ? 1200 : reward.Id == "rare" ? 600 : 250;
            break;
        case RewardKind::Cosmetic:
            Damla += reward.CosmeticFallbackDamla();
            break;
        // These kinds have no currency value here. Their tiers are still marked as claimed by
        // PayOut.
        case RewardKind::None:
        case RewardKind::Xp:
        case RewardKind::SeasonPoints:
            break;
        }
    }
};

// Pays the unclaimed rewards of a finished season as currency and marks them as claimed.
void PayOut(LeftSeason& left, PlayerProfile& profile) {
    const std::optional<SeasonDef> shipped = Load(left.Id);
    const SeasonDef season = shipped ? *shipped : SeasonDefaults::Create(left.Id);
    int into = 0, needed = 0;
    const int reached = season.TierOf(left.Points, into, needed);
    Payout payout;
    // Marks the tier even if its reward adds nothing. Sync runs PayOut again for the same stored
    // seasons at each later change of season, and the marks keep them from being paid twice.
    const auto fetch = [&](std::vector<int>& claimed, int tier, const RewardDef& reward) {
        if (Holds(claimed, tier)) return;
        claimed.push_back(tier);
        payout.Add(reward);
    };
    for (int tier = 1; tier <= reached; ++tier) {
        const SeasonTier& rewards = season.Tiers[static_cast<std::size_t>(tier) - 1];
        fetch(left.ClaimedFree, tier, rewards.Free);
        if (left.Premium) fetch(left.ClaimedPremium, tier, rewards.Premium);
    }
    profile.Damla = ClampedSum(profile.Damla, payout.Damla, 0, PlayerWallet::MaxBalance);
    profile.Kristal = ClampedSum(profile.Kristal, payout.Kristal, 0, PlayerWallet::MaxBalance);
    if (payout.Damla > 0 || payout.Kristal > 0)
        Log::Info(fmt::format("[Quorbel] Eski sezon ({}) alınmamış ödülleri cüzdana yazıldı: {} Damla, {} Kristal.",
                              left.Id, payout.Damla, payout.Kristal));
}

// Stores the running season in the profile. It moves the claimed lists out and leaves SeasonId as
// it is, so Enter must follow to fill these fields again.
void Leave(PlayerProfile& profile) {
    if (profile.SeasonId <= 0) return; // a new player has no season to leave
    std::vector<LeftSeason>& left = profile.LeftSeasons;
    // Keeps one entry per season. Entries are appended as seasons are left, so the front one,
    // dropped below when the list is full, was left longest ago.
    std::erase_if(left, [&](const LeftSeason& season) { return season.Id == profile.SeasonId; });
    if (left.size() >= SeasonPass::MaxLeftSeasons) left.erase(left.begin());
    left.push_back({profile.SeasonId, profile.SeasonPoints, profile.SeasonPremium, std::move(profile.SeasonClaimedFree),
                    std::move(profile.SeasonClaimedPremium)});
}

// Starts a season, or resumes one the player was in before: a wrong device clock may have moved them out of it.
void Enter(PlayerProfile& profile, int number) {
    std::vector<LeftSeason>& left = profile.LeftSeasons;
    const auto known =
        std::find_if(left.begin(), left.end(), [&](const LeftSeason& season) { return season.Id == number; });
    LeftSeason season{number};
    if (known != left.end()) {
        // The entry must be moved out before the erase, which invalidates `known`.
        season = std::move(*known);
        left.erase(known);
    }
    profile.SeasonId = number;
    profile.SeasonPoints = season.Points;
    profile.SeasonPremium = season.Premium;
    profile.SeasonClaimedFree = std::move(season.ClaimedFree);
    profile.SeasonClaimedPremium = std::move(season.ClaimedPremium);
}

const Statics::Entry reset{&SeasonPass::ResetStatics};
} // namespace

void SeasonTier::Describe(RecordFields& field) {
    field("Cost", Cost);
    field("Free", Free);
    field("Premium", Premium);
}

void SeasonDef::Describe(RecordFields& field) {
    field("Number", Number);
    field("NameKey", NameKey);
    DataFiles::Describe(field, "Theme", Theme);
    field("PremiumKristal", PremiumKristal);
    field("PremiumBonusTiers", PremiumBonusTiers);
    field("Tiers", Tiers);
}

// Adds up the costs of the first `tier` tiers; 0 or less gives 0, and a number past the last tier
// gives the total. Costs below 1 count as 1 here and in TierOf, so TierOf returns the same tier
// for this sum.
int SeasonDef::PointsToTier(int tier) const {
    int points = 0;
    for (int index = 0; index < std::min(tier, TierCount()); ++index)
        points += std::max(Tiers[static_cast<std::size_t>(index)].Cost, 1);
    return points;
}

// Subtracts tier costs until the rest is too small for the next one. With tiers of 80, 200 points
// leave 120, then 40: the result is tier 2, `into` 40 and `needed` 80.
int SeasonDef::TierOf(int points, int& into, int& needed) const {
    into = std::max(points, 0);
    int passed = 0;
    for (const SeasonTier& tier : Tiers) {
        needed = std::max(tier.Cost, 1);
        if (into < needed) return passed;
        into -= needed;
        ++passed;
    }
    // All tiers are passed. Surplus points are dropped and both outputs are 0, so a caller must
    // not divide by `needed` here.
    into = needed = 0;
    return passed;
}

int SeasonPass::Today() { return DailyRewards::Today(); }
// Day 20779 is day 42 of season 1, and day 20780 is day 1 of season 2.
int SeasonPass::Number() { return DaysIntoSeasons() / LengthDays + 1; }
int SeasonPass::Day() { return DaysIntoSeasons() % LengthDays + 1; }

std::int64_t SeasonPass::TimeLeft() { return DailyRewards::UntilDay(StartDay + Number() * LengthDays); }

// Tries the season's own file, then that of season 1, then the built-in defaults, which also
// replace a file without tiers. The reference points into the cache, whose content is replaced
// when the season changes.
const SeasonDef& SeasonPass::Def() {
    const int number = Number();
    if (loaded && loadedNumber == number) return *loaded;
    loaded = Load(number);
    if (!loaded) loaded = Load(1);
    if (!loaded || loaded->Tiers.empty()) loaded = SeasonDefaults::Create(number);
    loadedNumber = number;
    return *loaded;
}

int SeasonPass::TierCount() { return Def().TierCount(); }
int SeasonPass::Points() { return InThisSeason() ? std::max(InThisSeason()->SeasonPoints, 0) : 0; }
bool SeasonPass::Premium() { return InThisSeason() && InThisSeason()->SeasonPremium; }
int SeasonPass::Tier() { return TierOf(Points()); }

int SeasonPass::TierOf(int points) {
    int into = 0, needed = 0;
    return Def().TierOf(points, into, needed);
}

float SeasonPass::Progress(int& into, int& needed) {
    if (Def().TierOf(Points(), into, needed) == TierCount()) {
        // TierOf gives 0 of 0 after the last tier; 1 of 1 shows a full bar and avoids a division
        // by zero.
        into = needed = 1;
        return 1;
    }
    return Clamp01(static_cast<float>(into) / static_cast<float>(needed));
}

bool SeasonPass::IsClaimed(int tier, bool premium) {
    const PlayerProfile* profile = InThisSeason();
    return profile && Holds(premium ? profile->SeasonClaimedPremium : profile->SeasonClaimedFree, tier);
}

// Tier() can't exceed the number of tiers, so a tier that passes this check also has a reward in
// RewardOf.
bool SeasonPass::CanClaim(int tier, bool premium) {
    return tier >= 1 && tier <= Tier() && (!premium || Premium()) && !IsClaimed(tier, premium);
}

int SeasonPass::ClaimableCount() {
    int count = 0;
    const int reached = Tier();
    for (int tier = 1; tier <= reached; ++tier) count += CanClaim(tier, false) + CanClaim(tier, true);
    return count;
}

RewardDef SeasonPass::RewardOf(int tier, bool premium) {
    if (tier < 1 || tier > TierCount()) return {};
    const SeasonTier& rewards = Def().Tiers[static_cast<std::size_t>(tier) - 1];
    return premium ? rewards.Premium : rewards.Free;
}

void SeasonPass::Sync() {
    PlayerProfile* profile = GuestAccount::Current();
    const int number = Number();
    if (!profile || profile->SeasonId == number) return;
    // Leave comes first so that the season just left is already in the list and is paid in the
    // loop below.
    Leave(*profile);
    // A season with a higher number isn't over: the clock was ahead when the player was in it. It is paid once its time
    // has passed, even if the player never returned to it.
    for (LeftSeason& left : profile->LeftSeasons)
        if (left.Id < number) PayOut(left, *profile);
    Enter(*profile, number);
    GuestAccount::Persist();
    Changed();
}

// Returns how many tiers were gained. With tiers of 80, going from 70 to 170 points returns 2.
int SeasonPass::AddPoints(int amount) {
    Sync();
    PlayerProfile* profile = GuestAccount::Current();
    if (amount <= 0 || !profile) return 0;
    // Must be read after Sync, otherwise the tiers of two different seasons would be compared.
    const int before = Tier();
    profile->SeasonPoints = ClampedSum(Points(), amount, 0, MaxPoints);
    const int gained = Tier() - before;
    GuestAccount::Persist();
    Changed();
    return gained;
}

std::optional<RewardDef::Granted> SeasonPass::Claim(int tier, bool premium) {
    const GuestAccount::Batch batch;
    Sync();
    PlayerProfile* profile = GuestAccount::Current();
    // Checked after Sync, so the claim is judged by the season that is running now, not the one
    // last shown.
    if (!profile || !CanClaim(tier, premium)) return std::nullopt;
    const RewardDef reward = RewardOf(tier, premium);
    (premium ? profile->SeasonClaimedPremium : profile->SeasonClaimedFree).push_back(tier);
    GuestAccount::Persist();
    RewardDef::Granted granted = reward.Grant();
    PlayerStats::Count(Stat::Tiers);
    Changed();
    return granted;
}

bool SeasonPass::BuyPremium() {
    const GuestAccount::Batch batch;
    Sync();
    PlayerProfile* profile = GuestAccount::Current();
    // TrySpend stands last so that nothing is spent without a profile or when premium is already
    // owned.
    if (!profile || profile->SeasonPremium || !PlayerWallet::TrySpend(Price::Kristal(Def().PremiumKristal)))
        return false;
    profile->SeasonPremium = true;
    GuestAccount::Persist();
    // Lifts the player exactly to the start of the bonus tier: with tiers of 80 and 2 bonus tiers,
    // 200 points (tier 2) become 320 (tier 4). Near the end it stops at the last tier, and
    // AddPoints ignores a difference of 0 or less.
    if (Def().PremiumBonusTiers > 0) AddPoints(Def().PointsToTier(Tier() + Def().PremiumBonusTiers) - Points());
    Changed();
    return true;
}

void SeasonPass::ResetStatics() {
    Changed.Clear();
    loaded.reset();
    loadedNumber = 0;
}
