#pragma once

#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

struct BotProfile;

enum class SeatDriver {
    Nobody, // nobody steers the creature, or it follows a remote host
    Player, // the player on this device steers the creature
    Bot,
    Remote, // a player on another device steers the creature
};

// A participant of a match: the creature, and who steers it.
struct Seat {
    std::string NameKey; // text key of the creature's name, or "=" followed by a literal name
    std::string Class;
    std::string Color;
    int Level = 1;     // level that sets the creature's strength
    int LookLevel = 1; // level that the creature's look shows; never less than Level
    bool Variant = false;
    CosmeticLook Outfit;
    SeatDriver Driver = SeatDriver::Bot;
    float Skill = 0.5f; // skill of a bot, 0..1

    // The seat of the player on this device. With `equal`, everybody plays at level 1 and only the looks differ.
    static Seat OfPlayer(bool equal);
    static Seat OfBot(const BotProfile& profile, bool equal);
    // A seat for a bot that is a little more or less skilled than its character usually is.
    static Seat OfVaryingBot(const BotProfile& profile, bool equal);
};
