#pragma once

#include "game/backend/LobbyInfo.h"

#include <map>
#include <optional>
#include <vector>

class MockBackend;

// The room the player is in, and the pretended players around him: they join the room he hosts, answer his invites, get
// ready, and start the match where they host. All times count from when he entered.
class PretendRoom {
public:
    PretendRoom(const MockBackend& provider, LobbyInfo entered) : Info(std::move(entered)), world(provider) {}

    LobbyInfo Info;

    // True when something changed.
    bool Tick(float seconds);

    void ExpectJoiners();
    void ExpectAnswer(int seat); // of whoever is invited to it
    void ForgetAnswer(int seat) { answers.erase(seat); }
    // The player has told that he is ready, or no longer; the host waits for him.
    void HeedPlayer();
    void Start(const char* net); // which tells where the match will run
    void StartOnServer();        // one that nobody can reach

private:
    struct Joiner {
        std::string PlayerId;
        float ReadyAt;
    };
    struct Answer {
        float At;
        bool Accepts;
    };

    bool IsStarting() const;
    bool IsReady(const LobbyMember& member) const;
    bool AllReady() const;
    void PlanStart();

    bool LetSomebodyJoin();
    bool ReadyJoiners();
    bool AnswerInvites();
    bool ReadyGuests();
    bool LetHostStart();

    const MockBackend& world;
    float clock = 0; // seconds
    float nextJoinAt = 0;
    std::optional<float> hostStartAt;
    std::vector<Joiner> joiners;   // everyone who ever came, so that nobody comes twice
    std::map<int, Answer> answers; // by seat
};
