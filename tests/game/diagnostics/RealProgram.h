#pragma once

#include "tests/support/TemporaryFolder.h"

#include <string>
#include <vector>

// Runs the real program in a process of its own, without a visible window. Its files are in a folder of the test.
class RealProgram {
public:
    struct Device {
        bool IsDiskFull = false;
    };
    RealProgram(const std::filesystem::path& dataFolder, std::vector<std::string> options, Device device);
    RealProgram(const std::filesystem::path& dataFolder, std::vector<std::string> options)
        : RealProgram(dataFolder, std::move(options), Device()) {}
    ~RealProgram();
    RealProgram(const RealProgram&) = delete;
    RealProgram& operator=(const RealProgram&) = delete;

    // Waits for this text in the log. Returns false when the program ends without it.
    bool Logs(std::string_view text);
    void Kill();
    int Wait(); // waits for the end; returns the exit code, or minus the signal that ended it
    const std::string& Log() const { return log; }

private:
    bool Read();

    int process = 0, pipe = -1;
    std::string log; // everything that was read so far
};
