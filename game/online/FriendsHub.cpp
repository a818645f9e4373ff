/*
 * Turns the provider's friend list into sorted rows and carries out adding, accepting and removing
 * friends. Rebuild is the centre: it reads the list from Backend::Friends(), leaves out blocked
 * players, replaces the rows and raises Changed. It runs after a load, after a successful request,
 * and when the provider's list or the block list changes. RefreshAsync does the loading and then
 * moves friends from the old profile format. OnReady must follow a switch of provider or account,
 * so that the subscription and the list belong to the new one.
 */
#include "game/online/FriendsHub.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Subscription.h"
#include "engine/base/Unicode.h"
#include "engine/store/SettingsStore.h"
#include "game/backend/AccountRules.h"
#include "game/backend/Backend.h"
#include "game/backend/FlatJson.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/IAuthService.h"
#include "game/online/FriendRow.h"
#include "game/online/GameConfig.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/PretendedPlayers.h"
#include "game/online/PublicLook.h"
#include "game/player/GuestAccount.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>
#include <tuple>

namespace {
constexpr std::string_view MigratedPref = "Quorbel.FriendsMigrated";

std::vector<FriendRow> rows;
Subscription listChanges; // subscription to the friend list of the provider in use
// Only one load runs at a time: isBusy marks it, and refreshAgain asks it for another round. Once
// true, isLoaded stays so until ResetStatics, even if a later load fails.
bool isBusy = false, isLoaded = false, refreshAgain = false;
std::set<std::string, std::less<>> declining; // blocked players whose removal from the list is in progress

const Statics::Entry reset{&FriendsHub::ResetStatics};

int Group(const FriendRow& row) {
    if (row.State == FriendState::IncomingRequest) return 0;
    if (row.State == FriendState::OutgoingRequest) return 3;
    return row.IsOnline() ? 1 : 2;
}

// Empty fields get substitutes: a missing code is derived from the player ID, and so is the colour
// if there is no activity.
FriendRow ToRow(const FriendInfo& info) {
    const TextMap activity = FlatJson::Read(info.Activity);
    PublicLook look = PublicLook::Read(activity);
    if (activity.Empty()) look.Color = PublicLook::ColorOf(info.PlayerId);
    return {.PlayerId = info.PlayerId,
            .Name = OnlineServices::DisplayName(info.Name, info.PlayerId),
            .CodeRaw = info.Code.empty() ? FriendCodes::FromPlayerId(info.PlayerId) : info.Code,
            .Style = look.Style,
            .Color = look.Color,
            .Level = look.Level,
            .Outfit = look.Outfit,
            .State = info.State,
            .Presence = info.Presence,
            .Mode = activity.Get("mode"),
            .SinceUtc = info.SinceUtc,
            .IsBot = info.PlayerId.starts_with(PretendedPlayers::BotIdPrefix)};
}

// Each Rebuild calls this while the player is still on the list; the set lets only one removal run
// at a time. The ID is taken by value because the detached coroutine may outlive the caller's
// string.
Task<> Decline(std::string playerId) {
    if (!declining.insert(playerId).second) co_return;
    try {
        co_await Backend::Friends().RemoveAsync(playerId);
    } catch (...) {
        OnlineServices::LogTrouble("Engellenen oyuncunun isteği reddedilemedi");
    }
    // Runs after a failure too; otherwise the next Rebuild couldn't try again.
    declining.erase(playerId);
}

void Rebuild() {
    rows.clear();
    std::vector<std::string> unwanted;
    if (OnlineServices::IsReady()) {
        for (const FriendInfo& info : Backend::Friends().All()) {
            if (PlayerSafety::IsBlocked(info.PlayerId))
                unwanted.push_back(info.PlayerId);
            else
                rows.push_back(ToRow(info));
        }
    }
    // Negating the time puts the newest first: a received request from time 100 and online friends
    // from 200 and 300 get the keys (0, -100), (1, -200) and (1, -300), so the order is 100, 300,
    // 200. The player ID settles ties, which keeps the order the same between rebuilds.
    std::ranges::sort(rows, {}, [](const FriendRow& row) {
        return std::tuple(Group(row), -row.SinceUtc, std::string_view(row.PlayerId));
    });
    FriendsHub::Changed();
    // Remove blocked players last, because that may change the friend list at once.
    for (std::string& playerId : unwanted) Decline(std::move(playerId)).Detach();
}

// True if the error is temporary, so that a retry may succeed.
bool IsPassing(BackendErrorCode code) {
    // Unknown errors count as temporary, so that an unclear failure doesn't drop an old friend for
    // good.
    switch (code) {
    case BackendErrorCode::Unknown:
    case BackendErrorCode::Offline:
    case BackendErrorCode::NotSignedIn:
    case BackendErrorCode::RateLimited:
    case BackendErrorCode::Timeout:
        return true;
    default:
        return false;
    }
}

// Moves one friend from the old profile format to the server. Returns false if it should be tried again later.
Task<bool> Move(FriendEntry old) {
    // True means that no further attempt is needed, not that the friend was added: bots are
    // skipped without a simulated world, and lasting errors such as NotFound are given up.
    try {
        if (!old.NameKey.empty()) {
            if (OnlineServices::SimulateWorld)
                co_await Backend::Friends().AddByIdAsync(OnlineServices::BotPlayerId(old.NameKey));
        } else if (!old.Code.empty()) {
            co_await Backend::Friends().AddByCodeAsync(old.Code);
        }
    } catch (...) {
        OnlineServices::LogTrouble("Eski arkadaş taşınamadı");
        co_return !IsPassing(Backend::CodeOf(std::current_exception()));
    }
    co_return true;
}

// Old versions stored friends in the profile: add them to the server's friend list, once per account.
Task<> MoveOldFriends() {
    const PlayerProfile* profile = GuestAccount::Current();
    if (!profile || profile->Friends.empty() || FriendsHub::Offline()) co_return;
    const std::string player = OnlineServices::PlayerId();
    // The key holds the profile slot and the account, so each pair is marked separately: slot 2
    // and player p7 give Quorbel.FriendsMigrated.2.p7.
    const std::string key = fmt::format("{}.{}.{}", MigratedPref, GuestAccount::Slot(), player);
    if (SettingsStore::Int(key) == 1) co_return;
    bool isDone = true;
    // Loops over a copy, because the profile may change while Move waits.
    for (const std::vector<FriendEntry> friends = profile->Friends; const FriendEntry& old : friends) {
        // A temporary failure doesn't stop the loop but leaves the mark unset: after true, false,
        // true, the next successful load tries the three again. A friend then refused with
        // AlreadyExists counts as done.
        isDone &= co_await Move(old);
        // If the account changed during the wait, the remaining friends would land in the wrong
        // list.
        if (OnlineServices::PlayerId() != player) co_return;
    }
    if (!isDone) co_return;
    SettingsStore::SetInt(key, 1);
    SettingsStore::Save();
}

// Sent requests take up places as well, received ones don't. With the default limit of 50, 45
// friends and 5 sent requests are full.
bool IsFull() { return FriendsHub::FriendCount() + FriendsHub::OutgoingCount() >= GameConfig::FriendsMax(); }

// Translates the provider's refusals into the results that the local checks in AddAsync also use.
FriendAddResult ResultOf(const std::exception_ptr& error) {
    switch (Backend::CodeOf(error)) {
    case BackendErrorCode::Offline:
    case BackendErrorCode::NotSignedIn:
        return FriendAddResult::Offline;
    case BackendErrorCode::InvalidInput:
        return FriendAddResult::Invalid;
    case BackendErrorCode::NotFound:
        return FriendAddResult::NotFound;
    case BackendErrorCode::AlreadyExists:
        return FriendAddResult::Duplicate;
    case BackendErrorCode::Full:
        return FriendAddResult::Full;
    default:
        Log::Warning(fmt::format("[Quorbel] Arkadaş eklenemedi: {}", OnlineServices::Message(error)));
        return FriendAddResult::Failed;
    }
}

Task<FriendAddResult> Ask(Task<FriendInfo> request) {
    try {
        co_await request;
    } catch (...) {
        co_return ResultOf(std::current_exception());
    }
    Rebuild();
    Progression::Count(Stat::FriendsAdded);
    co_return FriendAddResult::Added;
}

Task<bool> Change(Task<> request) {
    try {
        co_await request;
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
        // If the friend request was withdrawn meanwhile, the list is outdated: reload it.
        if (Backend::CodeOf(std::current_exception()) == BackendErrorCode::NotFound)
            FriendsHub::RefreshAsync().Detach();
        co_return false;
    }
    Rebuild();
    co_return true;
}
} // namespace

