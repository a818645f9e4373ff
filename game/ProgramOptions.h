#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <string>

// How the program shows itself. What makes no sense is told in the log and left at its default.
struct ProgramOptions {
    Int2 Size{1600, 900};               // --size 1280x720
    std::optional<std::string> Capture; // --capture island.png: saves a picture and quits; needs no display
    float CaptureAfter = 2;             // --after 5: seconds of play before that
    std::optional<int> Frames;          // --frames 1000: plays so many, unseen and as fast as it can, and quits

    static ProgramOptions FromCommandLine();
};
