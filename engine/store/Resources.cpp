/*
 * Finds the game's resource files by paths relative to one folder and loads them as text or bytes.
 * Every lookup goes through File, which accepts a path with or without its extension; List returns
 * paths without extensions that can be passed back to it. The folder is the one set with
 * SetFolder, or else a default that is worked out on first use and then kept.
 */
#include "engine/store/Resources.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/WholeFile.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>

namespace {
using Path = std::filesystem::path;

Path chosen; // folder of the resources; empty: the default one

Path DefaultFolder() {
    // The environment variable wins if it is not empty, even if its folder does not exist.
    if (const char* given = std::getenv("QUORBEL_RESOURCES"); given && *given) return given;
    std::error_code problem;
    const Path program = std::filesystem::read_symlink("/proc/self/exe", problem).parent_path();
    // For a program /opt/game/bin/run, this tries /opt/game/resources first and falls back to
    // /opt/game/bin/resources.
    const Path beside = program.parent_path() / "resources";
    return std::filesystem::is_directory(beside, problem) ? beside : program / "resources";
}

const Path& Folder() {
    if (!chosen.empty()) return chosen;
    // Runs once, so a missing folder is logged only once, and later changes of the environment
    // variable have no effect.
    static const Path standard = [] {
        const Path folder = DefaultFolder();
        std::error_code problem;
        if (!std::filesystem::is_directory(folder, problem))
            Log::Error(
                fmt::format("[Resources] there is no folder {}: nothing will look or sound right", folder.string()));
        return folder;
    }();
    return standard;
}

// Checks whole path components: "a/../b" is refused, but "a..b" is an ordinary name.
bool LeadsOut(const Path& path) {
    return path.is_absolute() || std::find(path.begin(), path.end(), "..") != path.end();
}

const Statics::Entry reset{&Resources::ResetStatics};
} // namespace

std::optional<Path> Resources::File(std::string_view path) {
    const Path wanted = path;
    if (LeadsOut(wanted)) return std::nullopt;
    Path file = Folder() / wanted;
    std::error_code problem;
    if (std::filesystem::is_regular_file(file, problem)) return file;

    std::optional<Path> found; // if files with several extensions exist, the first in the alphabet
    // The order of a directory is unspecified, so all entries are compared. For "click", with
    // click.wav and click.ogg present, click.ogg is chosen. If the folder can't be opened, the
    // loop does not run.
    for (std::filesystem::directory_iterator entry(file.parent_path(), problem), end; !problem && entry != end;
         entry.increment(problem))
        if (entry->path().stem() == wanted.filename() && entry->is_regular_file() && (!found || entry->path() < *found))
            found = entry->path();
    return found;
}

std::optional<std::string> Resources::Text(std::string_view path) {
    const std::optional<Path> file = File(path);
    if (!file) return std::nullopt;
    FileText read = WholeFile::Read(*file);
    // A read error is only logged; the caller gets whatever Text the read returned.
    if (!read.Error.empty()) Log::Error(fmt::format("[Resources] {}", read.Error));
    return std::move(read.Text);
}

std::optional<std::vector<std::uint8_t>> Resources::Bytes(std::string_view path) {
    const std::optional<std::string> text = Text(path);
    if (!text) return std::nullopt;
    return std::vector<std::uint8_t>(text->begin(), text->end());
}

bool Resources::Exists(std::string_view path) { return File(path).has_value(); }

std::vector<std::string> Resources::List(std::string_view folder) {
    std::vector<std::string> paths;
    if (LeadsOut(folder)) return paths;
    std::error_code problem;
    for (std::filesystem::recursive_directory_iterator entry(Folder() / folder, problem), end; !problem && entry != end;
         entry.increment(problem))
        if (entry->is_regular_file()) paths.push_back(entry->path().lexically_relative(Folder()).replace_extension());
    std::sort(paths.begin(), paths.end());
    // Files that differ only in their extension give the same path. Unique drops only neighbours,
    // so the paths must be sorted first.
    paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
    return paths;
}

void Resources::SetFolder(std::filesystem::path folder) { chosen = std::move(folder); }
// An empty path makes Folder use the default again.
void Resources::ResetStatics() { chosen.clear(); }
