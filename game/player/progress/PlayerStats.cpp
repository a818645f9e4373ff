/*
 * Counts what the player does under text keys and announces each count through Changed. A key is
 * either stored, as an entry in the profile's Stats list, or derived, in which case its value is
 * read from data that other code maintains. Count and Get look among the derived keys first, so a
 * stored entry with such a key is ignored. Changes to stored counters only set a flag; Flush later
 * saves them together.
 */
#include "game/player/progress/PlayerStats.h"

#include "engine/base/Statics.h"
#include "game/online/FriendsHub.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/ModeCatalog.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/PlayerLevel.h"

#include <algorithm>
#include <iterator>

Event<std::string_view, int, int> PlayerStats::Changed;

namespace {
// Statistics that are read from other profile data instead of being counted here.
struct Derived {
    std::string_view Key;
    int (*Read)(const PlayerProfile&);
};
// For these keys Count adds nothing and only raises Changed. Code that owns the value must update
// it first, or listeners receive the old number.
constexpr Derived DerivedStats[]{
    {Stat::Matches, [](const PlayerProfile& profile) { return profile.Matches; }},
    {Stat::Wins, [](const PlayerProfile& profile) { return profile.Wins; }},
    {Stat::Tournaments, [](const PlayerProfile& profile) { return profile.Tournaments; }},
    {Stat::Podiums, [](const PlayerProfile& profile) { return profile.Podiums; }},
    {Stat::Crowns, [](const PlayerProfile& profile) { return profile.Crowns; }},
    {Stat::Hatches, [](const PlayerProfile& profile) { return profile.Hatches; }},
    {Stat::Merges, [](const PlayerProfile& profile) { return profile.Merges; }},
    {Stat::Level, [](const PlayerProfile& profile) { return PlayerLevel::LevelOf(profile.Xp); }},
    {Stat::Friends, [](const PlayerProfile&) { return FriendsHub::FriendCount(); }},
    {Stat::NorblesOwned, [](const PlayerProfile&) { return NorbleCollection::OwnedCount(); }},
    {Stat::CosmeticsOwned, [](const PlayerProfile&) { return PlayerCosmetics::OwnedTotal(); }},
    {Stat::Sessions, [](const PlayerProfile& profile) { return profile.Sessions; }},
};

const Derived* FindDerived(std::string_view key) {
    const auto* const found = std::find_if(std::begin(DerivedStats), std::end(DerivedStats),
                                           [&](const Derived& derived) { return derived.Key == key; });
    return found == std::end(DerivedStats) ? nullptr : found;
}

// If a key is listed twice, the later entry counts.
StatEntry* FindEntry(PlayerProfile& profile, std::string_view key) {
    // The returned pointer leads into profile.Stats, so it must not be kept while entries are
    // added or erased.
    const auto found = std::find_if(profile.Stats.rbegin(), profile.Stats.rend(),
                                    [&](const StatEntry& entry) { return entry.Key == key; });
    return found == profile.Stats.rend() ? nullptr : &*found;
}

// True while a stored counter has changed since the last Flush or MarkSaved. Derived keys don't
// set it.
bool isUnsaved = false;

const Statics::Entry reset{&PlayerStats::ResetStatics};
} // namespace

std::string_view Stat::ModeKey(GameModeKind kind) { return ModeCatalog::Of(kind).Id; }
std::string Stat::MatchesIn(GameModeKind kind) { return std::string("matches.").append(ModeKey(kind)); }
std::string Stat::WinsIn(GameModeKind kind) { return std::string("wins.").append(ModeKey(kind)); }

// "matches.abc" gives "abc", while plain "matches" has no dot and gives nullopt. The result points
// into the caller's key and is valid only as long as that text. Whether such a mode exists is not
// checked.
std::optional<std::string_view> Stat::ModeOf(std::string_view key) {
    for (const std::string_view prefix : {"matches.", "wins."})
        if (key.starts_with(prefix)) return key.substr(prefix.size());
    return std::nullopt;
}

bool Stat::IsDerived(std::string_view key) { return FindDerived(key); }

void PlayerStats::Count(std::string_view key, int amount) {
    PlayerProfile* profile = GuestAccount::Current();
    // Without a profile the count is dropped, not kept for later.
    if (amount == 0 || key.empty() || !profile) return;
    int value = 0;
    if (const Derived* derived = FindDerived(key)) {
        value = derived->Read(*profile);
    } else {
        StatEntry* entry = FindEntry(*profile, key);
        if (!entry) entry = &profile->Stats.emplace_back(StatEntry{std::string(key)});
        // The sum stays within 0..MaxValue: a counter at 3 with an amount of -5 becomes 0. Changed
        // still passes the requested -5, so listeners that need the real total must use the new
        // value.
        value = entry->Value = ClampedSum(entry->Value, amount, 0, MaxValue);
        isUnsaved = true;
    }
    Changed(key, amount, value);
}

int PlayerStats::Get(std::string_view key) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return 0;
    if (const Derived* derived = FindDerived(key)) return derived->Read(*profile);
    const StatEntry* entry = FindEntry(*profile, key);
    return entry ? entry->Value : 0;
}

void PlayerStats::Flush() {
    if (!isUnsaved) return;
    // Cleared before the call, because clearing it afterwards would also erase the mark of a count
    // made while Persist runs.
    isUnsaved = false;
    GuestAccount::Persist();
}

bool PlayerStats::HasUnsaved() { return isUnsaved; }
void PlayerStats::MarkSaved() { isUnsaved = false; }

// Restores the rules that Count keeps: no empty keys and values within 0..MaxValue. Duplicate keys
// stay in the list, since FindEntry settles which one counts.
void PlayerStats::Repair(PlayerProfile& profile) {
    std::erase_if(profile.Stats, [](const StatEntry& entry) { return entry.Key.empty(); });
    for (StatEntry& entry : profile.Stats) entry.Value = std::clamp(entry.Value, 0, MaxValue);
}

void PlayerStats::ResetStatics() {
    Changed.Clear();
    isUnsaved = false;
}
