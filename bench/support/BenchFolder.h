#pragma once

#include "engine/base/Statics.h"
#include "engine/store/Files.h"

#include <filesystem>

// Gives a benchmark a temporary folder for saved files, so that it leaves the user's own files alone. Its destructor
// also resets all static state.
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
