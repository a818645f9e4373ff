#pragma once

#include "game/director/Stage.h"

class LobbyStage;
class NetFlow;
class RoomFlow;
class TournamentFlow;

// Takes the player from the menu into a match on this device, and back to the island behind the menu. The net, room and
// tournament flows ask it to start a match here or to return to the menu.
class MatchFlow : public Tasks::Host {
public:
    MatchFlow(Stage& stage, NetFlow& net);
    ~MatchFlow();

    Match* Current() const { return stage.Current(); }
    const ModeDef* Mode() const { return stage.Mode; }
    float Seconds() const { return stage.Seconds; }
    TournamentFlow& Tournament() const { return *tournament; }
    bool RewardsAtStake() const; // whether leaving now would cost the player a reward

    void BuildMenu();                       // builds the main menu, which stays hidden until the lobby island is built
    void StartMatch(const ModeDef& wanted); // goes from the menu into a match, behind the screen wipe
    void ReturnToMenu();

    // These two replace the current scene at once, without a screen wipe.
    void StartGameMode(const ModeDef& wanted);
    void EnterLobby();
    bool Restart(); // restarts the match; returns false where that is not possible
    void Tick(float dt, float unscaledDt);
    LobbyStage* Lobby() const { return lobby.Get(); }

    // Presses the play button as soon as the menu is there.
    Task<> QuickPlay(float delay);

private:
    void StartRounds(const ModeDef& mode);
    void StartPlayground();

    Stage& stage;
    NetFlow& net;
    std::unique_ptr<TournamentFlow> tournament;
    std::unique_ptr<RoomFlow> room;
    Ref<LobbyStage> lobby;
};
