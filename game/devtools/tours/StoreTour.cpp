/*
 * Takes the store pictures in a fixed order: four matches, the menu, two pages and the podium.
 * ShootMatch and ShootScreen both show a headline, give it time to appear and finish in the local
 * Snap. The shot number selects the picture and the text number its headline, and they needn't
 * agree: shot 2 uses text 3. Toasts are held back from ClearScreen until the end of the tour.
 */
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "game/devtools/CaptureTours.h"
#include "game/devtools/tours/StoreMatch.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/hud/HudView.h"
#include "game/menu/LaunchCaption.h"
#include "game/menu/MainMenu.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiIcon.h"

#include <fmt/format.h>

namespace {
constexpr int MostReplays = 3;
constexpr float CaptionAppears = 0.4f; // seconds that a picture's headline needs to appear

bool IsWanted(int shot) { return CaptureTours::IsListed("-launchonly", fmt::format("{}", shot)); }

void ShowCaption(int text, CaptionPlace place) {
    // One number stands for two text keys: 3 gives launch.cap3 and launch.sub3.
    if (!CommandLine::Has("-norbleshotnocaption"))
        LaunchCaption::Show(fmt::format("launch.cap{}", text), fmt::format("launch.sub{}", text), place);
}

Task<> Snap(Tour& tour, int shot) {
    // Waits 0 seconds because the callers have already waited. The headline may go only after this
    // returns, when the picture has been taken.
    co_await tour.Snap(0, shot);
    LaunchCaption::Hide();
}

Task<> ShootScreen(Tour& tour, int shot, int text, CaptionPlace place) {
    ShowCaption(text, place);
    co_await RealSeconds(CaptionAppears);
    co_await Snap(tour, shot);
}

// Takes a picture of a match. If the player's norble falls, the match is played again: a lost game doesn't sell.
Task<> ShootMatch(Tour& tour, int shot, std::string mode, float wait, int text) {
    if (!IsWanted(shot)) co_return;
    // With MostReplays at 3 a match is played at most four times, with replays at 0, 1, 2 and 3.
    // The last one is photographed even if the norble fell.
    for (int replays = 0;; ++replays) {
        co_await StoreMatch::Start(mode, true);
        // Must follow Start, which brings the new round. Each pass gets a fresh watch, so a fall
        // in the previous match doesn't count.
        const StoreMatch::PlayerDownWatch watch(Tour::Director().Round());
        co_await RealSeconds(wait);
        Tour::Director().Hud().ShowObjective({}, UiIcon::None);
        ShowCaption(text, CaptionPlace::Bottom);
        co_await RealSeconds(CaptionAppears);
        // Checked after the headline has appeared, so that a fall during that wait is noticed too.
        if ((!watch.Down() && !StoreMatch::IsPlayerOut()) || replays == MostReplays) break;
        LaunchCaption::Hide();
        Log::Info(fmt::format("[Quorbel] Store frame {}: your norble fell, replaying {}", shot, mode));
    }
    co_await Snap(tour, shot);
}
} // namespace

// Takes eight pictures for app stores, each with a headline, at twice the window's size unless -norbleshotsuper
// overrides it.
Task<> Tours::StorePictures(Tour tour) {
    tour.Scale = 2;
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3);
    StoreMatch::ClearScreen();
    co_await ShootMatch(tour, 1, "sumo", 1.2f, 1);
    co_await ShootMatch(tour, 2, "hexfall", 14, 3);
    co_await ShootMatch(tour, 3, "soccer", 8, 4);
    co_await ShootMatch(tour, 4, "drops", 9, 2);

    if (Tour::Director().CurrentFlow() == GameBootstrap::Flow::Match) {
        co_await Tour::LeaveMatch();
        // This condition acts as well as tests: it runs once per frame, so a popup that opens
        // later is closed as well.
        co_await Tour::WaitFor("the rewards", [&] {
            UiPopups::CloseAll(); // closes the level-up popups, which would hide the picture
            return !menu.Busy();
        });
    }
    UiToasts::Clear();
    co_await RealSeconds(1.2f);
    if (IsWanted(5)) co_await ShootScreen(tour, 5, 8, CaptionPlace::LowerLeft);
    if (IsWanted(6)) {
        NorblesPage* page = menu.OpenPage<NorblesPage>();
        co_await RealSeconds(1.4f);
        if (page) page->ShowClass("galaxy");
        co_await RealSeconds(1.2f);
        co_await ShootScreen(tour, 6, 6, CaptionPlace::TopLeft);
        co_await Tour::ClosePage();
    }
    if (IsWanted(7)) {
        menu.OpenPage<WardrobePage>();
        co_await RealSeconds(1.8f);
        co_await ShootScreen(tour, 7, 5, CaptionPlace::TopLeft);
        co_await Tour::ClosePage();
    }
    if (IsWanted(8)) {
        // The podium comes last because it hides the menu, which the pictures before it need.
        StoreMatch::ShowPodium();
        co_await RealSeconds(4.6f);
        co_await ShootScreen(tour, 8, 7, CaptionPlace::Top);
    }
    StoreMatch::End();
    co_await RealSeconds(0.8f);
    co_await tour.End();
}
