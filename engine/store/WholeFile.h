#pragma once

#include "engine/base/Result.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// The result of reading a file: its text, nothing when there is no such file, or an error. An error does not mean that
// the file is empty.
struct FileText {
    std::optional<std::string> Text;
    std::string Error; // why an existing file could not be read
};

enum class FileAccess { Normal, OwnerOnly };

// Makes a file's new text from its current one, or returns the reason why it stays unchanged.
using FileChange = std::function<Result<std::string>(const FileText& there)>;

// Reads and writes whole files at once.
namespace WholeFile {
FileText Read(const std::filesystem::path& path);
// Replaces the file in one step: after a power cut, it holds either the old or the new text. Creates missing folders.
Result<> Replace(const std::filesystem::path& path, std::string_view text, FileAccess access = FileAccess::Normal);
// Reads, changes and replaces the file while keeping other programs from writing it.
Result<> Update(const std::filesystem::path& path, const FileChange& change, FileAccess access = FileAccess::Normal);
// The path of the temporary file that holds the new text until it is complete.
std::filesystem::path TemporaryOf(const std::filesystem::path& path);
} // namespace WholeFile
