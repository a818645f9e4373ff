#pragma once

#include "game/backend/TextMap.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <cstdint>
#include <string>

class NetFields;

// A player in a network session.
struct NetPeer {
    std::uint64_t ClientId = 0; // id of the connection; 0 for the host's own player
    std::string PlayerId;       // id of the player's account
    std::string Name;           // as chosen by the player; show DisplayName on screen
    std::string Style, Color;
    int Level = 1;
    CosmeticLook Outfit;
    bool IsHost = false;
    bool IsLocal = false; // plays on this device; never sent

    void Describe(NetFields& field);
    std::string DisplayName() const; // a neutral name if the local player blocked them or the name is offensive
    TextMap ToMap() const;           // name and look, in the form that rooms and friend lists use
};
