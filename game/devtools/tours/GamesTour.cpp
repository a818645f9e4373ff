/*
 * Photographs the mode page and then plays a fixed list of minigames one after another. Each Visit
 * says which mode to start, how long to play before the first picture and whether to stay for the
 * results.
 */
#include "engine/base/CommandLine.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/hud/HudView.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/player/ModeCatalog.h"

namespace {
constexpr float LongestRound = 150; // seconds

struct Visit {
    const char* Mode;
    float Wait; // seconds of play before the picture
    bool ToTheEnd = false;
};
// Each name must be the id of a mode in the catalog, because the result of the lookup is
// dereferenced.
constexpr Visit Visits[] = {{"drops", 9}, {"race", 8, true}, {"hotpotato", 5, true},
                            {"koth", 8},  {"hexfall", 4},    {"soccer", 7}};
} // namespace

// All minigames except the first: the countdown, two pictures of play, and the end of some.
Task<> Tours::Games(Tour tour) {
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    auto* modes = Tour::Menu().OpenPage<ModeSelectPage>();
    co_await tour.Snap(1.6f);
    if (modes) modes->ScrollTo(static_cast<int>(ModeCatalog::Modes().size()) - 1);
    co_await tour.Snap(1.2f);
    co_await Tour::ClosePage();

    for (const Visit& visit : Visits) {
        Tour::StartMatch(*ModeCatalog::Find(visit.Mode));
        // Set again for each match, after it has started.
        Tour::Director().Hud().Hidden = CommandLine::Has("-nohud");
        co_await tour.Snap(1.2f);
        co_await Tour::PassCountdown();
        co_await tour.Snap(visit.Wait);
        co_await tour.Snap(3.5f);
        // The others are cut short: the next StartMatch follows directly on their second picture.
        if (!visit.ToTheEnd) continue;
        co_await Tour::ReachResults(LongestRound);
        co_await tour.Snap(1.3f);
    }
    co_await tour.End();
}
