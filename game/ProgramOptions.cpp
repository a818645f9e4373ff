/*
 * Reads the window size and the frame count from the command line; a value that its reader rejects
 * leaves the default in place and is logged as a warning.
 */
#include "game/ProgramOptions.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"

#include <fmt/format.h>

namespace {
constexpr int LargestSide = 8192; // largest width or height of the window in pixels

std::optional<int> ReadCount(std::string_view text) {
    const std::optional<int> count = Parse::Int(text);
    return count && *count > 0 ? count : std::nullopt;
}

std::optional<Int2> ReadSize(std::string_view text) {
    // Without an x, find returns npos, and npos + 1 would wrap to 0, so that "1280" would count as
    // both width and height. Stopping at the last character leaves the height's text empty
    // instead.
    const std::size_t cross = std::min(text.find('x'), text.size() - 1);
    const auto width = ReadCount(text.substr(0, cross)), height = ReadCount(text.substr(cross + 1));
    if (!width || !height || std::max(*width, *height) > LargestSide) return std::nullopt;
    return Int2(*width, *height);
}

template <class Value, class Reader> void Take(std::string_view option, Value& into, Reader read) {
    const std::optional<std::string> text = CommandLine::Value(option);
    if (!text) return;
    if (const auto value = read(*text))
        into = *value;
    else
        Log::Warning(fmt::format("[Quorbel] {} can't be \"{}\"", option, *text));
}
} // namespace

ProgramOptions ProgramOptions::FromCommandLine() {
    ProgramOptions options;
    Take("-size", options.Size, ReadSize);
    Take("-frames", options.Frames, ReadCount);
    return options;
}
