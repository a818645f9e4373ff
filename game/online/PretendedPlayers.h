#pragma once

#include <string>
#include <string_view>

class SeededRandom;

// Looks, scores and names of the simulated players that replace real ones when there is no server.
namespace PretendedPlayers {
// A bot's player id is this prefix and the text key of its name.
inline constexpr std::string_view BotIdPrefix = "m_bot_";

std::string Look(SeededRandom& random); // a random creature look for a simulated player, as flat JSON
double Score(std::string_view boardId, int index, SeededRandom& random);

// Name and look of a bot, by player id. Empty if the id is not a bot's.
std::string BotName(std::string_view playerId);
std::string BotLook(std::string_view playerId);
} // namespace PretendedPlayers
