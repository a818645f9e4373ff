#pragma once

#include "game/backend/LobbyInfo.h"

#include <map>
#include <optional>
#include <vector>

class MockBackend;

// The player's current room and the simulated players in it. They join the player's room, answer invites, get ready,
// and start the match if one of them is the host. Times are in seconds since the player entered.
class PretendRoom {
public:
    PretendRoom(const MockBackend& provider, LobbyInfo entered) : Info(std::move(entered)), world(provider) {}

    LobbyInfo Info;

    // Lets the simulated players act. Returns true if the room has changed.
    bool Tick(float seconds);

    void ExpectJoiners();
    void ExpectAnswer(int seat); // lets the player invited to this seat answer after a while
    void ForgetAnswer(int seat) { answers.erase(seat); }
    // Call when the player's ready state has changed: the simulated host starts once all are ready.
    void HeedPlayer();
    void Start(const char* net); // starts the match; `net` says where it will run, see RoomSession::NetLocal
    void StartOnServer();        // starts a match on a server that can't be reached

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
    float clock = 0; // seconds since the player entered the room
    float nextJoinAt = 0;
    std::optional<float> hostStartAt;
    std::vector<Joiner> joiners;   // all simulated players who ever joined the room, so that nobody joins twice
    std::map<int, Answer> answers; // how and when invited players will answer, by seat
};
