/*
 * Rolls daily and weekly challenge lists for the current profile, advances them as counters change
 * and pays their rewards. The lists live in the profile, and Sync replaces them when the day or
 * week number changes. After Init, a counter change reaches OnStat, which syncs first, then
 * advances both lists and saves. Callers take a list from Of and hand a pointer to one of its
 * elements to Claim or Reroll. A later Sync can make that pointer stale, so both check its address
 * before reading it.
 */
#include "game/player/progress/Challenges.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

#include <algorithm>

Event<> Challenges::Changed;

namespace {
bool isListening = false;
std::vector<ChallengeState> completed; // challenges finished since the last TakeCompleted()

// A hash that is the same on every device, so a player gets the same challenges everywhere.
std::uint32_t StableHash(std::string_view text) {
    // The hash runs over UTF-16 units in unsigned arithmetic, which wraps on overflow. "a" gives
    // 23 * 31 + 97 = 810. Changing a constant here changes which challenges players are dealt.
    if (text.empty()) return 17;
    std::uint32_t hash = 23;
    for (const char16_t unit : Unicode::Units(text)) hash = hash * 31 + unit;
    return hash;
}

// True if the counter belongs to one game mode, as with the matches played in Sumo.
bool IsPerMode(const ChallengeDef& def) { return Stat::ModeOf(def.Stat).has_value(); }
ChallengeState Fresh(const ChallengeDef& def, int target) { return {def.Id, target, 0, false}; }

// Removes a random candidate and returns it. The list must not be empty. The reference stays valid
// after the erase because the list holds pointers to definitions that live in the pool.
const ChallengeDef& Draw(std::vector<const ChallengeDef*>& candidates, SeededRandom& random) {
    const auto drawn = candidates.begin() + random.Next(static_cast<int>(candidates.size()));
    const ChallengeDef& def = **drawn;
    candidates.erase(drawn);
    return def;
}

// The same period, turn and profile id give the same list again. Candidates are taken in pool
// order, so reordering the pool changes the result too.
std::vector<ChallengeState> Roll(ChallengePeriod period, int turn, const PlayerProfile& profile) {
    const bool isWeekly = period == ChallengePeriod::Weekly;
    const auto targetOf = [&](const ChallengeDef& def) { return isWeekly ? def.WeeklyTarget : def.DailyTarget; };
    // The two factors keep a day and a week with the same number from sharing a seed: turn 2 gives
    // 15,838 for a day and 209,458 for a week. The product is unsigned, so it may wrap.
    const std::uint32_t seed = (isWeekly ? 104'729u : 7'919u) * static_cast<std::uint32_t>(turn);
    SeededRandom random(static_cast<int>(seed ^ StableHash(profile.Id)));

    std::vector<const ChallengeDef*> candidates;
    for (const ChallengeDef& def : Challenges::Pool())
        if (targetOf(def) > 0) candidates.push_back(&def);
    std::vector<ChallengeState> rolled;
    bool hasPerMode = false;
    while (rolled.size() < Challenges::PerPeriod && !candidates.empty()) {
        const ChallengeDef& def = Draw(candidates, random);
        // Allows one challenge tied to a game mode per list. The first one drawn sets the flag and
        // stays; later ones are dropped, and they are already gone from the candidates, so the
        // loop still ends. Other challenges never touch the flag.
        if (IsPerMode(def) && std::exchange(hasPerMode, true)) continue;
        rolled.push_back(Fresh(def, targetOf(def)));
    }

    // At least one daily challenge must be reachable by just playing matches.
    const bool isPlayable = std::any_of(rolled.begin(), rolled.end(), [](const ChallengeState& state) {
        return state.Id == "matches" || state.Id == "sumo";
    });
    const ChallengeDef* const matches = Challenges::Find("matches");
    // This can't create a duplicate, since the list holds no "matches" when this branch runs. The
    // pool must keep an entry with that id, because the pointer is used without a check.
    if (!isWeekly && !isPlayable && !rolled.empty()) rolled.front() = Fresh(*matches, matches->DailyTarget);
    return rolled;
}

// Advances the challenges that follow this counter and tells whether any did. More than one in a
// list may match.
bool Apply(std::vector<ChallengeState>& states, std::string_view key, int amount) {
    bool isAdvanced = false;
    for (ChallengeState& state : states) {
        const ChallengeDef* def = Challenges::Find(state.Id);
        // Finished challenges are skipped, so each one enters `completed` once, at the step that
        // finishes it.
        if (!def || def->Stat != key || state.Done()) continue;
        // Extra progress is cut off: 2 of 3 plus 5 gives 3.
        state.Progress = ClampedSum(state.Progress, amount, 0, state.Target);
        if (state.Done()) completed.push_back(state);
        isAdvanced = true;
    }
    return isAdvanced;
}

void OnStat(std::string_view key, int amount, int) {
    PlayerProfile* profile = GuestAccount::Current();
    if (amount <= 0 || !profile) return;
    // Must come before the lists are advanced, so that progress made after midnight counts for the
    // new day.
    Challenges::Sync();
    // Both calls are stored before testing. Joined with `||`, a daily advance would skip the
    // weekly list.
    const bool daily = Apply(profile->DailyChallenges, key, amount);
    const bool weekly = Apply(profile->WeeklyChallenges, key, amount);
    if (!daily && !weekly) return;
    GuestAccount::Persist();
    Challenges::Changed();
}

void Pay(const ChallengeReward& reward) {
    PlayerWallet::Add(Currency::Damla, reward.Damla);
    PlayerWallet::Add(Currency::Kristal, reward.Kristal);
    PlayerLevel::AddXp(reward.Xp);
    SeasonPass::AddPoints(reward.Points);
}

// Compares addresses, not contents: the caller may hold a pointer from yesterday's list.
bool IsIn(const std::vector<ChallengeState>& states, const ChallengeState* state) {
    // The pointer is compared but never read, so a stale one does no harm here.
    return std::any_of(states.begin(), states.end(), [&](const ChallengeState& own) { return &own == state; });
}

const Statics::Entry reset{&Challenges::ResetStatics};
} // namespace

