/*
 * Keeps the player's creatures in the current guest profile: how many copies of each class they
 * own at each level, and what they hatch, buy, merge and wear. Copies come in through AddCopy at
 * level 1, and Merge trades several of one level for one of the next. The level of a creature
 * isn't stored but read from its counts by LevelIn. Changes made during play save the profile and
 * then raise Changed, while MigrateStyles and Repair only edit the profile they are given.
 */
#include "game/player/norbles/NorbleCollection.h"

#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"

#include <algorithm>
#include <functional>

// Raised after a creature is seen, equipped, added or merged, or its variant is switched.
Event<> NorbleCollection::Changed;

namespace {
// Can be null, so the public methods check it or rely on a check such as Owns, which is false
// without a profile.
PlayerProfile* Profile() { return GuestAccount::Current(); }

// Fits the counts to the number of levels. Copies above the highest level are added to it.
void Normalize(NorbleEntry& entry) {
    const auto levels = static_cast<std::size_t>(NorbleClasses::MaxLevel());
    std::vector<int> counts(levels);
    // Negative counts are taken as 0. With five levels, counts of 1, 0, 0, 0, 2, 3 become 1, 0, 0,
    // 0, 5, so no copies are lost. MaxLevel must be at least 1 for `levels - 1` to be an index.
    for (std::size_t index = 0; index < entry.Counts.size(); ++index)
        CountUp(counts[std::min(index, levels - 1)], std::max(entry.Counts[index], 0));
    entry.Counts = std::move(counts);
}

// Leaves a creature that is already owned at some level alone, so calling this again changes
// nothing.
void GiveFirstCopy(PlayerProfile& profile, std::string_view id) {
    NorbleEntry& entry = NorbleCollection::GetOrAdd(profile, id);
    if (NorbleCollection::LevelIn(&entry) > 0) return;
    entry.Counts[0] = 1;
    // A creature given this way shouldn't be announced as new.
    entry.Seen = true;
}

// Seeds an egg's random content with the time, the player and the number of eggs opened, so it can't be predicted.
SeededRandom ChanceOfEgg(const PlayerProfile& profile) {
    const auto now = static_cast<std::uint32_t>(Clock::UtcMilliseconds());
    const auto who = static_cast<std::uint32_t>(std::hash<std::string>()(profile.Id));
    // Hatches gives two eggs opened within the same millisecond different seeds. The arithmetic is
    // unsigned so that the product can wrap around without undefined behaviour.
    return SeededRandom(static_cast<int>(now ^ (static_cast<std::uint32_t>(profile.Hatches) * 7919u) ^ who));
}

const Statics::Entry reset{&NorbleCollection::ResetStatics};
} // namespace

NorbleEntry* NorbleCollection::Entry(std::string_view id) { return Profile() ? Entry(*Profile(), id) : nullptr; }

// The result points into profile.Norbles. Adding or erasing entries there can make it invalid, so
// don't keep it across GetOrAdd or Repair.
NorbleEntry* NorbleCollection::Entry(PlayerProfile& profile, std::string_view id) {
    return FindById(profile.Norbles, id);
}

// Fits the counts on each call, so callers may index Counts for each level from 1 to MaxLevel. The
// reference holds until the next entry is added.
NorbleEntry& NorbleCollection::GetOrAdd(PlayerProfile& profile, std::string_view id) {
    NorbleEntry* entry = Entry(profile, id);
    if (!entry) entry = &profile.Norbles.emplace_back(NorbleEntry{std::string(id)});
    Normalize(*entry);
    return *entry;
}

// The level is the highest one with a copy: counts of 2, 0, 1, 0, 0 give 3. No entry or no copies
// gives 0, which means not owned.
int NorbleCollection::LevelIn(const NorbleEntry* entry) {
    if (!entry) return 0;
    int level = static_cast<int>(entry->Counts.size());
    while (level > 0 && entry->Counts[static_cast<std::size_t>(level) - 1] <= 0) --level;
    return level;
}

int NorbleCollection::LevelOf(std::string_view id) { return LevelIn(Entry(id)); }
bool NorbleCollection::Owns(std::string_view id) { return LevelOf(id) > 0; }

