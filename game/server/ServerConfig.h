#pragma once

#include "game/net/session/NetSession.h"

#include <string>
#include <vector>

struct ModeDef;

// A game server's settings from the command line. Invalid values are replaced by the defaults.
//     quorbel -server -maxplayers 4 -servermodes sumo,race -api https://play.example
struct ServerConfig {
    static constexpr const char* TokenVariable = "QUORBEL_SERVERTOKEN";

    int Port = NetSession::DefaultPort; // -port: UDP port at which players connect
    int MaxPlayers = 8;                 // -maxplayers: number of players that the server admits
    int MinPlayers = 1;                 // -minplayers: players needed to start the countdown
    float LobbySeconds = 20;            // -lobbyseconds: length of the countdown
    float FullCountdown = 4;            // countdown in seconds once the server is full; shorter than LobbySeconds
    float ResultsSeconds = 7;           // how long the results of a match are shown, in seconds
    float MatchCap = 420;               // longest match, in seconds; then the server ends it
    int StatusPort = 7778;              // -statusport: port of the status page, 0 for none
    std::string Id = "local-1";         // -serverid: id of this server at the backend
    std::string Name = "Fizzet";        // -servername: name that players see
    std::string Region = "local";       // -region: where the server is, for the backend
    std::string PublicHost = "auto";    // -publichost: address at which players reach the server
    std::string Api;                    // -api: address of the backend; if empty, the server reports nothing
    // -servertoken: secret for the backend. TokenVariable is safer: other users of the machine can see options.
    std::string Token;
    std::vector<const ModeDef*> Rotation; // -servermodes sumo,race: modes played in turn; never empty

    static ServerConfig ReadServerConfig(); // reads the settings from the command line
};
