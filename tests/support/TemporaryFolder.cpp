/*
 * Keeps files that tests save in temporary folders. A global environment redirects XDG_DATA_HOME
 * for the whole run, while a TemporaryFolder sets its own persistent folder for as long as it
 * lives.
 */
#include "tests/support/TemporaryFolder.h"

#include "engine/store/Files.h"
#include "engine/store/SettingsStore.h"

#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <stdexcept>

namespace {
std::filesystem::path MakeFolder() {
    std::string name = std::filesystem::temp_directory_path() / "quorbel-test-XXXXXX";
    // mkdtemp replaces the X characters in place, so the string must be writable and afterwards
    // holds the created folder's name.
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
    return name;
}

// Redirects files that a test saves without its own folder, so that they never end up in the developer's home.
class NobodysFiles final : public testing::Environment {
public:
    void SetUp() override {
        folder = MakeFolder();
        setenv("XDG_DATA_HOME", folder.c_str(), 1);
    }
    void TearDown() override {
        Files::Flush();
        std::filesystem::remove_all(folder);
    }

private:
    std::filesystem::path folder;
};
// Static initialisation registers the environment before main runs the tests. GoogleTest owns the
// object and deletes it.
const auto* const nobodysFiles = testing::AddGlobalTestEnvironment(new NobodysFiles);
} // namespace

TemporaryFolder::TemporaryFolder() : path(MakeFolder()) {
    SettingsStore::ResetStatics();
    Files::SetPersistentFolder(path);
}

TemporaryFolder::~TemporaryFolder() {
    SettingsStore::ResetStatics();
    Files::ResetStatics();
    std::filesystem::remove_all(path);
}

void TemporaryFolder::Put(std::string_view name, std::string_view text) const {
    const std::filesystem::path file = path / name;
    std::filesystem::create_directories(file.parent_path());
    // The unnamed stream closes at the end of the statement, so the whole text is written out
    // before Put returns.
    std::ofstream(file, std::ios::binary) << text;
}

std::string TemporaryFolder::Text(std::string_view name) const {
    std::ostringstream text;
    text << std::ifstream(path / name, std::ios::binary).rdbuf();
    return text.str();
}
