/*
 * Manages the player's block list, decides which names may be shown, and sends reports. Block and
 * Unblock edit the list in the current profile and end in ListChanged, which saves it, notifies
 * the friends list and sends it to the server. DisplayName and SafeOwnName combine that list or
 * the name filter with Masked, which supplies a neutral name. SyncToServer allows one SendBlocks
 * at a time, and calls made meanwhile are merged into a further pass.
 */
#include "game/online/PlayerSafety.h"

#include "engine/base/Hash.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendClock.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiJson.h"
#include "game/diagnostics/Analytics.h"
#include "game/online/FriendsHub.h"
#include "game/online/NameFilter.h"
#include "game/online/OnlineServices.h"
#include "game/online/PretendedPlayers.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/GuestAccount.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float ReportTimeout = 8; // timeout for sending a report, in seconds

// sendAgain asks the running SendBlocks for another pass, so two lists are not on their way at
// once.
bool isSending = false, sendAgain = false;

const Statics::Entry reset{&PlayerSafety::ResetStatics};

std::string_view WireName(ReportReason reason) {
    switch (reason) {
    case ReportReason::Name:
        return "name";
    case ReportReason::Cheating:
        return "cheating";
    case ReportReason::Other:
        break;
    }
    // Values without a case of their own end here as well.
    return "other";
}

Task<> SendBlocks() {
    isSending = true;
    try {
        do {
            // Cleared before the list is copied. If B is blocked while the list with A is being
            // sent, the flag is set again and the next pass sends A and B.
            sendAgain = false;
            // Sends a copy of the whole list, because the profile's list may change during the
            // wait.
            std::vector<PlayerBlock> blocks;
            for (const BlockedPlayer& player : PlayerSafety::Blocked())
                blocks.push_back({player.PlayerId, player.Name});
            co_await Backend::Friends().SyncBlocksAsync(std::move(blocks));
        } while (sendAgain);
    } catch (...) {
        OnlineServices::LogTrouble("Engel listesi sunucuya yazılamadı");
    }
    // Reached after an error too. Otherwise later calls would just set sendAgain and nothing would
    // be sent.
    isSending = false;
}

// Call after the profile's list has been edited, since the steps here save and send its current
// content.
void ListChanged() {
    GuestAccount::Persist();
    FriendsHub::OnBlockListChanged();
    PlayerSafety::SyncToServer();
    PlayerSafety::Changed();
}
} // namespace

Event<> PlayerSafety::Changed;

// The span points into the profile's own list, so do not keep it across a Block, an Unblock or a
// change of profile. Without a profile it is empty.
std::span<const BlockedPlayer> PlayerSafety::Blocked() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile ? std::span<const BlockedPlayer>(profile->Blocked) : std::span<const BlockedPlayer>();
}

bool PlayerSafety::IsBlocked(std::string_view playerId) {
    const auto isThis = [&](const BlockedPlayer& player) { return player.PlayerId == playerId; };
    return !playerId.empty() && std::ranges::any_of(Blocked(), isThis);
}

// The player's own id is checked twice, as the signed-in account and the local profile may have
// different ids.
bool PlayerSafety::CanActOn(std::string_view playerId) {
    const PlayerProfile* profile = GuestAccount::Current();
    return !playerId.empty() && !playerId.starts_with(PretendedPlayers::BotIdPrefix)
           && playerId != OnlineServices::PlayerId() && !(profile && playerId == profile->Id);
}

void PlayerSafety::Block(std::string_view playerId, std::string_view name) {
    PlayerProfile* profile = GuestAccount::Current();
    // Blocking someone again changes nothing, so the list has one entry per id and is not sent
    // needlessly.
    if (!profile || !CanActOn(playerId) || IsBlocked(playerId)) return;
    profile->Blocked.push_back({std::string(playerId), std::string(name), BackendClock::NowTicks()});
    ListChanged();
    RoomSession::KeepBlockedOut();
    Analytics::Track("player_block");
}

void PlayerSafety::Unblock(std::string_view playerId) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return;
    const std::string id(playerId); // copy it: `playerId` may point into the entry being removed
    if (std::erase_if(profile->Blocked, [&](const BlockedPlayer& player) { return player.PlayerId == id; }) == 0)
        return;
    ListChanged();
    Analytics::Track("player_unblock");
}

void PlayerSafety::SyncToServer() {
    // A simulated world is not enough here. Changes made offline are sent when OnlineServices
    // loads the account after connecting.
    if (!OnlineServices::IsOnline() || !GuestAccount::HasProfile()) return;
    if (isSending)
        sendAgain = true;
    else
        SendBlocks().Detach();
}

std::string PlayerSafety::Masked(std::string_view seed) {
    // Gives a number from 1000 to 9999: a hash of 17999 leaves 8999 and becomes 9999. The same
    // seed gives the same number, but two players may share one.
    const int number = static_cast<int>(Hash::Fnv(Unicode::Units(seed)) % 9000) + 1000;
    return Loc::Format("safety.masked_name", {number});
}

std::string PlayerSafety::DisplayName(std::string_view name, std::string_view playerId) {
    // The id is preferred as the seed, so a masked player keeps the same number after changing
    // names.
    if (IsBlocked(playerId) || NameFilter::IsBlocked(name)) return Masked(playerId.empty() ? name : playerId);
    return std::string(name);
}

std::string PlayerSafety::SafeOwnName() {
    std::string name = GuestAccount::DisplayName();
    if (!NameFilter::IsBlocked(name)) return name;
    const PlayerProfile* profile = GuestAccount::Current();
    return Masked(profile ? profile->Id : name);
}

// The texts are taken by value, because the coroutine still needs them after its waits.
Task<bool> PlayerSafety::ReportAsync(std::string playerId, std::string name, ReportReason reason, std::string context) {
    if (!ApiClient::Enabled() || !OnlineServices::IsOnline()) co_return false;
    const JsonValue report = JsonValue::Object{{"target", JsonValue::Object{{"id", playerId}, {"name", name}}},
                                               {"reason", WireName(reason)},
                                               {"context", context}};
    const ApiResult answer =
        co_await ApiClient::SendAuthedAsync("POST", "/api/reports", ApiJson::Write(report), {}, ReportTimeout);
    // Failed attempts are tracked as well, with `ok` telling them apart.
    Analytics::Track("player_report", {{"reason", WireName(reason)}, {"ok", answer.Ok}});
    if (!answer.Ok)
        Log::Info(
            fmt::format("[Quorbel] Şikâyet gönderilemedi: {}", answer.Unreachable ? "erişilemiyor" : answer.Reason()));
    co_return answer.Ok;
}

void PlayerSafety::ResetStatics() {
    Changed.Clear();
    isSending = sendAgain = false;
}
