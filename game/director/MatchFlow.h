#pragma once

#include "game/director/Stage.h"

class LobbyStage;
class NetFlow;
class RoomFlow;
class TournamentFlow;

// The road from the menu into a match on this device, and back to the island behind the menu. The other roads tell it
// when the player is to play here, or to go home.
class MatchFlow : public Tasks::Host {
public:
    MatchFlow(Stage& stage, NetFlow& net);
    ~MatchFlow();

    Match* Current() const { return stage.Current(); }
    const ModeDef* Mode() const { return stage.Mode; }
    float Seconds() const { return stage.Seconds; }
    TournamentFlow& Tournament() const { return *tournament; }
    bool RewardsAtStake() const; // for whoever leaves now

    void BuildMenu();                       // hidden, until somebody is on the island
    void StartMatch(const ModeDef& wanted); // from the menu, behind the wipe
    void ReturnToMenu();

    // At once, in place of what there was.
    void StartGameMode(const ModeDef& wanted);
    void EnterLobby();
    bool Restart(); // false where that is not possible
    void Tick(float dt, float unscaledDt);
    LobbyStage* Lobby() const { return lobby.Get(); }

    // Plays the chosen mode as soon as it can, as if somebody pressed the button.
    Task<> QuickPlay(float delay);

private:
    bool HasEarnedPlace() const; // and is paid for it when he goes now: against bots only, and not in a tournament
    void StartRounds(const ModeDef& mode);
    void StartPlayground();

    Stage& stage;
    NetFlow& net;
    std::unique_ptr<TournamentFlow> tournament;
    std::unique_ptr<RoomFlow> room;
    Ref<LobbyStage> lobby;
};
