#pragma once

#include "engine/store/Descriptor.h"

// Lets only one program at a time use something shared, for which the file stands. The system releases the lock when
// the program ends, even by a crash. Where the file system has no locks, every program gets one.
class FileLock {
public:
    explicit FileLock(const std::filesystem::path& path);
    bool IsOurs() const { return isOurs; } // true when this program holds the lock, false when another one does

private:
    Descriptor file;
    bool isOurs;
};
