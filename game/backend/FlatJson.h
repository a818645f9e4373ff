#pragma once

#include "game/backend/TextMap.h"

// Reads and writes JSON objects whose values are all strings, such as a player's look or a friend's activity.
namespace FlatJson {
std::string Write(const TextMap& map);
// Escapes a string for JSON, without adding the quotation marks.
std::string Escape(std::string_view text);
// Reads as much as possible and never fails. Values that are not strings are returned as their JSON text.
TextMap Read(std::string_view json);
} // namespace FlatJson
