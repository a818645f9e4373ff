/*
 * Walks through the menu's pages, then follows one match from the play button to the results and
 * back to the menu. Each page is opened, given time to settle, photographed and closed before the
 * next one opens. The match is cut short by throwing the bots out, and the profile is shown at the
 * very end.
 */
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/home/HomePlaces.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/ui/UiPopup.h"

// Visits the menu's pages, plays a match and returns to the menu with its reward.
Task<> Tours::Menu(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);

    auto* norbles = menu.OpenPage<NorblesPage>();
    co_await tour.Snap(1.6f);
    // The page pointer may be null; the tour then still takes its pictures, so their count stays
    // the same.
    if (norbles) norbles->ShowClass("galaxy");
    co_await tour.Snap(1.2f);
    co_await Tour::ClosePage();

    auto* shop = menu.OpenPage<ShopPage>();
    co_await tour.Snap(1.5f);
    if (shop) shop->ShowTab(ShopPage::EggsTab);
    co_await tour.Snap(0.9f);
    if (shop) shop->ShowTab(ShopPage::CurrencyTab);
    co_await tour.Snap(0.9f);
    co_await Tour::ClosePage();

    menu.OpenPage<EventsPage>();
    co_await tour.Snap(1.5f);
    co_await Tour::ClosePage();
    menu.OpenPage<FriendsPage>();
    co_await tour.Snap(1.5f);
    co_await Tour::ClosePage();
    menu.OpenPage<LeaderboardPage>();
    co_await tour.Snap(1.6f);
    co_await Tour::ClosePage();
    menu.OpenPage<ModeSelectPage>();
    co_await tour.Snap(1.4f);
    co_await Tour::ClosePage(0.8f);

    menu.PressPlay();
    co_await tour.Snap(1.5f);
    co_await Tour::EnterMatch();
    co_await tour.Snap(1.6f);
    Tour::Director().OpenPause();
    co_await tour.Snap(1);
    // The pause menu is closed before the bots are thrown out and the results awaited.
    co_await Tour::ClosePopups();
    Tour::ThrowBotsOut();
    co_await Tour::ReachResults();
    co_await tour.Snap(1.3f);
    co_await Tour::LeaveMatch();
    co_await tour.Snap(1.9f);
    // Waits at most 8 seconds, as a match needn't bring a new level. The result is ignored, so the
    // next picture is taken with or without the popup.
    co_await Tour::WaitFor("a new level", &UiPopups::AnyOpen, 8);
    co_await tour.Snap(1);
    co_await Tour::ClosePopups(1);
    HomePlaces::Open(menu, HomePlace::Profile);
    co_await tour.Snap(1.1f);
    co_await tour.End();
}
