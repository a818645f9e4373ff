#pragma once

#include "engine/store/Json.h"

#include <span>
#include <string>
#include <string_view>

// How the game's server and the game write JSON to each other: laxer than a file of ours, and whole numbers
// have no point.
//     const JsonValue answer = ApiJson::Parse(body);
//     const std::string name = ApiJson::String(ApiJson::Object(answer, "account"), "name");
namespace ApiJson {
// Null when the text does not begin with a value. What follows the value does not matter.
JsonValue Parse(std::string_view text);
std::string Write(const JsonValue& value);

// What stands under the key; null unless it is of that kind.
const JsonValue& Object(const JsonValue& holder, std::string_view key);
const JsonValue& Array(const JsonValue& holder, std::string_view key);
// The items of a list, a few hundred at most: each of them becomes a row on the screen.
std::span<const JsonValue> Rows(const JsonValue& holder, std::string_view key);

// What is missing or null gives the fallback. Numbers, flags and texts are turned into each other.
std::string String(const JsonValue& holder, std::string_view key, std::string_view fallback = {});
double Number(const JsonValue& holder, std::string_view key, double fallback = 0);
std::int64_t Long(const JsonValue& holder, std::string_view key); // cut off, not rounded
int Int(const JsonValue& holder, std::string_view key, int fallback = 0);
bool Bool(const JsonValue& holder, std::string_view key, bool fallback = false);

// A single value as a text: "42", "2.5", "True".
std::string TextOf(const JsonValue& value);
} // namespace ApiJson
