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
    if (place == HomePlace::Season) return ProgressionPage::Open(menu, ProgressionPage::SeasonTab);
    if (place == HomePlace::Challenges) return ProgressionPage::Open(menu, ProgressionPage::ChallengesTab);
    if (place == HomePlace::Shop) return ShopPage::Open(menu, ShopPage::FeaturedTab);
    if (place == HomePlace::Currencies) return ShopPage::Open(menu, ShopPage::CurrencyTab);
    if (place == HomePlace::Norbles) {
        menu.OpenPage<NorblesPage>();
        return;
    }
    if (place == HomePlace::Wardrobe) {
        menu.OpenPage<WardrobePage>();
        return;
    }
    if (place == HomePlace::Events) {
        menu.OpenPage<EventsPage>();
        return;
    }
    if (place == HomePlace::Friends) {
        menu.OpenPage<FriendsPage>();
        return;
    }
    if (place == HomePlace::Champions) {
        menu.OpenPage<LeaderboardPage>();
        return;
    }
    if (place == HomePlace::Room) {
        menu.OpenPage<CustomRoomPage>();
        return;
    }
    if (place == HomePlace::Profile) ProfilePopup::Open();
}
