#pragma once

#include "game/backend/TextMap.h"

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class SeededRandom;

// Settings that the game passes to the backend at the start. Those beginning with Mock are for the simulated players of
// offline play.
struct BackendOptions {
    std::filesystem::path DataPath; // folder for the offline provider's files
    bool ForceOffline = false;
    float InitTimeoutSeconds = 8;
    bool SimulateWorld = false; // whether to simulate other players, rooms and invites without a server

    std::function<std::string()> LocalPlayerName;
    std::function<std::string(SeededRandom&)> RandomName;
    std::function<std::string(SeededRandom&)> RandomMetadata; // a random creature look, as flat JSON
    std::function<double(std::string_view boardId, int index, SeededRandom&)> MockScore;
    TextMap ConfigDefaults;

    float MockLatencyMin = 0.18f; // shortest simulated response time, in seconds
    float MockLatencyMax = 0.55f;
    float MockSimulationSpeed = 1;
    std::function<std::string(std::string_view playerId)> MockKnownPlayerName;
    std::function<std::string(std::string_view playerId)> MockKnownPlayerMetadata;
    std::vector<std::string> MockLobbyModes;
    int MockRoomJoiners = 3;

    std::function<int()> LocalPlayerLevel;
    std::string ReadyKey = "ready"; // key under which a room member's data says "ready"
    std::string StateKey = "state"; // key under which a room's data holds its state
    std::string Slot;               // name of the profile slot; empty for the default one

    std::function<void(std::string_view)> Log; // receives log lines; if empty, they go to the engine's log
    std::function<void(std::string_view)> LogWarning;
};
