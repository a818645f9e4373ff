#pragma once

#include <string>

struct ModeDef;

// Texts with the facts of a game mode, in the player's language.
namespace ModeTexts {
std::string Length(const ModeDef& mode);  // "90 s", "3 rounds", "No clock"
std::string Summary(const ModeDef& mode); // "8 players, 90 s"
} // namespace ModeTexts
