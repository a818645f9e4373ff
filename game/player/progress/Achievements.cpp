/*
 * Compares the counters in PlayerStats with fixed targets and pays a reward for each tier the
 * player claims. Progress is worked out from the counter on every query; the profile keeps just
 * the keys of claimed tiers. After Init, a counter change runs through OnStat, which raises
 * Reached and then Changed for a newly reached tier. Claim and ClaimAll share ClaimTier, which
 * records and pays one tier, and they raise Changed once their GuestAccount batch has closed.
 */
#include "game/player/progress/Achievements.h"

#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/PlayerStats.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

#include <algorithm>
#include <fmt/format.h>

Event<> Achievements::Changed;
Event<const AchievementDef&, int> Achievements::Reached;

namespace {
constexpr int Tiers = static_cast<int>(Achievements::KristalPerTier.size());

bool isListening = false;
std::vector<std::string> announced; // tiers announced since the game started, as profile id + Key()

// There is no range check, so the tier must be 0 to 2. Callers rule out -1 and TierCount() first.
int At(const std::array<int, 3>& perTier, int tier) { return perTier[static_cast<std::size_t>(tier)]; }

// Claims the lowest open tier and returns it, or -1 if none is ready. It doesn't raise Changed;
// the caller does that after closing its batch.
int ClaimTier(const AchievementDef& def) {
    const int tier = Achievements::ClaimableTier(def);
    if (tier < 0) return -1;
    // The key is stored before the rewards are added, so whatever they set off already finds this
    // tier claimed.
    GuestAccount::Current()->AchievementsClaimed.push_back(Achievements::Key(def, tier));
    GuestAccount::Persist();
    PlayerWallet::Add(Currency::Kristal, At(Achievements::KristalPerTier, tier));
    PlayerWallet::Add(Currency::Damla, At(Achievements::DamlaPerTier, tier));
    PlayerLevel::AddXp(At(Achievements::XpPerTier, tier));
    return tier;
}

// Announces a tier when the counter reaches its target.
void OnStat(std::string_view key, int amount, int value) {
    if (amount <= 0) return;
    for (const AchievementDef& def : Achievements::All()) {
        if (def.Stat != key) continue;
        const int tier = Achievements::ClaimableTier(def);
        // `value` is the total after the change, so `value - amount` is the total before it. With
        // a target of 10, going from 9 to 10 announces the tier, while going from 10 to 11
        // doesn't. The tier tested is the lowest unclaimed one.
        if (tier < 0 || value - amount >= At(def.Targets, tier)) continue;
        // The profile id is part of the name, so a second profile on the same device still gets
        // its own announcement.
        std::string name = GuestAccount::Current()->Id + Achievements::Key(def, tier);
        if (Holds(announced, name)) continue;
        // Remembered before the events are raised, so a handler that changes the same counter
        // can't announce this tier again.
        announced.push_back(std::move(name));
        Achievements::Reached(def, tier);
        Achievements::Changed();
    }
}

const Statics::Entry reset{&Achievements::ResetStatics};
} // namespace

