#pragma once

#include "game/net/session/NetSession.h"

#include <string>
#include <vector>

struct ModeDef;

// A game server's settings from the command line. Invalid values are replaced by the defaults.
//     quorbel -server -maxplayers 4 -servermodes sumo,race -api https://play.example
struct ServerConfig {
    static constexpr const char* TokenVariable = "QUORBEL_SERVERTOKEN";

    int Port = NetSession::DefaultPort; // -port (UDP)
    int MaxPlayers = 8;                 // -maxplayers
    int MinPlayers = 1;                 // -minplayers: players needed to start the countdown
    float LobbySeconds = 20;            // -lobbyseconds: length of the countdown
    float FullCountdown = 4;            // shorter countdown in seconds once the server is full
    float ResultsSeconds = 7;           // how long the results are shown
    float MatchCap = 420;               // longest match, in seconds
    int StatusPort = 7778;              // -statusport: port of the status page, 0 for none
    std::string Id = "local-1";         // -serverid
    std::string Name = "Fizzet";        // -servername
    std::string Region = "local";       // -region
    std::string PublicHost = "auto";    // -publichost: address at which players reach the server
    std::string Api;                    // -api: address of the backend; if empty, the server reports nothing
    std::string Token; // -servertoken or TokenVariable, which is safer: other users of the machine can see options
    std::vector<const ModeDef*> Rotation; // -servermodes sumo,race: modes played in turn; never empty

    static ServerConfig ReadServerConfig(); // reads the settings from the command line
};
