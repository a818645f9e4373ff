/*
 * Shows messages, settings and widgets as numbered pictures. The settings popup is opened once
 * before and once after the switch to English, then each gallery tab gets a popup of its own, and
 * a question comes last. Each popup is closed before the next one opens, except the question,
 * which is still up when the tour ends.
 */
#include "game/devtools/UiKitGallery.h"
#include "game/devtools/tours/Tours.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"

// Toasts, the settings in two languages, each tab of the widget gallery, and a confirmation popup.
Task<> Tours::Ui(Tour tour) {
    // The numbers do not follow the order in which the pictures are taken. Gallery tabs count up
    // from 4, so tab 2 gets 6, and a fourth tab would get the question's 7.
    constexpr int AudioShot = 8, GraphicsShot = 9, FirstGalleryShot = 4, QuestionShot = 7;
    co_await RealSeconds(tour.Delay);
    UiToasts::ShowKey("toast.welcome", ToastKind::Reward);
    UiToasts::ShowKey("toast.style", ToastKind::Info,
                      {LocKey{SkinCatalog::StyleOrDefault(PlayerLook::StyleId()).NameKey()}});
    co_await tour.Snap(0.8f, 1);
    co_await RealSeconds(0.5f);
    SettingsPopup::Open();
    co_await tour.Snap(1.2f, 2);
    co_await RealSeconds(0.3f);
    UiPopups::CloseAll();
    // The language changes while the popup is closed, so picture 3 shows settings that were opened
    // in English.
    Loc::SetLanguage("en", false);
    co_await RealSeconds(0.4f);
    UiPopup& settings = SettingsPopup::Open();
    co_await tour.Snap(1.2f, 3);
    // Without tabs, pictures 8 and 9 are left out and the others keep their numbers.
    if (UiTabs* tabs = TourHands::FirstTabs(&settings.Object())) {
        tabs->Select(1);
        co_await tour.Snap(0.7f, AudioShot);
        tabs->Select(2);
        co_await tour.Snap(0.7f, GraphicsShot);
        co_await RealSeconds(0.2f);
    }
    settings.Close();
    co_await RealSeconds(0.4f);
    for (int tab = 0; tab < UiKitGallery::TabCount; ++tab) {
        UiPopup& gallery = UiKitGallery::Open(tab);
        co_await tour.Snap(1.5f, FirstGalleryShot + tab);
        co_await RealSeconds(0.2f);
        gallery.Close();
        co_await RealSeconds(0.4f);
    }
    UiPopups::Confirm("gallery.confirm.title", "gallery.confirm.message", {}, "gallery.confirm.yes", {});
    co_await tour.Snap(1.2f, QuestionShot);
    co_await RealSeconds(1);
    co_await tour.End();
}
