/*
 * Keeps the program's arguments in one list, which Set replaces and which Has and Value search
 * from the front for an exact match.
 */
#include "engine/base/CommandLine.h"

#include "engine/base/Statics.h"

#include <algorithm>

namespace {
std::vector<std::string> all;

const Statics::Entry reset{&CommandLine::ResetStatics};
} // namespace

void CommandLine::Set(int count, const char* const* arguments) { all.assign(arguments, arguments + count); }
void CommandLine::Set(std::vector<std::string> arguments) { all = std::move(arguments); }

bool CommandLine::Has(std::string_view option) { return std::find(all.begin(), all.end(), option) != all.end(); }

std::optional<std::string> CommandLine::Value(std::string_view option) {
    const auto found = std::find(all.begin(), all.end(), option);
    if (found == all.end() || found + 1 == all.end()) return std::nullopt;
    // The next argument counts as the value even if it looks like an option: in "-a -b", the value
    // of "-a" is "-b".
    return found[1];
}

void CommandLine::ResetStatics() { all.clear(); }
