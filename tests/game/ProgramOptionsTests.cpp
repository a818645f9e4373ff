/*
 * Sets a command line, reads the options from it and compares size and frame count with what is
 * expected, once for good values and once for a list of unusable sizes. The command line is static
 * state, so each test ends with a reset.
 */
#include "game/ProgramOptions.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"

#include <gtest/gtest.h>

namespace {
TEST(ProgramOptions, AreReadFromTheCommandLine) {
    CommandLine::Set({"quorbel", "-size", "1280x590", "-frames", "1000"});
    const ProgramOptions options = ProgramOptions::FromCommandLine();
    EXPECT_EQ(options.Size, Int2(1280, 590));
    EXPECT_EQ(options.Frames, 1000);
    Statics::ResetAll();
}

TEST(ProgramOptions, KeepTheirDefaultsWhenAValueMakesNoSense) {
    const Log::Recorder log;
    for (const char* size : {"", "x", "1280", "1280x", "x720", "0x720", "-5x720", "1280x720x2", "9000x720", "big"}) {
        CommandLine::Set({"quorbel", "-size", size, "-frames", "0"});
        const ProgramOptions options = ProgramOptions::FromCommandLine();
        EXPECT_EQ(options.Size, Int2(1600, 900)) << size;
        EXPECT_FALSE(options.Frames);
    }
    // One message for each of the ten sizes, the empty one included.
    EXPECT_EQ(log.Count("-size can't be"), 10);
    Statics::ResetAll();
}
} // namespace
