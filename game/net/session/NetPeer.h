#pragma once

#include "game/backend/TextMap.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <cstdint>
#include <string>

class NetFields;

// A player in a network session.
struct NetPeer {
    std::uint64_t ClientId = 0; // id of the player's connection; 0 for the host's own player
    std::string PlayerId;       // id of the player's account
    std::string Name;           // the name that the player chose; show DisplayName on screen instead
    std::string Style, Color;
    int Level = 1;
    CosmeticLook Outfit;
    bool IsHost = false;
    bool IsLocal = false; // true for the player on this device; never sent

    void Describe(NetFields& field);
    // The name to show: a neutral one if the local player blocked them or their name is offensive.
    std::string DisplayName() const;
    TextMap ToMap() const; // the player's name and look, in the form that rooms and friend lists use
};
