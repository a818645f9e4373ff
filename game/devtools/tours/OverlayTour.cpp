#include "game/core/RoundManager.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"

#include <fmt/format.h>

// What lies over the game: popups, a page, the pause and the results. "popup_settings_tour.png"
Task<> Tours::Overlays(Tour tour) {
    const auto snap = [&](float after, std::string_view content) {
        return tour.SnapFile(after, fmt::format("{}/{}_{}", tour.Folder(), content, tour.File()));
    };
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.6f);
    UiToasts::Clear();
    SettingsPopup::Open();
    co_await snap(1.2f, "popup_settings");
    UiPopups::CloseAll();
    co_await RealSeconds(0.6f);
    UiPopups::Confirm("pause.leave_title", "pause.leave_message", {}, "pause.leave_confirm", {});
    co_await snap(1, "popup_confirm");
    UiPopups::CloseAll();
    co_await RealSeconds(0.6f);
    menu.OpenPage<NorblesPage>();
    co_await snap(1.6f, "popup_norbles");
    menu.ClosePage();
    co_await RealSeconds(0.8f);

    co_await Tour::EnterMatch();
    co_await RealSeconds(1.6f);
    Tour::Director().OpenPause();
    co_await snap(1, "popup_pause");
    UiPopups::CloseAll();
    co_await RealSeconds(0.4f);
    Tour::ThrowBotsOut();
    co_await Tour::WaitFor(
        "the results",
        [] {
            const RoundManager* round = Tour::Director().Round();
            return !round || round->Phase() == RoundPhase::Results;
        },
        200);
    co_await RealSeconds(1.3f);
    UiToasts::Clear();
    co_await snap(0, "results");
    co_await Tour::LeaveMatch();
    if (co_await Tour::WaitFor("a new level", &UiPopups::AnyOpen, 8)) co_await snap(1, "popup_levelup");
    co_await RealSeconds(0.4f);
    co_await tour.End();
}
