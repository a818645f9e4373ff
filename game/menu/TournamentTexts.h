#pragma once

#include <string>

// What several places tell of the online tournaments.
namespace TournamentTexts {
std::string Offer();    // how often there is one, and for what
std::string LastRank(); // empty until the player has one
} // namespace TournamentTexts
