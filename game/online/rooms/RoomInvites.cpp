/*
 * Asks the lobby service for room invitations every few seconds while the menu is open, keeps the
 * open ones in a list and raises events when it changes. Tick drives this: it drops expired
 * invitations and starts Poll, whose answer Take merges into the list. Accepting or declining
 * takes the invitation off the list before the server is told, and `seen` keeps it from coming
 * back with a later poll.
 */
#include "game/online/rooms/RoomInvites.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendClock.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>

namespace {
constexpr float PollSeconds = 4, ErrorBackoffSeconds = 20;

std::vector<RoomInvite> pending;
std::set<std::string> seen; // ids of all invitations received, so that none appears twice
float timer = 0;
bool isPolling = false;

const Statics::Entry reset{&RoomInvites::ResetStatics};

void Take(const std::vector<RoomInvite>& invites) {
    // The server's answer counts as the full list: an invitation missing from it is no longer open
    // and is dropped.
    bool hasChanged = std::erase_if(pending,
                                    [&](const RoomInvite& known) {
                                        return std::ranges::find(invites, known.Id, &RoomInvite::Id) == invites.end();
                                    })
                      > 0;
    for (RoomInvite invite : invites) {
        // An id stays in `seen` after its invitation is answered, so a poll that still returns it
        // changes nothing.
        if (!seen.insert(invite.Id).second) continue;
        invite.HostName = OnlineServices::DisplayName(invite.HostName, invite.HostId);
        pending.push_back(invite);
        hasChanged = true;
        Log::Info(fmt::format("[Quorbel] Oda daveti geldi: {} ({})", invite.Code, invite.Mode));
        RoomInvites::Arrived(invite);
    }
    if (hasChanged) RoomInvites::Changed();
}

Task<> Poll() {
    isPolling = true;
    try {
        Take(co_await Backend::Lobbies().GetInvitesAsync());
    } catch (...) {
        // Tick has already set the timer to 4 seconds; after a failure, the next poll waits 20.
        timer = ErrorBackoffSeconds;
        OnlineServices::LogTrouble("Davetler alınamadı");
    }
    isPolling = false;
}

void Remove(const std::string& id) {
    std::erase_if(pending, [&](const RoomInvite& invite) { return invite.Id == id; });
    RoomInvites::Changed();
}
} // namespace

bool RoomInvites::Paused = false;
Event<const RoomInvite&> RoomInvites::Arrived;
Event<> RoomInvites::Changed;

const std::vector<RoomInvite>& RoomInvites::Pending() { return pending; }

std::string RoomInvites::TimeLeft(std::int64_t expiresUtc) {
    // An expired invitation shows 0:00, not a negative time; 299 seconds left give 4:59.
    const std::int64_t left = std::max<std::int64_t>(expiresUtc - BackendClock::NowUtc(), 0);
    return fmt::format("{}:{:02}", left / 60, left % 60);
}

Task<bool> RoomInvites::AcceptAsync(RoomInvite invite) {
    Remove(invite.Id);
    const bool joined = co_await RoomSession::AcceptInviteAsync(invite);
    Log::Info(joined ? fmt::format("[Quorbel] Oda daveti kabul edildi: {}", RoomSession::Code())
                     : std::string("[Quorbel] Oda daveti kabul edilemedi"));
    co_return joined;
}

Task<> RoomInvites::DeclineAsync(RoomInvite invite) {
    Remove(invite.Id);
    try {
        co_await Backend::Lobbies().DeclineInviteAsync(invite.Id);
    } catch (...) {
        OnlineServices::LogTrouble("Davet reddedilemedi");
    }
}

// Makes the next Tick that may poll do so at once.
void RoomInvites::PollSoon() { timer = 0; }

void RoomInvites::Tick(float seconds, bool inMenu) {
    const std::int64_t now = BackendClock::NowUtc();
    if (std::erase_if(pending, [&](const RoomInvite& invite) { return invite.ExpiresUtc <= now; }) > 0) Changed();
    // The timer stands still while one of these conditions holds, but expired invitations have
    // already been removed above.
    if (isPolling || Paused || !inMenu || !Arrived.HasListeners() || !OnlineServices::HasOtherPlayers()) return;
    timer -= seconds;
    if (timer > 0) return;
    timer = PollSeconds;
    Poll().Detach();
}

void RoomInvites::ResetStatics() {
    pending.clear();
    seen.clear();
    timer = 0;
    isPolling = Paused = false;
    Arrived.Clear();
    Changed.Clear();
}