const std::vector<ChallengeDef>& Challenges::Pool() {
    using namespace UiArt;
    const auto key = [](std::string_view stat) { return std::string(stat); };
    const auto matchesIn = &Stat::MatchesIn;
    // The numbers are the daily and the weekly target. "tournaments" with 0 and 2 is offered
    // weekly only. Saved challenges find their definition by id, so Repair() removes those whose
    // id has been renamed or dropped.
    static const std::vector<ChallengeDef> pool{
        {"matches", key(Stat::Matches), 3, 20, UiIcon::Play, Purple},
        {"wins", key(Stat::Wins), 1, 5, UiIcon::Crown, Gold},
        {"top3", key(Stat::Top3), 2, 10, UiIcon::Trophy, Gold},
        {"drops", key(Stat::Drops), 40, 200, UiIcon::Drop, Blue},
        {"golden", key(Stat::GoldenDrops), 2, 10, UiIcon::Drop, Gold},
        {"goals", key(Stat::Goals), 2, 8, UiIcon::Target, Green},
        {"dashes", key(Stat::Dashes), 30, 150, UiIcon::Bolt, Orange},
        {"abilities", key(Stat::Abilities), 10, 50, UiIcon::Sparkle, Pink},
        {"knockouts", key(Stat::Knockouts), 3, 15, UiIcon::RoleStriker, Red},
        {"sumo", matchesIn(GameModeKind::Sumo), 2, 6, UiIcon::Norble, Purple},
        {"race", matchesIn(GameModeKind::Race), 1, 4, UiIcon::RoleAgile, Teal},
        {"hotpotato", matchesIn(GameModeKind::HotPotato), 1, 4, UiIcon::Alert, Orange},
        {"koth", matchesIn(GameModeKind::KingOfHill), 1, 4, UiIcon::Crown, Gold},
        {"hexfall", matchesIn(GameModeKind::HexFall), 1, 4, UiIcon::Pattern, Pink},
        {"soccer", matchesIn(GameModeKind::Soccer), 1, 4, UiIcon::Target, Green},
        {"drops_mode", matchesIn(GameModeKind::DropGrab), 1, 4, UiIcon::Drop, Blue},
        {"potato_pass", key(Stat::PotatoPass), 4, 20, UiIcon::Alert, Red},
        {"potato_survive", key(Stat::PotatoSurvive), 1, 4, UiIcon::RoleHeavy, Mint},
        {"race_finish", key(Stat::RaceFinish), 1, 5, UiIcon::RoleAgile, Teal},
        {"koth_points", key(Stat::KothPoints), 30, 150, UiIcon::Crown, Gold},
        {"hex_survive", key(Stat::HexSurvive), 1, 4, UiIcon::Pattern, Pink},
        {"rounds", key(Stat::Rounds), 2, 8, UiIcon::Trophy, Orange},
        {"tournaments", key(Stat::Tournaments), 0, 2, UiIcon::Trophy, Gold},
        {"podiums", key(Stat::Podiums), 0, 1, UiIcon::Trophy, Gold},
        {"chest", key(Stat::Chests), 1, 5, UiIcon::Gift, Pink},
        {"hatch", key(Stat::Hatches), 0, 2, UiIcon::Egg, Mint},
        {"merge", key(Stat::Merges), 0, 1, UiIcon::Merge, Purple},
        {"outfit", key(Stat::Outfits), 1, 5, UiIcon::Hanger, Red},
        {"daily", key(Stat::DailyClaims), 0, 5, UiIcon::Calendar, Teal},
    };
    return pool;
}

