#pragma once

#include "engine/base/Math.h"

#include <optional>

// Command line options for the game's window and length of run. Invalid values are logged and ignored.
struct ProgramOptions {
    Int2 Size{1600, 900};      // -size 1280x720
    std::optional<int> Frames; // -frames 1000: plays this many frames without a window, as fast as possible, then quits

    static ProgramOptions FromCommandLine();
};
