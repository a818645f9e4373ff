#include "game/devtools/tours/Tours.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/home/HomePlaces.h"

// Visits the lobby island and the pages that lead from it into a match. Saves files like lobby_modes.png.
Task<> Tours::Lobby(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.6f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0.1f);
    menu.OpenPage<ModeSelectPage>();
    co_await tour.SnapNamed(1.8f, "modes");
    co_await Tour::ClosePage(1.2f);
    HomePlaces::Open(menu, HomePlace::Room);
    co_await tour.SnapNamed(1.8f, "room");
    co_await tour.End();
}
