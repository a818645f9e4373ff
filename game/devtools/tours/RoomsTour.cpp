/*
 * Goes through custom rooms in three parts: hosting a room with guests and invitations, visiting
 * the rooms of others, and playing a match for two. The parts depend on their order. FindFriends
 * comes first so that there is someone to invite, and HostRoom leaves its room open, which
 * VisitOthers needs for the invitation and then leaves itself. PlayForTwo creates a fresh room and
 * stays in it until the results.
 */
#include "engine/base/Log.h"
#include "game/backend/Backend.h"
#include "game/core/RoundManager.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/offline/world/MockWorld.h"
#include "game/online/FriendRow.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/FindRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/SeatMenu.h"
#include "game/rooms/invites/InvitePanel.h"
#include "game/rooms/invites/InviteToast.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float LongestArrival = 15, LongestRound = 120; // seconds

Task<> FindFriends() {
    // Refreshed before names are added, one request after the other.
    co_await Tour::Answer(FriendsHub::RefreshAsync());
    for (const char* name : {"PuddingPete", "BubbleNora", "Wobbelina", "JellyBern"})
        co_await Tour::Answer(Backend::Friends().AddByNameAsync(name));
}

// Takes the first accepted friend who isn't a bot; pending requests don't count. With no such row
// it falls back to a fixed id, so the invitation is still sent.
std::string SomeFriend() {
    const std::vector<FriendRow>& rows = FriendsHub::Rows();
    const auto found =
        std::ranges::find_if(rows, [](const FriendRow& row) { return row.State == FriendState::Friend && !row.IsBot; });
    return found == rows.end() ? "m_friend_tour" : found->PlayerId;
}

Task<> FillRoom() {
    RoomCreateOptions options = RoomSession::DefaultOptions();
    options.IsPublic = true;
    options.LevelMin = 5;
    options.Seats[2] = LobbySeat::Bot;
    // With the bot in the third seat and the fifth and sixth locked, the fourth stays free for the
    // friend invited below, whose seat index is 3.
    options.Seats[4] = options.Seats[5] = LobbySeat::Locked;
    co_await Tour::Answer(RoomSession::CreateAsync(options));
    // The guest is awaited before the mode changes and the invitation goes out, so the picture of
    // the lobby has somebody in it.
    co_await Tour::WaitFor("a guest", [] { return RoomSession::Members().size() > 1; }, LongestArrival);
    co_await Tour::Answer(RoomSession::SetModeAsync("soccer"));
    co_await Tour::Answer(RoomSession::InviteAsync(SomeFriend(), 3));
    // Six seconds at most: an invited friend may not answer, and the tour then goes on with the
    // room as it is.
    co_await Tour::WaitFor("everybody to be ready", &RoomSession::AllReady, 6);
}

Task<> HostRoom(Tour& tour) {
    Tour::Menu().OpenPage<CustomRoomPage>();
    co_await tour.SnapCleanAs(1.6f, "room_intro");
    // This dialog is closed unconfirmed. FillRoom creates the room with options of its own, so the
    // values here just fill the picture.
    RoomCreateDialog::Open(false, {.IsPublic = true, .LevelMin = 10});
    co_await tour.SnapAs(1.1f, "create_dialog");
    co_await Tour::ClosePopups();
    co_await FillRoom();
    co_await tour.SnapCleanAs(1.2f, "lobby_host");
    SeatMenu::Open(6);
    co_await tour.SnapAs(1.1f, "seat_menu");
    co_await Tour::ClosePopups();
    InvitePanel& panel = InvitePanel::Open();
    // Lets the panel settle before the search, whose results then have 1.8 seconds to appear.
    co_await RealSeconds(0.6f);
    panel.SearchNow("Jel");
    co_await tour.SnapCleanAs(1.8f, "invite_panel");
    co_await Tour::ClosePopups();
}

Task<> VisitOthers(Tour& tour) {
    MockWorld::QueueInvite();
    // Asks for an early poll, so that the queued invitation turns up within the 8 seconds below.
    RoomInvites::PollSoon();
    co_await Tour::WaitFor("an invitation", [] { return InviteToast::Showing() != nullptr; }, 8);
    co_await tour.SnapCleanAs(1.2f, "invite_toast");
    // Asked again after the picture, because the toast may have gone by itself. Then there is
    // nothing to decline.
    if (const RoomInvite* invite = InviteToast::Showing()) co_await Tour::Answer(RoomInvites::DeclineAsync(*invite));
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await RealSeconds(0.6f);

    const Ref list = Tour::Menu().OpenPage<FindRoomPage>();
    // The list is held by a Ref, so a page that closes meanwhile ends the wait, as does the first
    // row.
    co_await Tour::WaitFor("open rooms", [=] { return !list || list->RowCount() > 0; }, 6);
    co_await tour.SnapCleanAs(1.4f, "find_room");
    co_await Tour::ClosePage(0.8f);
    co_await Tour::Answer(RoomSession::JoinAsync("GFLH0C"));
    co_await tour.SnapCleanAs(1.6f, "lobby_guest");
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await RealSeconds(0.6f);
}

Task<> PlayForTwo(Tour& tour) {
    RoomCreateOptions options = RoomSession::DefaultOptions();
    // Locks every seat from the third on, so the match has exactly two places. The list must hold
    // at least two seats.
    std::fill(options.Seats.begin() + 2, options.Seats.end(), LobbySeat::Locked);
    co_await Tour::Answer(RoomSession::CreateAsync(options));
    co_await Tour::Answer(RoomSession::SetModeAsync("koth"));
    co_await Tour::WaitFor("the other one to be ready", &RoomSession::AllReady, LongestArrival);
    // A short pause between the other player's readiness and the start.
    co_await RealSeconds(0.8f);
    co_await Tour::Answer(RoomSession::StartAsync());
    const GameBootstrap& director = Tour::Director();
    co_await Tour::WaitFor(
        "the room's match", [&] { return director.CurrentFlow() == GameBootstrap::Flow::Match; }, LongestArrival);
    co_await Tour::PassCountdown();
    co_await RealSeconds(5);
    // Logs how many norbles really take part; without a round it says 0 instead of reading a null
    // pointer.
    Log::Info(fmt::format("[Quorbel] Oda turu: 2 kişilik maç, {} norble",
                          director.Round() ? director.Round()->Norbles().size() : 0));
    co_await tour.SnapAs(0, "match_2p");
    // Nobody is thrown out here, so the round runs its normal course, up to 120 seconds.
    co_await Tour::ReachResults(LongestRound);
    co_await tour.SnapCleanAs(1.4f, "results_2p");
}
} // namespace

// Hosts a room, visits other players' rooms and plays a match for two.
Task<> Tours::Rooms(Tour tour) {
    co_await RealSeconds(3.6f);
    // The menu alone isn't enough: the friend and room requests that follow need the online
    // services to be ready.
    co_await Tour::WaitFor("the menu", [] { return Tour::Director().InMenu() && OnlineServices::IsReady(); });
    co_await FindFriends();
    co_await HostRoom(tour);
    co_await VisitOthers(tour);
    co_await PlayForTwo(tour);
    Log::Info("[Quorbel] Oda turu bitti");
    co_await tour.End();
}
