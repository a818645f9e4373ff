#pragma once

#include "game/hud/tournament/TournamentPieces.h"
#include "game/player/ModeCatalog.h"

#include <optional>
#include <vector>

class Tournament;

// The random choice of the next game: pictures of games flip by, slower and slower, until one stays.
class GameRoulette {
public:
    explicit GameRoulette(RectTransform& parent);
    RectTransform& Root() const { return *root; }

    void Spin(const Tournament& tournament, GameModeKind game);
    void Tick(float dt, TournamentPieces::StarBursts& bursts);
    float SinceLanding() const { return landedFor; } // seconds since the last flip; negative before it

private:
    void Flip(GameModeKind kind);
    void Land(TournamentPieces::StarBursts& bursts);
    void Celebrate(float dt);

    RectTransform *root, *window;
    Image *rays, *glow;
    std::optional<TournamentPieces::ModePicture> picture;
    Label *name, *description, *ready;
    std::vector<GameModeKind> others;
    GameModeKind chosen = GameModeKind::Sumo;
    int shown = -1; // number of the current flip
    float time = 0, landedFor = -1;
};
