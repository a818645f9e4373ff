#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Reads the files that ship with the program. A path starts below resources/ and needs no extension:
// "Quorbel/Localization/Strings". With an extension, it means exactly that file. Paths that lead out of the folder find
// nothing. Callable from any thread.
namespace Resources {
std::optional<std::string> Text(std::string_view path);
std::optional<std::vector<std::uint8_t>> Bytes(std::string_view path);
// The location of a file, for libraries that open it themselves.
std::optional<std::filesystem::path> File(std::string_view path);
bool Exists(std::string_view path);
// All paths below a folder, without extensions, sorted.
std::vector<std::string> List(std::string_view folder);

// Sets the folder of the resources. By default it is the one named by the environment variable QUORBEL_RESOURCES, or
// else the one beside the program.
void SetFolder(std::filesystem::path folder);
void ResetStatics();
} // namespace Resources
