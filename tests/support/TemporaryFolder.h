#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// A folder of its own for one test. While it lives, the player's files lie in it; it goes with all that is inside.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& Path() const { return path; }
    std::filesystem::path operator/(std::string_view name) const { return path / name; }

    // Past the engine, as another program would. Missing folders are made, a missing file reads as empty.
    void Put(std::string_view name, std::string_view text) const;
    std::string Text(std::string_view name) const;

private:
    std::filesystem::path path;
};
