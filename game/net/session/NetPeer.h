#pragma once

#include "game/backend/TextMap.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <cstdint>
#include <string>

class NetFields;

// A player of a net session.
struct NetPeer {
    std::uint64_t ClientId = 0; // the playing host has 0
    std::string PlayerId;       // of his account
    std::string Name;           // as he calls himself; screens show DisplayName
    std::string Style, Color;
    int Level = 1;
    CosmeticLook Outfit;
    bool IsHost = false;
    bool IsLocal = false; // this device's own player; never sent

    void Describe(NetFields& field);
    std::string DisplayName() const; // neutral for whom this player blocked, and for ugly names
    TextMap ToMap() const;           // name and look, as rooms and friends carry them
};
