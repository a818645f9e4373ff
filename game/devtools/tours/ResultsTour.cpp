#include "game/devtools/CaptureTours.h"
#include "game/devtools/tours/Tours.h"
#include "game/player/ModeCatalog.h"

namespace {
constexpr float LongestRound = 240; // seconds
} // namespace

// Takes a picture of each game's results, named "sumo_tour.png". "-resultmodes sumo,race" limits it to some games.
Task<> Tours::Results(Tour tour) {
    co_await RealSeconds(3.2f);
    for (const ModeDef& mode : ModeCatalog::Modes()) {
        if (!mode.SupportsQuickPlay() || !CaptureTours::IsListed("-resultmodes", mode.Id)) continue;
        Tour::StartMatch(mode);
        co_await Tour::ReachResults(LongestRound);
        co_await tour.SnapCleanAs(2, mode.Id);
    }
    co_await tour.End();
}
