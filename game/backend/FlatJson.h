#pragma once

#include "game/backend/TextMap.h"

// JSON objects whose values are texts: a player's look, what a friend is doing.
namespace FlatJson {
std::string Write(const TextMap& map);
// Without the quotation marks.
std::string Escape(std::string_view text);
// Reads what it can and never fails. Values that are no texts come as they stand.
TextMap Read(std::string_view json);
} // namespace FlatJson
