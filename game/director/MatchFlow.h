#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"
#include "game/director/MatchReport.h"

#include <memory>

class GameBootstrap;
class LobbyStage;
class Match;
class RoomFlow;
class RoundManager;
class TournamentFlow;
enum class GameModeKind;
struct ModeDef;

// The road of a match that is played on this device: from the menu into it, how it is built, begins anew and is cleared
// away, and back to the island behind the menu.
class MatchFlow : public Tasks::Host {
public:
    explicit MatchFlow(GameBootstrap& director);
    ~MatchFlow();

    Match* Current() const { return match.get(); }
    const ModeDef* Mode() const { return mode; }
    float Seconds() const { return seconds; } // that this round has lasted, without pauses
    TournamentFlow& Tournament() const { return *tournament; }
    bool RewardsAtStake() const; // for whoever leaves now
    MatchReport Report;

    void BuildMenu();                       // hidden, until somebody is on the island
    void StartMatch(const ModeDef& wanted); // from the menu, behind the wipe
    void ReturnToMenu();

    // At once, in place of what there was.
    void StartGameMode(const ModeDef& wanted);
    void EnterLobby();
    bool Restart(); // false where that is not possible
    void ClearMode();
    void Tick(float dt, float unscaledDt);
    LobbyStage* Lobby() const { return lobby.Get(); }

    // Plays the chosen mode as soon as it can, as if somebody pressed the button.
    Task<> QuickPlay(float delay);

    // For one round: an empty arena for the seats, then the round for whoever wants to hear of it, then it begins.
    Match& Open(GameModeKind kind);
    Match& Open(const ModeDef& wanted); // outside of tournaments
    RoundManager& MakeRound();
    RoundManager& MakeReportedRound(); // its end pays, and shows it
    void Begin();
    void LetBotPlay(); // for the player: for runs without one

private:
    bool HasEarnedPlace() const; // and is paid for it when he goes now: against bots only, and not in a tournament
    void StartRounds();
    void StartPlayground();

    GameBootstrap& director;
    std::unique_ptr<Match> match;
    std::unique_ptr<TournamentFlow> tournament;
    std::unique_ptr<RoomFlow> room;
    Ref<LobbyStage> lobby;
    const ModeDef* mode = nullptr;
    float seconds = 0;
};