Event<> FriendsHub::Changed;

std::string FriendRow::Code() const { return FriendCodes::Pretty(CodeRaw); }

const std::vector<FriendRow>& FriendsHub::Rows() { return rows; }

const FriendRow* FriendsHub::Find(std::string_view playerId) {
    const auto found = std::ranges::find(rows, playerId, &FriendRow::PlayerId);
    return found == rows.end() ? nullptr : &*found;
}

const FriendRow* FriendsHub::FindByCode(std::string_view rawCode) {
    const auto found = std::ranges::find(rows, rawCode, &FriendRow::CodeRaw);
    return found == rows.end() ? nullptr : &*found;
}

int FriendsHub::Count(FriendState state) {
    return static_cast<int>(std::ranges::count(rows, state, &FriendRow::State));
}
int FriendsHub::FriendCount() { return Count(FriendState::Friend); }
int FriendsHub::IncomingCount() { return Count(FriendState::IncomingRequest); }
int FriendsHub::OutgoingCount() { return Count(FriendState::OutgoingRequest); }
int FriendsHub::OnlineCount() {
    return static_cast<int>(std::ranges::count_if(
        rows, [](const FriendRow& row) { return row.State == FriendState::Friend && row.IsOnline(); }));
}

bool FriendsHub::IsRecentAdded(const RecentPlayer& player) {
    return Find(OnlineServices::BotPlayerId(player.NameKey)) != nullptr;
}

