#include "engine/scene/SceneObject.h"
#include "game/core/Minigame.h"
#include "game/minigames/drops/DropGrabGame.h"
#include "game/minigames/hexfall/HexFallGame.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/minigames/koth/KingHillGame.h"
#include "game/minigames/race/RaceGame.h"
#include "game/minigames/soccer/SoccerGame.h"
#include "game/minigames/sumo/SumoNorbleGame.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>

namespace {
struct GameClass {
    GameModeKind Kind;
    Minigame& (*Create)(SceneObject& root);
    bool (*IsOf)(const Minigame& game);
};

template <class Game> constexpr GameClass Plays(GameModeKind kind) {
    return {kind, [](SceneObject& root) -> Minigame& { return root.Add<Game>(); },
            [](const Minigame& game) { return dynamic_cast<const Game*>(&game) != nullptr; }};
}

// Modes without an entry play the first game.
constexpr GameClass Games[] = {
    Plays<SumoNorbleGame>(GameModeKind::Sumo),     Plays<DropGrabGame>(GameModeKind::DropGrab),
    Plays<RaceGame>(GameModeKind::Race),           Plays<HotPotatoGame>(GameModeKind::HotPotato),
    Plays<KingHillGame>(GameModeKind::KingOfHill), Plays<HexFallGame>(GameModeKind::HexFall),
    Plays<SoccerGame>(GameModeKind::Soccer),
};

template <class Test> const GameClass& FirstThat(Test test) {
    const auto* const found = std::ranges::find_if(Games, test);
    return found == std::end(Games) ? Games[0] : *found;
}
} // namespace

Minigame& MinigameFactory::Create(GameModeKind kind, SceneObject& root) {
    return FirstThat([kind](const GameClass& one) { return one.Kind == kind; }).Create(root);
}

GameModeKind MinigameFactory::KindOf(const Minigame& game) {
    return FirstThat([&game](const GameClass& one) { return one.IsOf(game); }).Kind;
}
