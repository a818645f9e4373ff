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

// Network matches: hosts a match on this device or joins one, and leaves it again.
class NetFlow : public Tasks::Host {
public:
    explicit NetFlow(Stage& stage);
    ~NetFlow();
    std::function<void()> Leave; // takes the player back to the menu

    // For test runs without anyone at the controls: whether the command line asks for one, and the run itself. -nethost
    // hosts a match, -netjoin 10.0.0.5 joins one.
    static bool IsWanted();
    Task<> RunWanted();

    bool IsOnline() const { return host || client; }
    const NetMatchHost* Host() const {
        return host.get();
    } // sends the match to the other players; null unless this device hosts it
    bool IsClient() const { return client != nullptr; }
    const NetMatchSetup* Setup() const; // setup of the current network match; null outside network matches
    int Humans() const { return humans; }
    int Bots() const { return bots; } // like Humans, the number in the most recent network match; -1 before the first

    // The room match that this session was opened for. While it is awaited, any other match is refused.
    struct RoomMatch {
        bool Awaited = false;
        std::string Match, ModeId; // the expected match and mode; if empty, any match or any mode
    } Room;
    bool MayRestart() const { return !IsClient() && !Room.Awaited; }

    void Listen();
    // Starts a match from the menu for everyone connected. With `wantedBots` there are exactly that many bots, and
    // players who leave forfeit. With -1, bots fill the free places and take over for players who leave.
    void StartHostMatch(const ModeDef& wanted, int wantedBots = -1, std::string roomMatch = {});
    void StartClientMatch(NetMatchSetup setup);

    void Update(); // joins and leaves matches as the host does; call it every frame, in the menu and in matches
    void Drive(Match& match, float dt, float unscaledDt);

    // Leaving a match for the menu calls these functions in this order.
    void NotifyLeaving();
    void EndMatch();
    void AfterLeaving();
    void LeaveSession(); // ends the session, and stops waiting for a room's match

private:
    void OnSetup(NetReader& message);
    void OnHostEnded(int generation);
    void OnSessionEnded(const std::string& reason);
    std::string Misfit(const NetMatchSetup& setup) const; // why this is not the awaited room match; empty if it is
    void Refuse(const std::string& misfit);

    void Travel(const NetMatchSetup& setup, bool hosting);
    void Build(const NetMatchSetup& setup, bool hosting);
    void MakeHost(const NetMatchSetup& setup, Match& match);
    void ShowHud(bool hosting, const NorbleBody* player);
    void LeaveOver();

    Stage& stage;
    std::unique_ptr<NetMatchHost> host;     // sends the match to other players; set while this device hosts
    std::unique_ptr<NetMatchClient> client; // follows the host; set while another device hosts the match
    std::optional<NetMatchSetup> pending;   // a match to join as soon as the player is back in the menu
    int generation = 0;                     // number of the current match, or of the one being built
    std::optional<std::string> over;        // on a client: the reason why the host is gone
    bool leaversForfeit = false;
    int humans = -1, bots = -1;
};
