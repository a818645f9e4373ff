#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The program's command-line options: in "-lang tr", the option is "-lang" and its value is "tr".
namespace CommandLine {
void Set(int count, const char* const* arguments); // stores the arguments of main
void Set(std::vector<std::string> arguments);

bool Has(std::string_view option);
// The argument after the option's first occurrence; none when the option is missing or comes last.
std::optional<std::string> Value(std::string_view option);

void ResetStatics();
} // namespace CommandLine
