#pragma once

#include "game/backend/TextMap.h"

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class SeededRandom;

// What the game tells its backend at the start. What begins with Mock is for pretended players.
struct BackendOptions {
    std::filesystem::path DataPath; // the offline provider's files lie there
    bool ForceOffline = false;
    float InitTimeoutSeconds = 8;
    bool SimulateWorld = false; // other players, rooms and invites without a server

    std::function<std::string()> LocalPlayerName;
    std::function<std::string(SeededRandom&)> RandomName;
    std::function<std::string(SeededRandom&)> RandomMetadata; // a look, as flat JSON
    std::function<double(std::string_view boardId, int index, SeededRandom&)> MockScore;
    TextMap ConfigDefaults;

    float MockLatencyMin = 0.18f; // seconds
    float MockLatencyMax = 0.55f;
    float MockSimulationSpeed = 1;
    std::function<std::string(std::string_view playerId)> MockKnownPlayerName;
    std::function<std::string(std::string_view playerId)> MockKnownPlayerMetadata;
    std::vector<std::string> MockLobbyModes;
    int MockRoomJoiners = 3;

    std::function<int()> LocalPlayerLevel;
    std::string ReadyKey = "ready"; // of a room's member
    std::string StateKey = "state"; // of a room
    std::string Slot;               // of the profile; empty for the usual one

    std::function<void(std::string_view)> Log; // the engine's log without one
    std::function<void(std::string_view)> LogWarning;
};
