#pragma once

#include "engine/base/Task.h"
#include "game/net/match/NetMatchSetup.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

class Match;
class NetMatchClient;
class NetMatchHost;
class NetReader;
class NorbleBody;
class Stage;
struct ModeDef;
struct NetPeer;

// The road of a match over the net: how this device hosts one, follows one, and gets out of it again.
class NetFlow : public Tasks::Host {
public:
    explicit NetFlow(Stage& stage);
    ~NetFlow();
    std::function<void()> Leave; // takes the player back to the menu

    // A run that meets others by itself: -nethost, or -netjoin 10.0.0.5
    static bool IsWanted();
    Task<> RunWanted();

    bool IsOnline() const { return host || client; }
    const NetMatchHost* Host() const { return host.get(); } // none unless this device hosts the match
    bool IsClient() const { return client != nullptr; }
    const NetMatchSetup* Setup() const; // none but in a match over the net
    int Humans() const { return humans; }
    int Bots() const { return bots; } // both of the match that was built last

    // The match for which a room's players have met in this session. Any other one is refused.
    struct RoomMatch {
        bool Awaited = false;
        std::string Match, ModeId; // empty: any
    } Room;
    bool MayRestart() const { return !IsClient() && !Room.Awaited; }

    void Listen();
    // From the menu, for all who are connected. So many bots, and whoever leaves forfeits; or -1: bots fill the mode
    // and play on for leavers.
    void StartHostMatch(const ModeDef& wanted, int wantedBots = -1, std::string roomMatch = {});
    void StartClientMatch(NetMatchSetup setup);

    void Update(); // every frame, wherever the player is
    void Drive(Match& match, float dt, float unscaledDt);

    // The way back to the menu, step by step.
    void NotifyLeaving();
    void EndMatch();
    void AfterLeaving();
    void LeaveSession(); // then no room's match is awaited either

private:
    void OnSetup(NetReader& message);
    void OnHostEnded(int generation);
    void OnSessionEnded(const std::string& reason);
    std::string Misfit(const NetMatchSetup& setup) const; // why it is not the room's match; empty when it is
    void Refuse(const std::string& misfit);

    void Travel(const NetMatchSetup& setup, bool hosting);
    void Build(const NetMatchSetup& setup, bool hosting);
    void MakeHost(const NetMatchSetup& setup, Match& match);
    void ShowHud(bool hosting, const NorbleBody* player);
    void LeaveOver();

    Stage& stage;
    std::unique_ptr<NetMatchHost> host;     // either this one
    std::unique_ptr<NetMatchClient> client; // or that one
    std::optional<NetMatchSetup> pending;   // until the player is in the menu
    int generation = 0;                     // of the match that runs, or that is being built
    std::optional<std::string> over;        // why the host of a client's match is gone
    bool leaversForfeit = false;
    int humans = -1, bots = -1;
};
