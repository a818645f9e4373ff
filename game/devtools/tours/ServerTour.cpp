/*
 * Visits the events page, presses play, waits for a dedicated server and its countdown,
 * photographs the match and returns to the menu. The results of the waits are ignored, so a wait
 * that runs out is logged and the tour carries on with the next picture.
 */
#include "engine/base/Log.h"
#include "game/devtools/tours/NetMatchPictures.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/online/TournamentFeed.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/screens/events/EventsPage.h"

#include <fmt/format.h>

// Goes from the menu through a game server's lobby into a match, and back. -api sets the address of the game's server,
// which must know a game server.
Task<> Tours::Server(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(2.5f);
    co_await Tour::WaitFor("the menu", [] { return Tour::Director().InMenu(); });
    menu.OpenPage<EventsPage>();
    co_await Tour::WaitFor("the timetable", &TournamentFeed::Loaded, 4);
    co_await RealSeconds(1);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);
    co_await Tour::ClosePage(0.7f);

    menu.PressPlay();
    co_await Tour::WaitFor("a server", &Matchmaker::UsesDedicated, 15);
    co_await tour.Snap(1.2f);
    co_await Tour::WaitFor(
        "the server's countdown",
        [] {
            // Aims at the last four seconds: 3.5 ends the wait, while 12 or a negative value
            // doesn't. The second test ends it if the online match has already begun and the
            // countdown was missed.
            const float left = Matchmaker::Countdown();
            return (left >= 0 && left < 4) || Tour::Director().IsOnlineMatch();
        },
        20);
    co_await tour.Snap(0);

    co_await NetMatchPictures::AwaitMatch(40);
    co_await NetMatchPictures::Take(tour, 2);
    co_await Tour::WaitFor("the menu", [] { return Tour::Director().InMenu(); }, 20);
    co_await tour.Snap(1.5f);
    Log::Info(fmt::format("[Quorbel] Sunucu turu bitti ({} kare)", tour.ShotCount()));
    co_await tour.End();
}
