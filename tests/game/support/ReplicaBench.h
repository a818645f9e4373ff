#pragma once

#include "tests/game/support/MatchBench.h"

#include <deque>
#include <functional>
#include <string>
#include <vector>

// A second copy of a match that only hears of it, late: the host game's states and events, and where bodies are.
//
//     MatchBench host({.Mode = GameModeKind::Sumo});
//     ReplicaBench replica(host, 0.15f, [](Minigame& game) { ... what both must show ... });
//     while (replica.Frame()) {}
//     EXPECT_EQ(replica.Differences, std::vector<std::string>());
class ReplicaBench {
public:
    using Describe = std::function<std::string(Minigame&)>;

    // The text that Describe makes of the host when it writes a state must come out of the replica
    // when it has read that state. Scores are compared anyway.
    ReplicaBench(MatchBench& host, float delay, Describe describe = {});
    ~ReplicaBench();
    ReplicaBench(const ReplicaBench&) = delete;
    ReplicaBench& operator=(const ReplicaBench&) = delete;

    // Moves both by a frame. False once the replica shows the results.
    bool Frame();

    NorbleWorld World;
    NorbleList Norbles;
    std::vector<std::string> Differences; // the first few
    int States = 0, Events = 0;           // that arrived

    Minigame& Game() const { return *game; }
    template <class T> T& GameAs() const { return dynamic_cast<T&>(*game); }
    RoundManager& Round() const { return *round; }

private:
    struct Message {
        double Due;
        std::function<void()> Arrive;
    };

    void Post(std::function<void()> arrive);
    void Listen();
    void PostBodies();
    void PostState();
    void ReadState(std::vector<std::uint8_t> bytes, const std::vector<int>& scores, const std::string& shown);
    void Differ(std::string text);
    NorbleBody* Twin(const NorbleBody* body) const;
    NorbleList Twins(const NorbleList& list) const;

    MatchBench* host;
    float delay;
    Describe describe;
    SceneObject* root;
    Minigame* game;
    RoundManager* round;
    std::deque<Message> wire;
    double nextState = 0;
};