const std::vector<AchievementDef>& Achievements::All() {
    using namespace UiArt;
    const auto key = [](std::string_view stat) { return std::string(stat); };
    // Built on the first call and kept, so references to its entries stay valid. The ids go into
    // the claim keys saved in the profile, so renaming one makes its claimed tiers count as
    // unclaimed. Targets must rise from left to right, because ReachedTier searches down from the
    // last one.
    static const std::vector<AchievementDef> all{
        {"matches", key(Stat::Matches), {10, 50, 250}, UiIcon::Play, Purple},
        {"wins", key(Stat::Wins), {1, 10, 50}, UiIcon::Crown, Gold},
        {"top3", key(Stat::Top3), {5, 25, 100}, UiIcon::Trophy, Orange},
        {"tournaments", key(Stat::Tournaments), {1, 5, 25}, UiIcon::Trophy, Gold},
        {"podiums", key(Stat::Podiums), {1, 5, 20}, UiIcon::Medal, Gold},
        {"crowns", key(Stat::Crowns), {1, 3, 10}, UiIcon::Crown, Gold},
        {"sumo", Stat::WinsIn(GameModeKind::Sumo), {1, 5, 20}, UiIcon::Norble, Purple},
        {"drops", key(Stat::Drops), {100, 500, 2500}, UiIcon::Drop, Blue},
        {"goals", key(Stat::Goals), {3, 15, 60}, UiIcon::Target, Green},
        {"race", key(Stat::RaceFinish), {3, 15, 60}, UiIcon::RoleAgile, Teal},
        {"koth", key(Stat::KothPoints), {100, 500, 2000}, UiIcon::Crown, Orange},
        {"potato", key(Stat::PotatoPass), {10, 50, 200}, UiIcon::Alert, Red},
        {"hexfall", Stat::WinsIn(GameModeKind::HexFall), {1, 5, 20}, UiIcon::Pattern, Pink},
        {"knockouts", key(Stat::Knockouts), {5, 50, 250}, UiIcon::RoleStriker, Red},
        {"dashes", key(Stat::Dashes), {100, 1000, 5000}, UiIcon::Bolt, Orange},
        {"abilities", key(Stat::Abilities), {25, 250, 1000}, UiIcon::Sparkle, Pink},
        {"collector", key(Stat::NorblesOwned), {3, 6, 8}, UiIcon::Norble, Mint},
        {"hatcher", key(Stat::Hatches), {1, 10, 40}, UiIcon::Egg, Mint},
        {"merger", key(Stat::Merges), {1, 5, 15}, UiIcon::Merge, Purple},
        {"fashion", key(Stat::CosmeticsOwned), {5, 15, 30}, UiIcon::Hanger, Red},
        {"stylist", key(Stat::Outfits), {5, 25, 100}, UiIcon::Hat, Pink},
        {"level", key(Stat::Level), {5, 15, 30}, UiIcon::Star, Gold},
        {"loyal", key(Stat::DailyClaims), {3, 14, 50}, UiIcon::Calendar, Teal},
        {"social", key(Stat::Friends), {1, 3, 10}, UiIcon::Users, Blue},
        {"questor", key(Stat::Challenges), {5, 30, 100}, UiIcon::Target, Green},
        {"season", key(Stat::Tiers), {5, 20, 50}, UiIcon::Ticket, Purple},
    };
    return all;
}

// The flag keeps repeated calls from adding the handler twice.
void Achievements::Init() {
    if (isListening) return;
    isListening = true;
    PlayerStats::Changed.Add(OnStat);
}

const AchievementDef* Achievements::Find(std::string_view id) { return FindById(All(), id); }

// For example "wins:1" for the second tier of "wins". This text is what the profile stores.
std::string Achievements::Key(const AchievementDef& def, int tier) { return fmt::format("{}:{}", def.Id, tier); }
int Achievements::Value(const AchievementDef& def) { return PlayerStats::Get(def.Stat); }

// Searches from the highest tier down and ignores claims. With targets 1, 10 and 50, a counter of
// 12 gives tier 1, and a counter of 0 gives -1.
int Achievements::ReachedTier(const AchievementDef& def) {
    const int value = Value(def);
    int tier = def.TierCount() - 1;
    while (tier >= 0 && value < At(def.Targets, tier)) --tier;
    return tier;
}

bool Achievements::IsClaimed(const AchievementDef& def, int tier) {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && Holds(profile->AchievementsClaimed, Key(def, tier));
}

int Achievements::ClaimedTiers(const AchievementDef& def) {
    int count = 0;
    for (int tier = 0; tier < def.TierCount(); ++tier) count += IsClaimed(def, tier);
    return count;
}

// The first unclaimed tier, or TierCount() when none is left. Callers must check for that value
// before using it as an index.
int Achievements::CurrentTier(const AchievementDef& def) {
    int tier = 0;
    while (tier < def.TierCount() && IsClaimed(def, tier)) ++tier;
    return tier;
}

// Tiers are claimed in order, so this is the lowest unclaimed tier even if a higher one is
// reached. With 12 wins and nothing claimed it returns 0, not 1.
int Achievements::ClaimableTier(const AchievementDef& def) {
    if (!GuestAccount::Current()) return -1;
    const int tier = CurrentTier(def);
    return tier < def.TierCount() && Value(def) >= At(def.Targets, tier) ? tier : -1;
}

