#include "game/menu/home/HomePlaces.h"

#include "game/menu/MainMenu.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/ui/UiToasts.h"

namespace {
// What the game does not have yet says so, by its name.
constexpr struct {
    HomePlace Place;
    const char* NameKey;
} ToCome[] = {{HomePlace::Events, "menu.events"},       {HomePlace::Friends, "menu.social"},
              {HomePlace::Shop, "menu.shop"},           {HomePlace::Currencies, "menu.shop"},
              {HomePlace::Wardrobe, "menu.wardrobe"},   {HomePlace::Room, "menu.private_game"},
              {HomePlace::Champions, "menu.champions"}, {HomePlace::Profile, "menu.profile"}};
} // namespace

void HomePlaces::Open(MainMenu& menu, HomePlace place) {
    if (place == HomePlace::Season) return ProgressionPage::Open(menu, ProgressionPage::SeasonTab);
    if (place == HomePlace::Challenges) return ProgressionPage::Open(menu, ProgressionPage::ChallengesTab);
    if (place == HomePlace::Norbles) {
        menu.OpenPage<NorblesPage>();
        return;
    }
    for (const auto& [soon, nameKey] : ToCome)
        if (soon == place) return UiToasts::ShowKey("modes.soon_toast", ToastKind::Info, {LocKey{nameKey}});
}
