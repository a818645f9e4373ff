#pragma once

#include "engine/base/Math.h"

#include <optional>

// How the program shows itself. What makes no sense is told in the log and left at its default.
struct ProgramOptions {
    Int2 Size{1600, 900};      // -size 1280x720
    std::optional<int> Frames; // -frames 1000: plays so many, unseen and as fast as it can, and quits

    static ProgramOptions FromCommandLine();
};
