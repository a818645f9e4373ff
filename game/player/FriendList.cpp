/*
 * Reads and updates the friend data in the current guest profile, and forwards friend codes and
 * the friend count to FriendCodes and FriendsHub. Without a profile, the lists are empty and
 * nothing is recorded.
 */
#include "game/player/FriendList.h"

#include "engine/base/Statics.h"
#include "game/backend/FriendCodes.h"
#include "game/online/FriendsHub.h"
#include "game/player/GuestAccount.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

Event<> FriendList::Changed;

namespace {
const Statics::Entry reset{&FriendList::ResetStatics};
}

// The span points into the profile, so it must not be kept after the list or the profile is
// replaced.
std::span<const FriendEntry> FriendList::Legacy() {
    if (const PlayerProfile* profile = GuestAccount::Current()) return profile->Friends;
    return {};
}

std::span<const RecentPlayer> FriendList::Recent() {
    if (const PlayerProfile* profile = GuestAccount::Current()) return profile->Recent;
    return {};
}

// Replaces the earlier list instead of adding to it; an empty span clears it.
void FriendList::RecordMatch(std::span<const RecentPlayer> players) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return;
    const std::span<const RecentPlayer> kept = players.first(std::min<std::size_t>(players.size(), MaxRecent));
    // The new vector is complete before the old one is released, so `players` may be a view of
    // Recent() itself.
    profile->Recent = std::vector<RecentPlayer>(kept.begin(), kept.end());
    GuestAccount::Persist();
    Changed();
}

// A text key takes precedence over the stored name.
std::string FriendList::DisplayName(const FriendEntry& entry) {
    if (!entry.NameKey.empty()) return Loc::Get(entry.NameKey);
    return entry.Name.empty() ? "?" : entry.Name;
}

std::string FriendList::MyCodeRaw() { return FriendsHub::MyCodeRaw(); }
std::string FriendList::MyCode() { return FriendsHub::MyCode(); }
std::string FriendList::Pretty(std::string_view raw) { return FriendCodes::Pretty(raw); }
std::optional<std::string> FriendList::Normalize(std::string_view input) { return FriendCodes::Normalize(input); }
int FriendList::AcceptedCount() { return FriendsHub::FriendCount(); }
void FriendList::Raise() { Changed(); }
void FriendList::ResetStatics() { Changed.Clear(); }