bool FriendsHub::Offline() { return !OnlineServices::HasOtherPlayers(); }
bool FriendsHub::Busy() { return isBusy; }
bool FriendsHub::Loaded() { return isLoaded; }

// Tries the account's own code first, then one derived from the player ID as in ToRow, then one
// from the local profile, so there is a code even without an account.
std::string FriendsHub::MyCodeRaw() {
    const AccountInfo* account = OnlineServices::Account();
    if (account && !account->FriendCode.empty()) return account->FriendCode;
    if (const std::string player = OnlineServices::PlayerId(); !player.empty())
        return FriendCodes::FromPlayerId(player);
    const PlayerProfile* profile = GuestAccount::Current();
    return FriendCodes::FromPlayerId(profile ? profile->Id : "guest");
}

std::string FriendsHub::MyCode() { return FriendCodes::Pretty(MyCodeRaw()); }

Task<> FriendsHub::RefreshAsync() {
    // A call during a load is dropped, not queued. OnReady needs another round and sets
    // refreshAgain instead.
    if (!OnlineServices::IsReady() || isBusy) co_return;
    if (Offline()) {
        rows.clear();
        isLoaded = true;
        Changed();
        co_return;
    }
    isBusy = true;
    Changed();
    do {
        // Cleared before the load, so that a switch during this round is noticed at its end. Two
        // switches in one round cause just one more.
        refreshAgain = false;
        try {
            co_await Backend::Friends().RefreshAsync();
            isLoaded = true;
            co_await MoveOldFriends();
        } catch (...) {
            OnlineServices::LogTrouble("Arkadaş listesi alınamadı");
        }
    } while (refreshAgain);
    // Must come before Rebuild, which raises Changed: listeners would still read Busy() as true.
    // This also happens after a failed load.
    isBusy = false;
    Rebuild();
}

Task<FriendAddResult> FriendsHub::AddAsync(std::string input) {
    if (Offline()) co_return FriendAddResult::Offline;
    const std::string typed(Unicode::Trim(input));
    const std::optional<std::string> code = FriendCodes::Normalize(typed);
    // Input that reads as a friend code is treated as one, even if it could be a username.
    // Duplicates by username aren't found here; the service reports them, and ResultOf translates
    // the error.
    if (!code && !AccountRules::UsernameOk(typed)) co_return FriendAddResult::Invalid;
    if (code && *code == MyCodeRaw()) co_return FriendAddResult::Self;
    if (code && FindByCode(*code)) co_return FriendAddResult::Duplicate;
    if (IsFull()) co_return FriendAddResult::Full;
    IFriendsService& friends = Backend::Friends();
    co_return co_await Ask(code ? friends.AddByCodeAsync(*code) : friends.AddByNameAsync(typed));
}

Task<FriendAddResult> FriendsHub::AddRecentAsync(RecentPlayer player) {
    if (Offline()) co_return FriendAddResult::Offline;
    // Without simulated players, the recent players are all bots, who can't be added as friends.
    if (!OnlineServices::SimulateWorld) co_return FriendAddResult::NotFound;
    if (IsRecentAdded(player)) co_return FriendAddResult::Duplicate;
    if (IsFull()) co_return FriendAddResult::Full;
    co_return co_await Ask(Backend::Friends().AddByIdAsync(OnlineServices::BotPlayerId(player.NameKey)));
}

// The row is taken by value because Rebuild replaces the rows while this coroutine waits; a
// reference into Rows() would dangle.
Task<bool> FriendsHub::AcceptAsync(FriendRow row) {
    if (!OnlineServices::IsReady()) co_return false;
    const bool accepted = co_await Change(Backend::Friends().AcceptAsync(row.PlayerId));
    if (accepted) Progression::Count(Stat::FriendsAdded);
    co_return accepted;
}

Task<bool> FriendsHub::RemoveAsync(FriendRow row) {
    if (!OnlineServices::IsReady()) co_return false;
    co_return co_await Change(Backend::Friends().RemoveAsync(row.PlayerId));
}

void FriendsHub::OnReady() {
    // Subscribes before the load starts, so that changes during it reach Rebuild.
    // Backend::Friends() may now belong to another provider, hence the renewal.
    const Ref<const Referable> owner = listChanges.Renew();
    if (OnlineServices::IsReady()) Backend::Friends().Changed.Add(owner, &Rebuild);
    if (isBusy)
        refreshAgain = true; // load the list again: the one being loaded may belong to another account
    else
        RefreshAsync().Detach();
}

// Needs no load: Rebuild filters the provider's list again and starts removing a player who was
// just blocked.
void FriendsHub::OnBlockListChanged() { Rebuild(); }

void FriendsHub::ResetStatics() {
    rows.clear();
    listChanges.End();
    declining.clear();
    isBusy = isLoaded = refreshAgain = false;
    Changed.Clear();
}
