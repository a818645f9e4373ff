#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

// A member of the player's room as shown on the screen.
struct RoomMember {
    std::string PlayerId, Name;
    std::string Style, Color; // the member's creature class and colour
    int Level = 1;
    CosmeticLook Outfit;
    bool Ready = false, IsHost = false, IsMe = false;
    int Seat = -1; // number of the member's seat, -1 for none
};