// Levels start at 1 and indices at 0. A level outside the stored counts has no copies.
int NorbleCollection::CountAt(std::string_view id, int level) {
    const NorbleEntry* entry = Entry(id);
    if (!entry || level < 1 || level > static_cast<int>(entry->Counts.size())) return 0;
    return entry->Counts[static_cast<std::size_t>(level) - 1];
}

// Goes through the catalogue rather than the profile, so entries without a known class don't
// count.
int NorbleCollection::OwnedCount() {
    const std::vector<NorbleClassDef>& classes = NorbleClasses::All();
    return static_cast<int>(
        std::count_if(classes.begin(), classes.end(), [](const NorbleClassDef& def) { return Owns(def.Id); }));
}

// Searches from the lowest level up and leaves out the highest, which has no level above to merge
// into. Returns 0 if nothing can be merged.
int NorbleCollection::MergeableLevel(std::string_view id) {
    for (int level = 1; level < NorbleClasses::MaxLevel(); ++level)
        if (CountAt(id, level) >= NorbleClasses::Config().MergeCount) return level;
    return 0;
}

bool NorbleCollection::CanMerge(std::string_view id) { return MergeableLevel(id) > 0; }

// Picks the level to show: one that can be merged, else the lowest with a copy below the maximum,
// else the owned level, or 1 if there is none. Counts of 0, 2, 0, 0, 0 give level 2 with 2 of 3
// copies. `have` can be larger than `need`.
void NorbleCollection::MergeProgress(std::string_view id, int& have, int& need, int& level) {
    need = NorbleClasses::Config().MergeCount;
    level = MergeableLevel(id);
    for (int lowest = 1; level == 0 && lowest < NorbleClasses::MaxLevel(); ++lowest)
        if (CountAt(id, lowest) > 0) level = lowest;
    if (level == 0) level = std::max(LevelOf(id), 1);
    have = CountAt(id, level);
}

bool NorbleCollection::AnyMergeable() {
    const std::vector<NorbleClassDef>& classes = NorbleClasses::All();
    return std::any_of(classes.begin(), classes.end(), [](const NorbleClassDef& def) { return CanMerge(def.Id); });
}

bool NorbleCollection::IsNew(std::string_view id) {
    const NorbleEntry* entry = Entry(id);
    return LevelIn(entry) > 0 && !entry->Seen;
}

// A class that is both new and ready to merge counts once.
int NorbleCollection::AttentionCount() {
    const std::vector<NorbleClassDef>& classes = NorbleClasses::All();
    return static_cast<int>(std::count_if(classes.begin(), classes.end(),
                                          [](const NorbleClassDef& def) { return IsNew(def.Id) || CanMerge(def.Id); }));
}

// The saved choice isn't enough: the level also has to reach the one set in Config.
bool NorbleCollection::WearsVariant(std::string_view id) {
    const NorbleEntry* entry = Entry(id);
    return entry && entry->Variant && NorbleClasses::HasVariant(LevelIn(entry));
}

bool NorbleCollection::DailyChestReady() {
    return Profile() && NorbleClasses::DailyChest() && Profile()->ChestDay != DailyRewards::Today();
}

// The day number alone picks the egg, so it stays the same all day. With three eggs, day 10 gives
// 73 % 3 = 1, the second egg, and day 11 the third.
const EggDef* NorbleCollection::DealEgg() {
    const std::vector<EggDef>& eggs = NorbleClasses::Eggs();
    if (eggs.empty()) return nullptr;
    return &eggs[(static_cast<std::size_t>(DailyRewards::Today()) * 7 + 3) % eggs.size()];
}

// Eggs other than the deal keep their full price.
Price NorbleCollection::DealPrice(const EggDef& egg) {
    Price price = egg.Price();
    const EggDef* deal = DealEgg();
    if (!deal || deal->Id != egg.Id) return price;
    const int percent = 100 - NorbleClasses::Config().DealDiscount;
    // Counting in fives rounds the reduced price to a multiple of 5. With 25% off, 1000 becomes
    // 750, and 123 becomes 92.25, then 18.45 fives, then 90. The lower limit of 1 keeps a very
    // small price from rounding to 0.
    const float fives = static_cast<float>(percent * price.Amount) / 100 / 5;
    price.Amount = std::max(1, RoundToInt(fives) * 5);
    return price;
}

