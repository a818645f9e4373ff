#pragma once

#include "engine/store/Json.h"

#include <span>
#include <string>
#include <string_view>

// JSON as exchanged with the game's server. The parser is more tolerant than the one for the game's own files, and
// whole numbers are written without a decimal point.
//     const JsonValue answer = ApiJson::Parse(body);
//     const std::string name = ApiJson::String(ApiJson::Object(answer, "account"), "name");
namespace ApiJson {
// Returns null if the text does not begin with a JSON value. Anything after that value is ignored.
JsonValue Parse(std::string_view text);
std::string Write(const JsonValue& value);

// Returns the value under the key, or null if it has another type.
const JsonValue& Object(const JsonValue& holder, std::string_view key);
const JsonValue& Array(const JsonValue& holder, std::string_view key);
// Returns the items of an array, at most a few hundred: each of them becomes a row on the screen.
std::span<const JsonValue> Rows(const JsonValue& holder, std::string_view key);

// Missing and null values give the fallback. Numbers, booleans and strings are converted into each other.
std::string String(const JsonValue& holder, std::string_view key, std::string_view fallback = {});
double Number(const JsonValue& holder, std::string_view key, double fallback = 0);
// Reads a whole number; fractions are cut off, not rounded.
std::int64_t Long(const JsonValue& holder, std::string_view key);
int Int(const JsonValue& holder, std::string_view key, int fallback = 0);
bool Bool(const JsonValue& holder, std::string_view key, bool fallback = false);

// Converts a number, boolean or string to text: "42", "2.5", "True".
std::string TextOf(const JsonValue& value);
} // namespace ApiJson
