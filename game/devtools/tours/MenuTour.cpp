#include "game/devtools/tours/Tours.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/player/MatchRewards.h"
#include "game/ui/UiPopup.h"

Task<> Tours::Menu(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await tour.Snap(tour.Delay, 1);
    menu.OpenPage<ModeSelectPage>();
    co_await tour.Snap(1.5f, 2);
    menu.ClosePage();
    co_await RealSeconds(1);
    MatchRewards::Grant(1, 8, true);
    menu.PlayRewards(MatchRewards::Unshown);
    co_await tour.Snap(2.3f, 3);
    co_await Tour::WaitFor("the rewards", [&] {
        UiPopups::CloseAll(); // of new levels
        return !menu.Busy();
    });
    menu.PressPlay();
    co_await tour.Snap(2, 4);
    co_await tour.End();
}
