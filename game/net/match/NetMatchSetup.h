#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <cstdint>
#include <string>
#include <vector>

class NetFields;

// A seat of a net match, as its host hands it out.
struct NetLineupEntry {
    bool IsBot = false;         // on the host
    std::uint64_t ClientId = 0; // whose seat it is; a playing host has 0, like every bot
    std::string Name;           // as he calls himself; of a bot its key
    std::string Style, Color;
    int Level = 1;     // its strength
    int LookLevel = 1; // what it shows
    bool Variant = false;
    CosmeticLook Outfit;
    float Skill = 0.6f; // of a bot

    void Describe(NetFields& field);
};

// All that a client needs to build the same match as its host.
struct NetMatchSetup {
    std::string ModeId;
    int Seed = 0;
    int Generation = 0; // the host's matches, counted; what belongs to another one is ignored
    std::vector<NetLineupEntry> Entries;
    std::string Match; // the room's name for it, if a room plays

    void Describe(NetFields& field);
    int IndexOfClient(std::uint64_t clientId) const; // -1: he only watches
};
