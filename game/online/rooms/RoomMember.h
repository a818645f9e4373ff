#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

// Somebody in the player's room, as he is shown there.
struct RoomMember {
    std::string PlayerId, Name;
    std::string Style, Color; // the creature's
    int Level = 1;
    CosmeticLook Outfit;
    bool Ready = false, IsHost = false, IsMe = false;
    int Seat = -1; // -1 for none
};
