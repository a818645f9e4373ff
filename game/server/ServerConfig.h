#pragma once

#include "game/net/session/NetSession.h"

#include <string>
#include <vector>

struct ModeDef;

// What a game server is told when it is started. What makes no sense in an option leaves the usual value.
//     quorbel -server -maxplayers 4 -servermodes sumo,race -api https://play.example
struct ServerConfig {
    static constexpr const char* TokenVariable = "QUORBEL_SERVERTOKEN";

    int Port = NetSession::DefaultPort;   // -port, UDP
    int MaxPlayers = 8;                   // -maxplayers
    int MinPlayers = 1;                   // -minplayers, for a match to count down
    float LobbySeconds = 20;              // -lobbyseconds, of that countdown
    float FullCountdown = 4;              // seconds; nobody else can come
    float ResultsSeconds = 7;             // that they are shown
    float MatchCap = 420;                 // seconds; no match is longer
    int StatusPort = 7778;                // -statusport; 0: no status page
    std::string Id = "local-1";           // -serverid
    std::string Name = "Fizzet";          // -servername
    std::string Region = "local";         // -region
    std::string PublicHost = "auto";      // -publichost: where players reach it
    std::string Api;                      // -api; empty: it tells nobody of itself
    std::string Token;                    // -servertoken, or the variable: other users of the machine see options
    std::vector<const ModeDef*> Rotation; // -servermodes sumo,race; never empty

    static ServerConfig ReadServerConfig(); // from the command line
};
