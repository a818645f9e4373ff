#pragma once

#include "engine/store/Descriptor.h"

// One program at a time, by a file that stands for what they share. The system lets go of it when the program ends,
// however it ends. Where it knows no locks, everybody gets one.
class FileLock {
public:
    explicit FileLock(const std::filesystem::path& path);
    bool IsOurs() const { return isOurs; } // else another program holds it

private:
    Descriptor file;
    bool isOurs;
};
