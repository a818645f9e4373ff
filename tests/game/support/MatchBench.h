#pragma once

#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/RoundManager.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/support/MatchRecorder.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A whole match without a screen, run as in the game but as fast as the processor can.
class MatchBench {
public:
    struct Setup {
        GameModeKind Mode = GameModeKind::Sumo;
        int Players = 8;
        std::uint32_t Seed = 1;
        bool WithPlayer = false; // the first body belongs to the local player and stands still
        bool WithBots = true;    // false: nobody steers any of the bodies
        float FrameTime = 1.0f / 60;
    };

    explicit MatchBench(const Setup& setup);
    ~MatchBench();
    MatchBench(const MatchBench&) = delete;
    MatchBench& operator=(const MatchBench&) = delete;

    NorbleWorld World;
    Match Played;
    const GameModeKind Mode = Played.Kind;
    NorbleList& Norbles = Played.Norbles;
    std::vector<std::unique_ptr<BotBrain>>& Bots = Played.Bots;
    MatchRecorder Told;

    Minigame& Game() const { return *Played.Game(); }
    template <class T> T& GameAs() const { return dynamic_cast<T&>(Game()); }
    RoundManager& Round() const { return *Played.Round(); }
    NorbleBody& Body(int index) const { return *Norbles[static_cast<std::size_t>(index)]; }

    void Frame();
    void Run(float seconds); // seconds of unscaled time
    void SkipCountdown();
    // Returns false when there are no results after this many seconds.
    bool RunToResults(float most = 600);

    // Statistics of the match so far.
    int Eliminations = 0, Falls = 0;
    int Credited = 0;   // eliminations and falls within three seconds after a hit by another body
    float Farthest = 0; // largest distance of a body in play from the middle
    bool Finite = true; // false once any position was infinite or not a number

private:
    void Watch();

    float frameTime;
};

// Collects figures of many rounds and gives the minimum, mean and maximum of each.
class RoundTable {
public:
    void Add(std::string_view figure, double value);
    // Adds the figures that all modes have.
    void Add(const MatchBench& match);
    double Mean(std::string_view figure) const;
    double Least(std::string_view figure) const;
    double Most(std::string_view figure) const;
    std::string Text(std::string_view title) const;

private:
    struct Column {
        std::string Figure;
        std::vector<double> Values;
    };
    const Column& Of(std::string_view figure) const;
    std::vector<Column> columns;
};
