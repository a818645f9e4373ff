#pragma once

#include "tests/support/TemporaryFolder.h"

#include <string>
#include <vector>

// The program itself, as a player has it, playing a match that nobody sees. Its files lie in a folder of the test's.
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

    // False when the program ends without such a line.
    bool Logs(std::string_view text);
    void Kill();
    int Wait(); // for its end: the exit code, or minus the signal that ended it
    const std::string& Log() const { return log; }

private:
    bool Read();

    int process = 0, pipe = -1;
    std::string log; // as far as it was read
};
