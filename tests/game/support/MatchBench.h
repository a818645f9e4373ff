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

// A whole match without a screen, as the game runs it, but as fast as the processor can.
class MatchBench {
public:
    struct Setup {
        GameModeKind Mode = GameModeKind::Sumo;
        int Players = 8;
        std::uint32_t Seed = 1;
        bool WithPlayer = false; // the first body is the local player's; nobody steers it
        bool WithBots = true;    // else nobody steers anyone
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
    void Run(float seconds); // of unscaled time
    void SkipCountdown();
    // False when the results did not come within so many seconds.
    bool RunToResults(float most = 600);

    // What happened so far.
    int Eliminations = 0, Falls = 0;
    int Credited = 0;   // of both: someone hit the body in the three seconds before
    float Farthest = 0; // a body in play from the middle
    bool Finite = true; // no position was ever anything but a number

private:
    void Watch();

    float frameTime;
};

// Figures of many rounds: the least, the mean and the most of each.
class RoundTable {
public:
    void Add(std::string_view figure, double value);
    // What every mode has in common.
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
