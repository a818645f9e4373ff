#pragma once

#include "game/hud/tournament/TournamentPieces.h"
#include "game/player/ModeCatalog.h"

#include <optional>
#include <vector>

class Tournament;

// Games flip by, slower and slower, until one stays: the next one.
class GameRoulette {
public:
    explicit GameRoulette(RectTransform& parent);
    RectTransform& Root() const { return *root; }

    void Spin(const Tournament& tournament, GameModeKind game);
    void Tick(float dt, TournamentPieces::StarBursts& bursts);
    float SinceLanding() const { return landedFor; } // seconds, below zero before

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
    int shown = -1; // the flip that one sees
    float time = 0, landedFor = -1;
};
