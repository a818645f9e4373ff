/*
 * Maps file names to a folder for the chosen slot and writes, sets aside and deletes the mock
 * backend's files there. A write either reports its failure later through a callback or returns
 * its result at once; both ways log a warning. Damaged files are renamed under a new ending, and
 * deletion covers these copies too.
 */
#include "game/offline/MockStore.h"

#include "engine/base/Unicode.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"

#include <fmt/format.h>

namespace {
void WarnUnwritten(std::string_view name, const std::string& why) {
    Backend::Warn(fmt::format("Mock dosyası yazılamadı ({}): {}", name, why));
}

// Ending added to the names of damaged files. It follows ".json", because an account's file may be named
// "x.damaged.json".
constexpr const char* Damaged = ".damaged";
} // namespace

Files::Path MockStore::Root() const {
    std::string slot;
    // Other characters are dropped, so a slot cannot lead into another folder: "a/b" becomes
    // "mock_backend_ab".
    for (const char32_t point : Unicode::Points(options.Slot))
        if (Unicode::IsLetter(point) || Unicode::IsDigit(point) || point == '_' || point == '-')
            Unicode::Append(slot, point);
    const Files::Path base = options.DataPath.empty() ? Files::TemporaryFolder() / "Quorbel" : options.DataPath;
    return base / (slot.empty() ? "mock_backend" : "mock_backend_" + slot);
}

void MockStore::PutAside(std::string_view name, std::string_view why) const {
    const Files::Path path = PathOf(name);
    Files::Path aside = path.string() + Damaged;
    // Earlier copies are kept: the second damaged "x.json" becomes "x.json.damaged2".
    for (int number = 2; Files::Exists(aside); ++number) aside = fmt::format("{}{}{}", path.string(), Damaged, number);
    const Result<> moved = Files::Move(path, aside);
    Backend::Warn(fmt::format("Mock dosyası okunamadı ({}): {}", name, why));
    if (!moved) Backend::Warn(moved.Error());
}

void MockStore::WriteText(std::string_view name, std::string text) const {
    // The callback owns a copy of the name, because the caller's text may be gone when the write
    // finishes.
    const auto written = [name = std::string(name)](const Result<>& result) {
        if (!result) WarnUnwritten(name, result.Error());
    };
    Files::Write(PathOf(name), std::move(text), written, FileAccess::OwnerOnly);
}

Result<> MockStore::WriteTextNow(std::string_view name, std::string text) const {
    Result<> written = Files::WriteNow(PathOf(name), std::move(text), FileAccess::OwnerOnly);
    if (!written) WarnUnwritten(name, written.Error());
    return written;
}

Result<> MockStore::Delete(std::string_view name) const {
    const Files::Path path = PathOf(name);
    Result<> result = Files::Delete(path);
    // A failure does not stop the loop; the last one is returned.
    for (const std::string& aside : Files::List(path.parent_path(), (path.filename().string() + Damaged + "*").c_str()))
        if (const Result<> deleted = Files::Delete(path.parent_path() / aside); !deleted) result = deleted;
    return result;
}

Result<> MockStore::DeleteAll() const {
    Result<> result;
    // The pattern also matches damaged copies such as "x.json.damaged2". Files without ".json" in
    // the name, such as remote_config.txt, stay.
    for (const char* folder : {".", "accounts", "cloud"})
        for (const std::string& name : Files::List(PathOf(folder), "*.json*"))
            if (const Result<> deleted = Files::Delete(PathOf(folder) / name); !deleted) result = deleted;
    return result;
}
