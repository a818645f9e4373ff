#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <cstdint>
#include <string>
#include <vector>

class NetFields;

// One seat of a network match: who takes it, and with which creature.
struct NetLineupEntry {
    bool IsBot = false;         // steered by a bot on the host
    std::uint64_t ClientId = 0; // the client that plays; 0 for the host's own player and for bots
    std::string Name;           // the name that the player chose; for bots, a text key
    std::string Style, Color;
    int Level = 1;     // sets the strength of the creature
    int LookLevel = 1; // the level that the creature's look shows
    bool Variant = false;
    CosmeticLook Outfit;
    float Skill = 0.6f; // skill of a bot, 0..1

    void Describe(NetFields& field);
};

// Everything a client needs to build the same match as its host.
struct NetMatchSetup {
    std::string ModeId;
    int Seed = 0;
    int Generation = 0; // counts the host's matches; messages of other matches are ignored
    std::vector<NetLineupEntry> Entries;
    std::string Match; // id of the match if it belongs to a room

    void Describe(NetFields& field);
    int IndexOfClient(std::uint64_t clientId) const; // the client's seat, or -1 if it only watches
};
