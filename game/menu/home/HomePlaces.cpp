#include "game/menu/home/HomePlaces.h"

#include "game/menu/MainMenu.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiToasts.h"

namespace {
// What the game does not have yet says so, by its name.
constexpr struct {
    HomePlace Place;
    const char* NameKey;
} ToCome[] = {{HomePlace::Friends, "menu.social"},
              {HomePlace::Champions, "menu.champions"},
              {HomePlace::Profile, "menu.profile"}};
} // namespace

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
    if (place == HomePlace::Room) {
        menu.OpenPage<CustomRoomPage>();
        return;
    }
    for (const auto& [soon, nameKey] : ToCome)
        if (soon == place) return UiToasts::ShowKey("modes.soon_toast", ToastKind::Info, {LocKey{nameKey}});
}
