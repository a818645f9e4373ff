/*
 * Fills the current guest profile with invented progress. Seed writes the plain totals itself,
 * then has four helpers set the collection, the outfit, the people met and the season. Their
 * values come mostly from the fixed tables at the top, and the game's own Repair functions run
 * over much of the result. Stats are counted before the challenges are set, and the profile is
 * saved before the change of look is announced.
 */
#include "game/devtools/DemoProfile.h"

#include "engine/base/Hash.h"
#include "engine/base/Math.h"
#include "game/core/BotRoster.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr struct {
    const char* Class;
    // Levels left out are zero: {1, 1} means one copy on each of the first two levels and none on
    // the other three.
    std::array<int, 5> Copies; // norbles owned on each level
    bool Variant, Seen;
} Creatures[] = {{"jelly", {3}, false, true},
                 {"chrome", {1, 1}, true, true},
                 {"lava", {1}, false, false},
                 {"galaxy", {0, 0, 0, 1}, false, true}};

constexpr const char* Wardrobe[] = {"hat.top_hat", "hat.cap",    "acc.sunglasses",
                                    "eyes.cat",    "mouth.grin", "skin.stripes"};

constexpr std::pair<std::string_view, int> Counted[] = {
    {Stat::Dashes, 140},    {Stat::Drops, 320},    {Stat::GoldenDrops, 6}, {Stat::Knockouts, 12},
    {Stat::Abilities, 60},  {Stat::Goals, 4},      {Stat::Top3, 7},        {Stat::Outfits, 9},
    {Stat::DailyClaims, 4}, {Stat::Challenges, 6}, {Stat::Tiers, 3}};

void GiveCreatures(PlayerProfile& profile) {
    for (const auto& creature : Creatures) {
        NorbleEntry& entry = NorbleCollection::GetOrAdd(profile, creature.Class);
        // Replaces the counts instead of adding to them, so seeding twice gives the same numbers.
        entry.Counts.assign(creature.Copies.begin(), creature.Copies.end());
        entry.Variant = creature.Variant;
        entry.Seen = creature.Seen;
    }
    NorbleCollection::Repair(profile);
    profile.Style = "galaxy";
}

void Dress(PlayerProfile& profile) {
    // Adds only what is missing, so items already owned stay and none is added twice. Whatever is
    // worn below has to be in this list.
    for (const char* item : Wardrobe)
        if (std::ranges::find(profile.Cosmetics, item) == profile.Cosmetics.end()) profile.Cosmetics.emplace_back(item);
    profile.NewCosmetics = {"acc.sunglasses", "skin.stripes"};
    profile.Hat = "hat.top_hat";
    profile.Eyes = "eyes.cat";
    profile.Mouth = "mouth.grin";
    profile.Accessory.clear();
    profile.Skin.clear();
    PlayerCosmetics::Repair(profile);
}

void MeetOthers(PlayerProfile& profile) {
    constexpr std::size_t Opponents = 5;
    const auto& roster = BotRoster::All();
    profile.Recent.clear();
    // first() requires a roster of at least five bots.
    for (const BotProfile& bot : std::span(roster).first(Opponents))
        profile.Recent.push_back({bot.NameKey, bot.Style, bot.Color});
    // A player who has friends keeps them; only an empty list gets the two pending entries.
    if (!profile.Friends.empty()) return;
    const BotProfile& bot = roster[1];
    // The code is FR and six hex digits. A short hash is padded (1A2B gives FR001A2B) and a long
    // one is cut (12345678 gives FR123456).
    profile.Friends = {{.NameKey = bot.NameKey,
                        .Code = "FR" + fmt::format("{:06X}", Hash::Fnv(bot.NameKey)).substr(0, 6),
                        .Style = bot.Style,
                        .Color = bot.Color,
                        .Pending = true,
                        .AddedUtc = GuestAccount::Now()},
                       {.Name = "Norble #K7QM",
                        .Code = "A4ZH6BG3",
                        .Style = "jelly",
                        .Color = SkinCatalog::Colors()[2].Id,
                        .Pending = true,
                        .AddedUtc = GuestAccount::Now()}};
}

// Sets the first challenges to these shares of their targets, and all others to zero.
void Advance(ChallengePeriod period, std::array<float, 2> shares) {
    for (std::size_t index = 0; ChallengeState & challenge : Challenges::Of(period)) {
        const float share = index < shares.size() ? shares[index] : 0;
        const float progress = share * static_cast<float>(challenge.Target);
        // Daily progress is cut down to a whole number and weekly progress is rounded: half of a
        // daily target of 5 is 2.5 and becomes 2, a quarter of a weekly target of 7 is 1.75 and
        // becomes 2.
        challenge.Progress = period == ChallengePeriod::Daily ? static_cast<int>(progress) : RoundToInt(progress);
        challenge.Claimed = false;
        ++index;
    }
}

void Progress(PlayerProfile& profile) {
    constexpr int Tier = 5, PointsBeyond = 48;
    Progression::Init();
    SeasonPass::Sync();
    Challenges::Sync();
    // If tier 5 took 500 points, this would give 548. With tiers 1 to 3 claimed below, the free
    // rewards of tiers 4 and 5 are still open.
    profile.SeasonPoints = SeasonPass::Def().PointsToTier(Tier) + PointsBeyond;
    profile.SeasonPremium = false;
    profile.SeasonClaimedFree = {1, 2, 3};
    profile.SeasonClaimedPremium.clear();
    profile.Kristal = 520;
    profile.Stats.clear();
    PlayerStats::Repair(profile);
    for (const auto& [stat, amount] : Counted) Progression::Count(stat, amount);
    // Has to follow the counting above, so that these shares stand even if counting moves a
    // challenge.
    Advance(ChallengePeriod::Daily, {1, 0.5f});
    Advance(ChallengePeriod::Weekly, {0.6f, 0.25f});
    profile.AchievementsClaimed = {"wins:0"};
    profile.RerollDay = profile.DailyBonusDay = 0;
    PlayerStats::Flush();
}
} // namespace

void DemoProfile::Seed() {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return;
    // Lives until the function returns, so it spans every change below and the final Persist.
    const GuestAccount::Batch batch;
    profile->Wins = 3;
    profile->Damla = 1250;
    profile->Xp = 330;
    profile->Matches = 14;
    profile->WeekWins = 2;
    // Ties the two weekly wins above to the current week.
    profile->WeekId = MatchRewards::CurrentWeek();
    profile->ChestDay = 0;
    GiveCreatures(*profile);
    Dress(*profile);
    MeetOthers(*profile);
    Progress(*profile);
    GuestAccount::Persist();
    PlayerLook::NotifyChanged(); // the home screen is already built
}
