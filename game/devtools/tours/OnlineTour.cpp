/*
 * Tours the online features by acting as a player: it waits for friends, loads both leaderboards,
 * hosts and joins a room and links an account. The visits run strictly one after another, and each
 * closes its own page or popup so that the next starts from the menu. Waits for other players or
 * loading have time limits, so a slow answer delays the tour but doesn't stop it.
 */
#include "engine/base/Crypto.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/social/account/AccountPopup.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"

namespace {
constexpr float LongestLoading = 8, LongestStart = 12; // seconds

void ChooseSecondTab(const SceneObject& screen) {
    // Tabs count from zero, so 1 is the second. A screen without tabs stays as it is.
    if (UiTabs* tabs = TourHands::FirstTabs(&screen)) tabs->Select(1);
}

Task<> VisitFriends(Tour& tour) {
    Tour::Menu().OpenPage<FriendsPage>();
    co_await tour.Snap(1.6f);
    co_await Tour::WaitFor("friends who accept", [] { return FriendsHub::FriendCount() > 1; }, LongestStart);
    co_await RealSeconds(0.8f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);
    co_await Tour::ClosePage();
}

Task<> VisitLeaderboards(Tour& tour) {
    // Drops the boards loaded earlier, so that the picture after 0.45 seconds can show the page
    // while it loads.
    OnlineLeaderboards::Invalidate();
    const Ref page = Tour::Menu().OpenPage<LeaderboardPage>();
    // Holds a Ref by value: a page that closes during the wait counts as loaded instead of being
    // read after its end. The same check serves both tabs.
    const auto isLoaded = [=] { return !page || page->Loaded(); };
    co_await tour.Snap(0.45f);
    co_await Tour::WaitFor("the board", isLoaded, LongestLoading);
    co_await tour.Snap(1.2f);
    if (page) ChooseSecondTab(page->Object());
    // Gives the second tab time to start loading; asked at once, the check could still see the
    // first board as loaded.
    co_await RealSeconds(0.3f);
    co_await Tour::WaitFor("the other board", isLoaded, LongestLoading);
    co_await tour.Snap(1.2f);
    co_await Tour::ClosePage();
}

Task<> LeaveRoomMatch() {
    co_await Tour::LeaveMatch();
    co_await RealSeconds(1.6f);
}

// Hosts a room until it is full, then visits another player's room.
Task<> VisitRooms(Tour& tour) {
    const auto inMatch = [] { return Tour::Director().CurrentFlow() == GameBootstrap::Flow::Match; };
    Tour::Menu().OpenPage<CustomRoomPage>();
    co_await tour.Snap(1.4f);
    co_await Tour::Answer(RoomSession::CreateAsync());
    co_await tour.Snap(1.6f);
    // More than two members means the host and at least two others. After 20 seconds the tour
    // starts the match with whoever is there.
    co_await Tour::WaitFor(
        "a full room", [] { return RoomSession::AllReady() && RoomSession::Members().size() > 2; }, 20);
    co_await RealSeconds(0.8f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);
    co_await Tour::Answer(RoomSession::StartAsync());
    co_await Tour::WaitFor("the room's match", inMatch, LongestStart);
    co_await tour.Snap(4.5f);
    // Leaving the match doesn't leave the room, which is why LeaveAsync follows separately.
    co_await LeaveRoomMatch();
    co_await tour.Snap(0);

    // The hosted room is given up before the tour joins another one as a guest.
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await RealSeconds(0.4f);
    co_await Tour::Answer(RoomSession::JoinAsync("U3VD7I"));
    co_await tour.Snap(1.4f);
    co_await Tour::Answer(RoomSession::SetReadyAsync(true));
    // A guest can't start the match, so from here on the tour reports itself ready and waits for
    // the host.
    co_await Tour::WaitFor("the host's start", &RoomSession::IsStarting, LongestStart);
    co_await tour.Snap(0);
    co_await Tour::WaitFor("his match", inMatch, LongestStart);
    co_await RealSeconds(1);
    co_await LeaveRoomMatch();
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await Tour::ClosePage();
}

Task<> VisitAccount(Tour& tour) {
    const Ref popup = AccountPopup::Open();
    co_await tour.Snap(1.2f);
    // Linking is left out when there are no other players. The name has at most 15 characters; the
    // fixed start of the password supplies upper and lower case, a digit and a symbol whatever the
    // random part holds.
    if (OnlineServices::HasOtherPlayers()) {
        // A throwaway account: its random password isn't kept.
        const std::string name = "tour_" + Crypto::Guid().substr(0, 10),
                          password = "Aa1!" + Crypto::Guid().substr(0, 16);
        co_await Tour::Answer(Backend::Auth().LinkUsernamePasswordAsync(name, password));
        co_await tour.Snap(0.8f);
    }
    // The popup may have closed while the account was being linked, so the Ref is tested first.
    if (popup) ChooseSecondTab(popup->Object());
    co_await tour.Snap(0.8f);
    co_await Tour::ClosePopups();
}
} // namespace

// The online features: friends, leaderboards, rooms and the account.
Task<> Tours::Online(Tour tour) {
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);
    co_await VisitFriends(tour);
    co_await VisitLeaderboards(tour);
    co_await VisitRooms(tour);
    co_await VisitAccount(tour);
    SettingsPopup::Open();
    co_await tour.Snap(1);
    co_await tour.End();
}
