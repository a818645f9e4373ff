/*
 * Photographs the play button being pressed, then a series of pages and popups, and at last a
 * match from matchmaking to its HUD. Each page or popup is opened, photographed into the tour's
 * folder and closed again before the next one, so that they do not cover each other. The pictures
 * are told apart by name, so the names must stay different.
 */
#include "game/devtools/UiKitGallery.h"
#include "game/devtools/tours/Tours.h"
#include "game/menu/MainMenu.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"

namespace {
// Holds or releases the play button, to photograph its pressed look without clicking it.
void HoldPlay(bool down) {
    // Press and release use the same id, so that both belong to one touch.
    constexpr int Finger = 7;
    UiButton* play = TourHands::FindButton(&Tour::Menu().Object(), "Play");
    // Without the button nothing is pressed, but the tour still takes its pictures.
    if (!play) return;
    if (down)
        play->PointerPressed({.Id = Finger});
    else
        play->PointerReleased({.Id = Finger});
}
} // namespace

// The UI kit's widgets in use: a button press frame by frame, the menu's pages and a match.
Task<> Tours::UiKit(Tour tour) {
    const auto snap = [&](float after, std::string_view name) {
        return tour.SnapFile(after, tour.Folder() + "/" + std::string(name) + ".png");
    };
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.4f);
    UiToasts::Clear();
    co_await snap(0.3f, "menu");
    co_await snap(0, "press_0");
    // The four pictures show the button at rest, held for 0.22 s, 0.07 s after its release, and
    // 0.5 s after that.
    HoldPlay(true);
    co_await snap(0.22f, "press_1");
    HoldPlay(false);
    co_await snap(0.07f, "press_2");
    co_await snap(0.5f, "press_3");

    menu.OpenPage<EventsPage>();
    co_await snap(1.6f, "events");
    co_await Tour::ClosePage(0.5f);
    menu.OpenPage<ShopPage>();
    co_await snap(1.6f, "shop");
    co_await Tour::ClosePage(0.5f);
    ProgressionPage::Open(menu, ProgressionPage::ChallengesTab);
    co_await snap(1.6f, "quests");
    co_await Tour::ClosePage();
    SettingsPopup::Open();
    co_await snap(1.2f, "settings");
    co_await Tour::ClosePopups();
    UiKitGallery::Open(UiKitGallery::Buttons);
    co_await snap(1.5f, "buttons");
    co_await Tour::ClosePopups(0.4f);
    UiKitGallery::Open(UiKitGallery::Feedback);
    co_await snap(1.5f, "kit_feedback");
    co_await Tour::ClosePopups();

    menu.OpenPage<FriendsPage>();
    co_await snap(1.5f, "friends");
    co_await Tour::ClosePage(0.5f);

    // Starts a match for real, so it has to come after all the menu pages.
    menu.PressPlay();
    co_await snap(1.5f, "matchmaking");
    co_await Tour::EnterMatch();
    co_await snap(2.2f, "hud");
    co_await RealSeconds(0.5f);
    co_await tour.End();
}
