#pragma once

#include "game/director/MatchReport.h"

#include <memory>

class GameBootstrap;
class Match;
struct ModeDef;

// The road of a match that is played on this device: how it is built, begins anew and is cleared away.
class MatchFlow {
public:
    explicit MatchFlow(GameBootstrap& director);
    ~MatchFlow();

    Match* Current() const { return match.get(); }
    const ModeDef* Mode() const { return mode; }
    float Seconds() const { return seconds; } // that this round has lasted, without pauses
    MatchReport Report;

    // A new match, at once, in place of what is played.
    void StartGameMode(const ModeDef& wanted);
    void Restart();
    void ReturnToMenu();
    void ClearMode();
    void Tick(float dt, float unscaledDt);

private:
    void StartRounds();
    void StartPlayground();
    void LetBotPlay();

    GameBootstrap& director;
    std::unique_ptr<Match> match;
    const ModeDef* mode = nullptr;
    float seconds = 0;
};
