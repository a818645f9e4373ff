#pragma once

#include "engine/base/Result.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// What reading gave: the text; nothing because there is no such file; or an error, which is not an empty file.
struct FileText {
    std::optional<std::string> Text;
    std::string Error; // why a file that is there could not be read
};

enum class FileAccess { Normal, OwnerOnly };

// The new text, made from what is there, or why it stays as it is.
using FileChange = std::function<Result<std::string>(const FileText& there)>;

// Files at one go.
namespace WholeFile {
FileText Read(const std::filesystem::path& path);
// Whoever looks, even after a power cut at any moment, finds the old text or the new one. Makes missing folders.
Result<> Replace(const std::filesystem::path& path, std::string_view text, FileAccess access = FileAccess::Normal);
// Nobody else writes the file between the reading and the writing.
Result<> Update(const std::filesystem::path& path, const FileChange& change, FileAccess access = FileAccess::Normal);
// Where the new text stands until it is complete.
std::filesystem::path TemporaryOf(const std::filesystem::path& path);
} // namespace WholeFile
