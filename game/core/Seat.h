#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

struct BotProfile;

enum class SeatDriver {
    Nobody, // the creature stands still, or follows a remote host
    Player, // steered by the player on this device
    Bot,
    Remote, // steered by a player on another device
};

// A participant of a match: the creature, and who steers it.
struct Seat {
    std::string NameKey; // text key of the name, or "=" followed by a literal name
    std::string Class;   // creature class
    std::string Color;
    int Level = 1;     // sets the creature's strength
    int LookLevel = 1; // the level that its look shows; never less than Level
    bool Variant = false;
    CosmeticLook Outfit;
    SeatDriver Driver = SeatDriver::Bot;
    float Skill = 0.5f; // skill of a bot, 0..1

    // With equal, everybody plays at level 1 and only the looks differ.
    static Seat OfPlayer(bool equal);
    static Seat OfBot(const BotProfile& profile, bool equal);
    // Like OfBot, but a little more or less skilled than the character usually is.
    static Seat OfVaryingBot(const BotProfile& profile, bool equal);
};
