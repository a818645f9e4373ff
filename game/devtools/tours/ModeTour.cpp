#include "game/devtools/CaptureTours.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/HudView.h"
#include "game/player/ModeCatalog.h"

#include <fmt/format.h>

namespace {
// How long after the start of a match the mode looks interesting.
float SecondsUntilAction(GameModeKind kind) {
    switch (kind) {
    case GameModeKind::Sumo:
        return 2.2f;
    case GameModeKind::Playground:
        return 3;
    case GameModeKind::DropGrab:
        return 4.3f;
    case GameModeKind::Tournament:
        return 4.4f;
    default:
        return 5.5f;
    }
}
} // namespace

// Takes a picture for each mode's card in the menu. -modeshotsonly limits it to a list of modes.
Task<> Tours::Modes(std::string folder) {
    GameBootstrap& director = Tour::Director();
    Tour tour(folder + "/modes.png");
    for (const ModeDef& mode : ModeCatalog::Modes()) {
        if (!mode.Available || mode.Thumbnail.empty() || !CaptureTours::IsListed("-modeshotsonly", mode.Id)) continue;
        if (mode.Kind == GameModeKind::Tournament)
            director.Matches().Tournament().ShowPreview();
        else
            director.Matches().StartGameMode(mode);
        director.Hud().Hidden = true;
        director.Arrive(GameBootstrap::Flow::Match);
        co_await tour.SnapFile(SecondsUntilAction(mode.Kind), fmt::format("{}/Mode_{}.png", tour.Folder(), mode.Name));
        co_await RealSeconds(0.5f);
    }
    co_await RealSeconds(1);
    co_await tour.End();
}
