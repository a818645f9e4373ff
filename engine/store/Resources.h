#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What ships beside the program, by path below resources/ and without an ending: "Quorbel/Localization/Strings".
// With an ending it is exactly that file. Paths that lead out of the folder find nothing. From any thread.
namespace Resources {
std::optional<std::string> Text(std::string_view path);
std::optional<std::vector<std::uint8_t>> Bytes(std::string_view path);
// The file behind a path, for libraries that open it themselves.
std::optional<std::filesystem::path> File(std::string_view path);
bool Exists(std::string_view path);
// Paths below a folder, without endings, sorted.
std::vector<std::string> List(std::string_view folder);

// Where they lie; by default beside the program. QUORBEL_RESOURCES in the environment wins over that.
void SetFolder(std::filesystem::path folder);
void ResetStatics();
} // namespace Resources
