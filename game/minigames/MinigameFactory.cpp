#include "engine/scene/SceneObject.h"
#include "game/core/Minigame.h"
#include "game/minigames/DropGrabGame.h"
#include "game/minigames/HexFallGame.h"
#include "game/minigames/HotPotatoGame.h"
#include "game/minigames/KingHillGame.h"
#include "game/minigames/RaceGame.h"
#include "game/minigames/SoccerGame.h"
#include "game/minigames/SumoNorbleGame.h"

Minigame& MinigameFactory::Create(GameModeKind kind, SceneObject& root) {
    switch (kind) {
    case GameModeKind::DropGrab:
        return root.Add<DropGrabGame>();
    case GameModeKind::HotPotato:
        return root.Add<HotPotatoGame>();
    case GameModeKind::KingOfHill:
        return root.Add<KingHillGame>();
    case GameModeKind::HexFall:
        return root.Add<HexFallGame>();
    case GameModeKind::Race:
        return root.Add<RaceGame>();
    case GameModeKind::Soccer:
        return root.Add<SoccerGame>();
    default:
        return root.Add<SumoNorbleGame>();
    }
}

GameModeKind MinigameFactory::KindOf(const Minigame& game) {
    if (dynamic_cast<const DropGrabGame*>(&game)) return GameModeKind::DropGrab;
    if (dynamic_cast<const HotPotatoGame*>(&game)) return GameModeKind::HotPotato;
    if (dynamic_cast<const KingHillGame*>(&game)) return GameModeKind::KingOfHill;
    if (dynamic_cast<const HexFallGame*>(&game)) return GameModeKind::HexFall;
    if (dynamic_cast<const RaceGame*>(&game)) return GameModeKind::Race;
    if (dynamic_cast<const SoccerGame*>(&game)) return GameModeKind::Soccer;
    return GameModeKind::Sumo;
}
