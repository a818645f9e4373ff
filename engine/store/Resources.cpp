#include "engine/store/Resources.h"

#include "engine/base/Statics.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

namespace {
fs::path chosen;
const Statics::Entry reset{&Resources::ResetStatics};

fs::path Folder() {
    if (const char* wanted = std::getenv("QUORBEL_RESOURCES")) return wanted;
    if (!chosen.empty()) return chosen;
    std::error_code error;
    const fs::path beside = fs::read_symlink("/proc/self/exe", error).parent_path();
    return fs::exists(beside / "resources", error) ? beside / "resources" : beside.parent_path() / "resources";
}
} // namespace

std::optional<fs::path> Resources::File(std::string_view path) {
    const fs::path wanted = Folder() / path;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(wanted.parent_path(), error))
        if (entry.path().stem() == wanted.filename() && entry.is_regular_file(error)) return entry.path();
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

std::vector<std::string> Resources::List(std::string_view folder) {
    std::vector<std::string> paths;
    std::error_code error;
    for (const auto& entry : fs::recursive_directory_iterator(Folder() / folder, error))
        if (entry.is_regular_file(error))
            paths.push_back(fs::relative(entry.path(), Folder(), error).replace_extension().generic_string());
    std::sort(paths.begin(), paths.end());
    return paths;
}

void Resources::SetFolder(fs::path folder) { chosen = std::move(folder); }
void Resources::ResetStatics() { chosen.clear(); }
