/*
 * Turns a HomePlace into the page, tab or popup behind it, so that a button needs to carry no more
 * than an enum value.
 */
#include "game/menu/home/HomePlaces.h"

#include "game/menu/MainMenu.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/social/profile/ProfilePopup.h"

void HomePlaces::Open(MainMenu& menu, HomePlace place) {
    // There is no default case: a value without a case opens nothing, and compilers can warn when
    // a new place is left out.
    switch (place) {
    case HomePlace::Events:
        menu.OpenPage<EventsPage>();
        break;
    case HomePlace::Friends:
        menu.OpenPage<FriendsPage>();
        break;
    case HomePlace::Challenges:
        ProgressionPage::Open(menu, ProgressionPage::ChallengesTab);
        break;
    // Shares its page with Challenges; just the tab differs. Shop and Currencies are paired in the
    // same way.
    case HomePlace::Season:
        ProgressionPage::Open(menu, ProgressionPage::SeasonTab);
        break;
    case HomePlace::Shop:
        ShopPage::Open(menu, ShopPage::FeaturedTab);
        break;
    case HomePlace::Currencies:
        ShopPage::Open(menu, ShopPage::CurrencyTab);
        break;
    case HomePlace::Norbles:
        menu.OpenPage<NorblesPage>();
        break;
    case HomePlace::Wardrobe:
        menu.OpenPage<WardrobePage>();
        break;
    case HomePlace::Room:
        menu.OpenPage<CustomRoomPage>();
        break;
    case HomePlace::Champions:
        menu.OpenPage<LeaderboardPage>();
        break;
    case HomePlace::Profile:
        // The one place that opens as a popup and does not go through the menu.
        ProfilePopup::Open();
        break;
    }
}