// The creature offered in the daily deal: the owned class closest to its next merge. Ties change from day to day.
const NorbleClassDef& NorbleCollection::CopyOfTheDay() {
    const std::vector<NorbleClassDef>& classes = NorbleClasses::All();
    const int count = static_cast<int>(classes.size());
    const NorbleClassDef* best = nullptr;
    float bestScore = 0;
    for (int index = 0; index < count; ++index) {
        const NorbleClassDef& def = classes[static_cast<std::size_t>(index)];
        // Classes that aren't owned can't be offered, and those at the highest level have nothing
        // left to merge.
        if (const int level = LevelOf(def.Id); level < 1 || level >= NorbleClasses::MaxLevel()) continue;
        int have = 0, need = 0, level = 0;
        MergeProgress(def.Id, have, need, level);
        // This only breaks ties: with eight classes it is at most 0.07, while one copy more is
        // worth 1/3 when a merge takes three. On day 6, index 1 beats index 0 by 0.07 to 0.06; on
        // day 7, index 0 wins by 0.07 to 0.
        const float turn = 0.01f * static_cast<float>((DailyRewards::Today() + index) % count);
        const float score = static_cast<float>(have) / static_cast<float>(need) + turn;
        if (best && score <= bestScore) continue;
        best = &def;
        bestScore = score;
    }
    return best ? *best : NorbleClasses::OrDefault(NorbleClasses::Config().StarterClass);
}

void NorbleCollection::MarkSeen(std::string_view id) {
    NorbleEntry* entry = Entry(id);
    if (!entry || entry->Seen) return;
    entry->Seen = true;
    GuestAccount::Persist();
    Changed();
}

// Switching the variant off is allowed at any level, switching it on only from VariantLevel.
// Returns false if nothing changed.
bool NorbleCollection::SetVariant(std::string_view id, bool on) {
    NorbleEntry* entry = Entry(id);
    if (!entry || entry->Variant == on || (on && !NorbleClasses::HasVariant(LevelIn(entry)))) return false;
    entry->Variant = on;
    GuestAccount::Persist();
    Changed();
    PlayerLook::NotifyChanged();
    return true;
}

// Owning a creature implies that a profile exists, so Profile() needs no check of its own after
// the first line. Wearing it already counts as success but saves and announces nothing.
bool NorbleCollection::Equip(std::string_view id) {
    if (!Owns(id)) return false;
    if (Profile()->Style == id) return true;
    Profile()->Style = id;
    GuestAccount::Persist();
    Changed();
    PlayerLook::NotifyChanged();
    return true;
}

std::optional<HatchResult> NorbleCollection::AddCopy(std::string_view id) {
    const NorbleClassDef* def = NorbleClasses::Find(id);
    if (!Profile() || !def) return std::nullopt;
    HatchResult result;
    result.Class = def;
    // Must be read before the copy is counted, or no creature would ever be new.
    result.IsNew = !Owns(id);
    NorbleEntry& entry = GetOrAdd(*Profile(), id);
    CountUp(entry.Counts[0]);
    if (result.IsNew) entry.Seen = false;
    // Copies counts level 1 only, while Level is the highest owned level and can be above 1.
    result.Copies = entry.Counts[0];
    result.Level = LevelIn(&entry);
    GuestAccount::Persist();
    Changed();
    return result;
}

// Turns MergeCount copies of the lowest level possible into one copy of the next. A mergeable
// level implies that profile and entry exist, and it is below the maximum, so the index of the
// next level is valid.
std::optional<MergeResult> NorbleCollection::Merge(std::string_view id) {
    const int merged = MergeableLevel(id);
    if (merged == 0) return std::nullopt;
    const GuestAccount::Batch batch;
    const NorbleCollectionConfig& config = NorbleClasses::Config();
    PlayerProfile& profile = *Profile();
    NorbleEntry& entry = GetOrAdd(profile, id);
    // The owned level doesn't have to rise: counts of 4, 1 become 1, 2 and it stays 2, while 3, 0
    // become 0, 1 and it goes from 1 to 2.
    const int before = LevelIn(&entry);
    entry.Counts[static_cast<std::size_t>(merged) - 1] -= config.MergeCount;
    CountUp(entry.Counts[static_cast<std::size_t>(merged)]);
    const int after = LevelIn(&entry);
    CountUp(profile.Merges);
    // Puts the variant on once, when it is unlocked. Later merges leave the player's choice alone.
    // A merge raises the level by one at most, so the comparison can't skip VariantLevel.
    if (before < after && after == config.VariantLevel) entry.Variant = true;

    const bool isWorn = profile.Style == id;
    const MergeResult result{NorbleClasses::Find(id), merged, merged + 1, before < after, config.BonusAt(before),
                             config.BonusAt(after)};
    GuestAccount::Persist();
    Changed();
    Progression::Count(Stat::Merges);
    if (isWorn) PlayerLook::NotifyChanged();
    return result;
}

