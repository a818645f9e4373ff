/*
 * Shows one room from both sides without playing its match. FillRoom and HostMatch take the host's
 * part up to the start; then the tour leaves, joins another room as a guest and lets MockWorld
 * play the host. For that whole time the room's start handler is replaced by one that does
 * nothing, and the old one is put back at the end.
 */
#include "engine/base/Log.h"
#include "game/backend/Backend.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/net/session/NetSession.h"
#include "game/offline/world/MockWorld.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/SeatMenu.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr int Port = 17795;
constexpr float LongestArrival = 15; // seconds

Task<> FillRoom() {
    RoomCreateOptions options = RoomSession::DefaultOptions();
    // Seats count from zero: the third gets a bot and everything from the sixth on is locked,
    // which leaves the others as the defaults have them. The list must hold at least five seats.
    options.Seats[2] = LobbySeat::Bot;
    std::fill(options.Seats.begin() + 5, options.Seats.end(), LobbySeat::Locked);
    options.LevelMax = 20;
    co_await Tour::Answer(RoomSession::CreateAsync(options));
    co_await Tour::Answer(RoomSession::SetModeAsync("soccer"));
    // Being ready isn't enough, as the host alone could satisfy that; a second member must have
    // arrived too.
    co_await Tour::WaitFor(
        "guests", [] { return RoomSession::Members().size() > 1 && RoomSession::AllReady(); }, LongestArrival);
}

// Makes the room look as if this device hosted its match.
Task<> HostMatch() {
    co_await Tour::Answer(RoomSession::StartAsync());
    // The session is opened before its address is published in the lobby data, and both use Port,
    // so the entry matches what is listening.
    co_await Tour::Answer(NetSession::HostDirectAsync(Port, 7));
    co_await Tour::Answer(Backend::Lobbies().UpdateLobbyDataAsync(
        {{std::string(RoomSession::KeyNet), std::string(RoomSession::NetDirect)},
         {std::string(RoomSession::KeyAddr), fmt::format("192.168.1.20:{}", Port)}}));
}
} // namespace

// A room up to the start of its match, as seen by the host and by a guest. Match starts are blocked.
Task<> Tours::RoomLobby(Tour tour) {
    co_await RealSeconds(3.6f);
    co_await Tour::WaitFor("the menu", [] { return Tour::Director().InMenu() && OnlineServices::IsReady(); });
    // Returns true without starting anything, so the room stays on screen in its starting state.
    // It must be in place before HostMatch and PretendHostStarts.
    const auto starter = std::exchange(RoomSession::StartHandler, [](const RoomStart&) { return true; });
    Tour::Menu().OpenPage<CustomRoomPage>();
    co_await RealSeconds(1);

    co_await FillRoom();
    co_await tour.SnapCleanAs(1.2f, "host_lobby");
    SeatMenu::Open(3);
    co_await tour.SnapAs(1.1f, "seat_menu");
    co_await Tour::ClosePopups();
    // Opened just for the picture; the room keeps the options from FillRoom.
    RoomCreateDialog::Open(true, {.LevelMax = 20});
    co_await tour.SnapAs(1.1f, "settings_dialog");
    co_await Tour::ClosePopups();
    co_await HostMatch();
    co_await tour.SnapCleanAs(1.2f, "host_starting");
    // HostMatch really opened a session, so it is stopped before the tour leaves the room and
    // turns guest.
    NetSession::Stop();
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await RealSeconds(0.8f);

    co_await Tour::Answer(RoomSession::JoinAsync("LK8P8B"));
    co_await tour.SnapCleanAs(1.6f, "guest_lobby");
    co_await Tour::Answer(RoomSession::SetReadyAsync(true));
    co_await tour.SnapCleanAs(0.9f, "guest_ready");
    MockWorld::PretendHostStarts();
    co_await tour.SnapCleanAs(1.2f, "guest_starting");
    co_await Tour::Answer(RoomSession::LeaveAsync());
    // Restored after the last room is left; otherwise later rooms in this run would never start a
    // match.
    RoomSession::StartHandler = starter;
    Log::Info("[Quorbel] Oda lobisi turu bitti");
    co_await tour.End();
}
