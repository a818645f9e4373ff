#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The options the program was started with, as they were written: "-lang tr" is the option "-lang" and its value.
namespace CommandLine {
void Set(int count, const char* const* arguments); // from main
void Set(std::vector<std::string> arguments);

bool Has(std::string_view option);
// What follows the option's first occurrence, none when it is missing or the last.
std::optional<std::string> Value(std::string_view option);

void ResetStatics();
} // namespace CommandLine
