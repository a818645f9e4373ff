/*
 * Fills the settings with the game's defaults and then lets the lines of a local text file
 * override them. FetchAsync does this after a simulated delay and raises Updated once the new
 * values are in place.
 */
#include "game/offline/MockRemoteConfig.h"

#include "engine/base/Unicode.h"
#include "game/backend/Backend.h"
#include "game/offline/MockBackend.h"

#include <fmt/format.h>

namespace {
constexpr std::string_view ByteOrderMark = "\uFEFF"; // some text editors put this character at the start of a file

void ReadLine(std::string_view line, TextMap& values) {
    line = Unicode::Trim(line);
    const std::size_t equals = line.find('=');
    // Skips comments, lines without "=" and lines without a key. The first "=" separates, so
    // "a=b=c" sets a to "b=c".
    if (line.starts_with('#') || equals == std::string_view::npos || equals == 0) return;
    values.Set(Unicode::Trim(line.substr(0, equals)), std::string(Unicode::Trim(line.substr(equals + 1))));
}
} // namespace

Task<> MockRemoteConfig::FetchAsync() {
    co_await owner.Latency(0.9f);
    Reload();
    Updated();
}

void MockRemoteConfig::Reload() {
    values = owner.Options.ConfigDefaults;
    loaded = true;
    const FileText file = Files::Read(owner.Store.PathOf("remote_config.txt"));
    if (!file.Error.empty()) Backend::Warn(fmt::format("remote_config.txt okunamadı: {}", file.Error));
    std::string_view rest = file.Text ? *file.Text : std::string_view();
    if (rest.starts_with(ByteOrderMark)) rest.remove_prefix(ByteOrderMark.size());
    while (!rest.empty()) {
        // On a last line without a break, npos becomes the remaining length. A "\r\n" yields an
        // extra empty line, which ReadLine skips.
        const std::size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
        ReadLine(rest.substr(0, end), values);
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
}