bool Achievements::IsComplete(const AchievementDef& def) { return ClaimedTiers(def) == def.TierCount(); }

// `value` is the raw counter and may exceed `target`; just the returned fraction is limited to
// 0..1. With 12 wins and two tiers claimed, it is 12 / 50 = 0.24. Once every tier is claimed, the
// last target is reported with a full bar.
float Achievements::Progress(const AchievementDef& def, int& value, int& target) {
    value = Value(def);
    const int tier = CurrentTier(def);
    if (tier == def.TierCount()) {
        target = def.Targets.back();
        return 1;
    }
    target = At(def.Targets, tier);
    return Clamp01(static_cast<float>(value) / static_cast<float>(target));
}

// Reached but unclaimed tiers. With 12 wins and nothing claimed: 1 + 1 - 0 = 2. The lower limit of
// 0 covers a counter that is below the target of a claimed tier.
int Achievements::ReadyTiers(const AchievementDef& def) { return std::max(ReachedTier(def) + 1 - CurrentTier(def), 0); }

// Counts achievements, whereas ReadyTierCount() counts tiers: one with two tiers waiting adds 1
// here and 2 there.
int Achievements::ClaimableCount() {
    return static_cast<int>(
        std::count_if(All().begin(), All().end(), [](const AchievementDef& def) { return ClaimableTier(def) >= 0; }));
}

int Achievements::ReadyTierCount() {
    int count = 0;
    for (const AchievementDef& def : All()) count += ReadyTiers(def);
    return count;
}

int Achievements::TotalPoints() {
    int points = 0;
    for (const AchievementDef& def : All())
        for (int tier = 0; tier < def.TierCount(); ++tier)
            if (IsClaimed(def, tier)) points += At(PointsPerTier, tier);
    return points;
}

int Achievements::TotalClaimedTiers() {
    int count = 0;
    for (const AchievementDef& def : All()) count += ClaimedTiers(def);
    return count;
}

int Achievements::TotalTiers() { return static_cast<int>(All().size()) * Tiers; }

std::array<RewardDef, 3> Achievements::RewardsOf(int tier) {
    tier = std::clamp(tier, 0, Tiers - 1);
    return {RewardDef::Kristal(At(KristalPerTier, tier)), RewardDef::Damla(At(DamlaPerTier, tier)),
            RewardDef::Xp(At(XpPerTier, tier))};
}

int Achievements::Claim(const AchievementDef& def) {
    int tier = -1;
    {
        // The inner scope ends the batch before Changed is raised below.
        const GuestAccount::Batch batch;
        tier = ClaimTier(def);
    }
    if (tier >= 0) Changed();
    return tier;
}

Achievements::ClaimAllResult Achievements::ClaimAll() {
    // Claiming may complete further tiers. Those are left for the next call, so count the ready ones first.
    std::vector<int> ready;
    for (const AchievementDef& def : All()) ready.push_back(ReadyTiers(def));

    ClaimAllResult result;
    {
        const GuestAccount::Batch batch;
        // `ready` runs parallel to All(), so an index means the same achievement in both.
        for (std::size_t index = 0; index < ready.size(); ++index) {
            int claimed = 0;
            // Declared outside the loop because an early break must leave the number of tiers
            // really claimed for the totals below.
            for (; claimed < ready[index]; ++claimed) {
                const int tier = ClaimTier(All()[index]);
                if (tier < 0) break;
                result.Kristal += At(KristalPerTier, tier);
                result.Damla += At(DamlaPerTier, tier);
                result.Xp += At(XpPerTier, tier);
                result.BestTier = std::max(result.BestTier, tier);
            }
            result.Tiers += claimed;
            result.Achievements += claimed > 0;
        }
    }
    if (result.Tiers > 0) Changed();
    return result;
}

// Clearing isListening lets a later Init() add the handler again.
void Achievements::ResetStatics() {
    Changed.Clear();
    Reached.Clear();
    isListening = false;
    announced.clear();
}
