/*
 * Opens one overlay after another and saves each picture under a fixed name instead of a number.
 * Every overlay is closed again before the next step, so that none shows up in a later picture.
 * The match in the second half supplies the pause menu, the results and perhaps a new level.
 */
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"

// Everything that covers the game: popups, a page, the pause menu and the results. Saves files like
// popup_settings_tour.png.
Task<> Tours::Overlays(Tour tour) {
    co_await RealSeconds(3.6f);
    co_await Tour::ClearToasts();
    SettingsPopup::Open();
    co_await tour.SnapAs(1.2f, "popup_settings");
    co_await Tour::ClosePopups(0.6f);
    UiPopups::Confirm("pause.leave_title", "pause.leave_message", {}, "pause.leave_confirm", {});
    co_await tour.SnapAs(1, "popup_confirm");
    co_await Tour::ClosePopups(0.6f);
    Tour::Menu().OpenPage<NorblesPage>();
    co_await tour.SnapAs(1.6f, "popup_norbles");
    co_await Tour::ClosePage(0.8f);

    co_await Tour::EnterMatch();
    co_await RealSeconds(1.6f);
    Tour::Director().OpenPause();
    co_await tour.SnapAs(1, "popup_pause");
    co_await Tour::ClosePopups(0.4f);
    Tour::ThrowBotsOut();
    co_await Tour::ReachResults();
    co_await tour.SnapCleanAs(1, "results");
    co_await Tour::LeaveMatch();
    // A match doesn't have to bring a new level. Without the popup in 8 seconds its file isn't
    // written, rather than showing the bare menu.
    if (co_await Tour::WaitFor("a new level", &UiPopups::AnyOpen, 8)) co_await tour.SnapAs(1, "popup_levelup");
    co_await RealSeconds(0.4f);
    co_await tour.End();
}