void Challenges::Init() {
    if (isListening) return;
    isListening = true;
    PlayerStats::Changed.Add(OnStat);
}

// Brings the lists up to date and does nothing when they already are. Other methods call it before
// reading, so it can replace list contents in the middle of a caller's work.
void Challenges::Sync() {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return;
    const int today = Today(), week = ThisWeek();
    // An empty list counts as outdated as well, for instance after Repair() has removed every
    // entry. Rolling again on the same day draws from the same seed.
    const bool isNewDay = profile->ChallengeDay != today || profile->DailyChallenges.empty();
    const bool isNewWeek = profile->ChallengeWeek != week || profile->WeeklyChallenges.empty();
    if (isNewDay) {
        profile->ChallengeDay = today;
        profile->DailyChallenges = Roll(ChallengePeriod::Daily, today, *profile);
        // Makes the free swap available again along with the new list.
        profile->RerollDay = 0;
    }
    if (isNewWeek) {
        profile->ChallengeWeek = week;
        profile->WeeklyChallenges = Roll(ChallengePeriod::Weekly, week, *profile);
    }
    if (!isNewDay && !isNewWeek) return;
    GuestAccount::Persist();
    // The day, week and lists are already set here, so a listener that calls Sync() again returns
    // early instead of recursing.
    Changed();
}

std::vector<ChallengeState>& Challenges::Of(ChallengePeriod period) {
    Sync();
    if (PlayerProfile* profile = GuestAccount::Current())
        return period == ChallengePeriod::Daily ? profile->DailyChallenges : profile->WeeklyChallenges;
    static std::vector<ChallengeState> none;
    none.clear();
    return none;
}

const ChallengeDef* Challenges::Find(std::string_view id) { return FindById(Pool(), id); }

ChallengeReward Challenges::RewardOf(ChallengePeriod period) {
    return period == ChallengePeriod::Weekly ? WeeklyReward : DailyReward;
}

// Pays a finished challenge once. On failure `reward` is left empty. There is no Sync() up front,
// because that could replace the list `state` points into.
bool Challenges::Claim(ChallengeState* state, ChallengeReward& reward) {
    reward = {};
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return false;
    const bool isDaily = IsIn(profile->DailyChallenges, state);
    // The address tests come first, so Done() and Claimed are read only when `state` really lies
    // in a current list.
    if ((!isDaily && !IsIn(profile->WeeklyChallenges, state)) || !state->Done() || state->Claimed) return false;

    const GuestAccount::Batch batch;
    // Set before paying, so a listener that reacts to the payment can't claim the same challenge
    // again.
    state->Claimed = true;
    reward = RewardOf(isDaily ? ChallengePeriod::Daily : ChallengePeriod::Weekly);
    Pay(reward);
    PlayerStats::Count(Stat::Challenges); // may start a new day and replace the lists: don't use `state` after this
    GuestAccount::Persist();
    Changed();
    return true;
}

int Challenges::ClaimableCount() {
    Sync();
    const PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return 0;
    // A ready daily bonus counts as one more claimable item: two finished challenges plus the
    // bonus give 3.
    int count = DailyBonusReady();
    for (const auto* states : {&profile->DailyChallenges, &profile->WeeklyChallenges})
        for (const ChallengeState& state : *states) count += state.Done() && !state.Claimed;
    return count;
}

