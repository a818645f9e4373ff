#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// A folder for one test. While it exists, the game saves the player's files in it. The destructor deletes everything.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& Path() const { return path; }
    std::filesystem::path operator/(std::string_view name) const { return path / name; }

    // These bypass the engine's file code, as another program would. Put creates missing folders; a missing file reads
    // as empty.
    void Put(std::string_view name, std::string_view text) const;
    std::string Text(std::string_view name) const;

private:
    std::filesystem::path path;
};
