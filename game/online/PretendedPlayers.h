#pragma once

#include <string>
#include <string_view>

class SeededRandom;

// How the people look and play whom the game makes up when there is no server.
namespace PretendedPlayers {
inline constexpr std::string_view BotIdPrefix = "m_bot_"; // before the key of a bot's name

std::string Look(SeededRandom& random); // as flat JSON
double Score(std::string_view boardId, int index, SeededRandom& random);

// Bots whom the player has met. Empty for anybody else.
std::string BotName(std::string_view playerId);
std::string BotLook(std::string_view playerId);
} // namespace PretendedPlayers
