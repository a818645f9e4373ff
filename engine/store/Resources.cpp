#include "engine/store/Resources.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace {
std::filesystem::path& Folder() {
    static std::filesystem::path folder;
    return folder;
}
std::filesystem::path Root() {
    if (const char* given = std::getenv("QUORBEL_RESOURCES")) return given;
    if (!Folder().empty()) return Folder();
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "resources";
}
} // namespace

std::optional<std::filesystem::path> Resources::File(std::string_view path) {
    const std::filesystem::path wanted = Root() / path;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(wanted.parent_path(), error))
        if (entry.path().stem() == wanted.filename()) return entry.path();
    return std::nullopt;
}

std::optional<std::vector<std::uint8_t>> Resources::Bytes(std::string_view path) {
    const auto file = File(path);
    if (!file) return std::nullopt;
    std::ifstream stream(*file, std::ios::binary);
    return std::vector<std::uint8_t>(std::istreambuf_iterator<char>(stream), {});
}

std::optional<std::string> Resources::Text(std::string_view path) {
    const auto bytes = Bytes(path);
    return bytes ? std::optional(std::string(bytes->begin(), bytes->end())) : std::nullopt;
}

bool Resources::Exists(std::string_view path) { return File(path).has_value(); }

void Resources::SetFolder(std::filesystem::path folder) { Folder() = std::move(folder); }

void Resources::ResetStatics() { Folder().clear(); }
