#pragma once

#include "tests/game/support/MatchBench.h"

#include <deque>
#include <functional>
#include <string>
#include <vector>

// A client's copy of a match. It receives the host's states, events and body positions after a delay, and is compared
// with the host.
//
//     MatchBench host({.Mode = GameModeKind::Sumo});
//     ReplicaBench replica(host, 0.15f, [](Minigame& game) { ... what both must show ... });
//     while (replica.Frame()) {}
//     EXPECT_EQ(replica.Differences, std::vector<std::string>());
class ReplicaBench {
public:
    using Describe = std::function<std::string(Minigame&)>;

    // For every state, Describe must return the same text for the host that writes it and for the replica that has read
    // it. Scores are always compared.
    ReplicaBench(MatchBench& host, float delay, Describe describe = {});
    ~ReplicaBench();
    ReplicaBench(const ReplicaBench&) = delete;
    ReplicaBench& operator=(const ReplicaBench&) = delete;

    // Advances both copies by a frame. Returns false once the replica shows the results.
    bool Frame();

    NorbleWorld World;
    NorbleList Norbles;
    std::vector<std::string> Differences; // the first few differences between host and replica
    int States = 0, Events = 0;           // messages received so far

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