// Takes the payment before opening: the price for a shop egg, today's turn for the chest. If that
// fails, nothing is opened.
std::optional<HatchResult> NorbleCollection::Hatch(const EggDef* egg) {
    if (!Profile() || !egg) return std::nullopt;
    const GuestAccount::Batch batch;
    if (!egg->DailyChest) {
        if (!PlayerWallet::TrySpend(DealPrice(*egg))) return std::nullopt;
    } else {
        if (!DailyChestReady()) return std::nullopt;
        Profile()->ChestDay = DailyRewards::Today();
    }
    return Open(*egg);
}

// Skips the price and the once-a-day limit, but the egg still counts in the statistics through
// Open.
std::optional<HatchResult> NorbleCollection::HatchFree(const EggDef* egg) {
    if (!Profile() || !egg) return std::nullopt;
    return Open(*egg);
}

std::optional<HatchResult> NorbleCollection::BuyCopy(std::string_view id, Price price) {
    const GuestAccount::Batch batch;
    // TrySpend has to come last, so that nothing is paid for a creature that is unknown or not
    // owned.
    if (!NorbleClasses::Find(id) || !Owns(id) || !PlayerWallet::TrySpend(price)) return std::nullopt;
    return AddCopy(id);
}

// Needs a profile, which both callers check. The result keeps a pointer to `egg`, so the egg must
// outlive it.
HatchResult NorbleCollection::Open(const EggDef& egg) {
    const GuestAccount::Batch batch;
    SeededRandom random = ChanceOfEgg(*Profile());
    const NorbleClassDef& def = NorbleClasses::Roll(egg, random);
    // Counted after the seed was made, so the next egg starts from a different number.
    CountUp(Profile()->Hatches);
    HatchResult result = AddCopy(def.Id).value_or(HatchResult{});
    result.Egg = &egg;
    if (egg.DailyChest && egg.DamlaMax > 0) {
        const int bonus = random.Next(egg.DamlaMin, egg.DamlaMax + 1);
        // Rounds to the nearest multiple of 5: 47 becomes 45 and 48 becomes 50.
        result.Damla = RoundToInt(static_cast<float>(bonus) / 5) * 5;
        PlayerWallet::Add(Currency::Damla, result.Damla);
    }
    GuestAccount::Persist();
    // The statistics keep chests and other eggs apart, while the profile's Hatches counts both.
    Progression::Count(egg.DailyChest ? Stat::Chests : Stat::Hatches);
    if (result.IsNew) Progression::Count(Stat::NorblesOwned);
    return result;
}

// Gives a first copy for each owned style that is also a creature class; other styles are skipped.
// OwnedStyles itself isn't changed.
void NorbleCollection::MigrateStyles(PlayerProfile& profile) {
    for (const std::string& id : profile.OwnedStyles)
        if (NorbleClasses::Find(id)) GiveFirstCopy(profile, id);
}

// Entries of unknown classes go first, then the counts are fitted. The starter is given before the
// worn style is checked, because that check falls back to it.
void NorbleCollection::Repair(PlayerProfile& profile) {
    std::erase_if(profile.Norbles, [](const NorbleEntry& entry) { return !NorbleClasses::Find(entry.Id); });
    for (NorbleEntry& entry : profile.Norbles) Normalize(entry);
    const std::string& starter = NorbleClasses::Config().StarterClass;
    GiveFirstCopy(profile, starter);
    if (LevelIn(Entry(profile, profile.Style)) == 0) profile.Style = starter;
}

// Drops the listeners only; the collection itself lives in the profile.
void NorbleCollection::ResetStatics() { Changed.Clear(); }
