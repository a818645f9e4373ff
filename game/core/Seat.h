#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

struct BotProfile;

enum class SeatDriver {
    Nobody, // stands still, or follows a host
    Player, // of this device
    Bot,
    Remote, // a player elsewhere
};

// A place in a match: who takes it, as what, and who steers.
struct Seat {
    std::string NameKey; // or a literal name behind "="
    std::string Class;   // of creature
    std::string Color;
    int Level = 1;     // its strength
    int LookLevel = 1; // what it shows; never less than its strength
    bool Variant = false;
    CosmeticLook Outfit;
    SeatDriver Driver = SeatDriver::Bot;
    float Skill = 0.5f; // of a bot

    // Equal: all play at level 1, and only look like their own.
    static Seat OfPlayer(bool equal);
    static Seat OfBot(const BotProfile& profile, bool equal);
    // As above, a little better or worse than its character.
    static Seat OfVaryingBot(const BotProfile& profile, bool equal);
};
