#pragma once

#include "engine/base/Statics.h"
#include "engine/store/Files.h"

#include <filesystem>

// Keeps a benchmark away from the files of whoever runs it. Everything static goes with it, as at the program's end.
class BenchFolder {
public:
    BenchFolder() { Files::SetPersistentFolder(path); }
    ~BenchFolder() {
        Statics::ResetAll();
        std::filesystem::remove_all(path);
    }
    BenchFolder(const BenchFolder&) = delete;
    BenchFolder& operator=(const BenchFolder&) = delete;

    const Files::Path& Path() const { return path; }

private:
    const Files::Path path = Files::TemporaryFolder() / "quorbel-bench";
};