int Challenges::DailyClaimedCount() {
    Sync(); // drops yesterday's challenges after midnight
    const PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return 0;
    const std::vector<ChallengeState>& states = profile->DailyChallenges;
    return static_cast<int>(
        std::count_if(states.begin(), states.end(), [](const ChallengeState& state) { return state.Claimed; }));
}

// Needs PerPeriod claimed challenges; finished ones that are still unclaimed don't count. The
// stored day limits the bonus to one per day.
bool Challenges::DailyBonusReady() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && profile->DailyBonusDay != Today() && DailyClaimedCount() >= PerPeriod;
}

bool Challenges::DailyBonusTaken() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && profile->DailyBonusDay == Today();
}

bool Challenges::ClaimDailyBonus(ChallengeReward& reward) {
    // Filled in even when the call returns false, so the return value alone tells whether it was
    // paid. Claim() leaves its reward empty instead.
    reward = DailyBonus;
    if (!DailyBonusReady()) return false;
    const GuestAccount::Batch batch;
    // Recorded before Pay(), so the bonus already counts as taken while the rewards are added.
    GuestAccount::Current()->DailyBonusDay = Today();
    Pay(reward);
    GuestAccount::Persist();
    Changed();
    return true;
}

bool Challenges::CanReroll() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && profile->RerollDay != Today();
}

// Swaps one unfinished daily challenge for another, once per day. Weekly challenges fail the
// address test. A failed call doesn't use up the swap.
bool Challenges::Reroll(ChallengeState* state) {
    if (!CanReroll()) return false;
    PlayerProfile& profile = *GuestAccount::Current();
    std::vector<ChallengeState>& daily = profile.DailyChallenges;
    if (!IsIn(daily, state) || state->Done()) return false;

    // The challenge being replaced is left out, so one tied to a game mode may be swapped for
    // another such one while the list still holds at most one.
    const bool hasOtherPerMode = std::any_of(daily.begin(), daily.end(), [&](const ChallengeState& other) {
        const ChallengeDef* def = Find(other.Id);
        return &other != state && def && IsPerMode(*def);
    });
    std::vector<const ChallengeDef*> candidates;
    // Challenges in the list are excluded, including the one being replaced, so the result is
    // always a different one.
    for (const ChallengeDef& def : Pool())
        if (def.Daily() && !FindById(daily, def.Id) && !(hasOtherPerMode && IsPerMode(def))) candidates.push_back(&def);
    if (candidates.empty()) return false;
    // Seeded from the clock, unlike Roll(), so the outcome depends on the moment of the swap.
    SeededRandom random(
        static_cast<int>(static_cast<std::uint32_t>(Clock::UtcMilliseconds()) ^ StableHash(profile.Id)));
    // The new state overwrites the old element in place, so the caller's pointer stays valid and
    // now shows the new challenge with no progress.
    const ChallengeDef& drawn = Draw(candidates, random);
    *state = Fresh(drawn, drawn.DailyTarget);
    profile.RerollDay = Today();
    GuestAccount::Persist();
    Changed();
    return true;
}

// Hands over the list and leaves an empty one, so each completion is delivered once.
std::vector<ChallengeState> Challenges::TakeCompleted() { return std::exchange(completed, {}); }

int Challenges::Today() { return DailyRewards::Today(); }
// Day 0 was a Thursday, 1 January 1970, and adding 3 moves the week border to Monday. Sunday, day
// 3, gives 6 / 7 = 0, and Monday, day 4, gives 7 / 7 = 1.
int Challenges::ThisWeek() { return (Today() + 3) / 7; }
std::int64_t Challenges::UntilDailyReset() { return DailyRewards::UntilNext(); }

// Week w begins on day 7w - 3, the reverse of ThisWeek(). In week 0 the next one begins on day 1 *
// 7 - 3 = 4.
std::int64_t Challenges::UntilWeeklyReset() { return DailyRewards::UntilDay((ThisWeek() + 1) * 7 - 3); }

// Drops saved challenges that have no definition in the pool. If that empties a list, the next
// Sync() rolls a new one; a list that is just shorter stays until its period ends.
void Challenges::Repair(PlayerProfile& profile) {
    for (auto* states : {&profile.DailyChallenges, &profile.WeeklyChallenges})
        std::erase_if(*states, [](const ChallengeState& state) { return !Find(state.Id); });
}

void Challenges::ResetStatics() {
    Changed.Clear();
    isListening = false;
    completed.clear();
}
