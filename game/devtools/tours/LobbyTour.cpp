#include "game/devtools/tours/Tours.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/home/HomePlaces.h"

#include <fmt/format.h>

// The island, and what leads from it into a match. "lobby_modes.png"
Task<> Tours::Lobby(Tour tour) {
    const auto snap = [&](float after, std::string_view content) {
        return tour.SnapFile(after, fmt::format("{}/{}{}.png", tour.Folder(), tour.Name(), content));
    };
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.6f);
    co_await Tour::ClearToasts();
    co_await snap(0.1f, "");
    menu.OpenPage<ModeSelectPage>();
    co_await snap(1.8f, "_modes");
    co_await Tour::ClosePage(1.2f);
    HomePlaces::Open(menu, HomePlace::Room);
    co_await snap(1.8f, "_room");
    co_await tour.End();
}
