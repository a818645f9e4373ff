#pragma once

#include <string>

// Texts about the online tournaments that several screens show.
namespace TournamentTexts {
std::string Offer();    // how often they take place, and the prizes
std::string LastRank(); // rank in the last tournament; empty if there is none
} // namespace TournamentTexts
