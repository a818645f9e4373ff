#pragma once

#include <string>

// Texts about the online tournaments that several screens show.
namespace TournamentTexts {
std::string Offer();    // how often online tournaments take place, and their prizes
std::string LastRank(); // the player's rank in the last online tournament; empty if there is none
} // namespace TournamentTexts
