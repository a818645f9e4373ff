#include "engine/store/SettingsStore.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"

#include <fmt/format.h>
#include <map>
#include <optional>

namespace {
struct Change {
    std::optional<JsonValue> Value; // none: the key was deleted
    std::int64_t Number;
};
using Changes = std::map<std::string, Change, std::less<>>;

std::optional<JsonValue> loaded;
Changes changes; // changes of this program that may not be on the disk yet
std::int64_t lastChange = 0;
bool isChanged = false; // anything changed since the last Save

Files::Path File() { return Files::PersistentFolder() / "settings.json"; }

JsonValue Load() {
    const FileText file = Files::Read(File());
    if (!file.Text && file.Error.empty()) return JsonValue::Object(); // the first start
    const Result<JsonValue> values = file.Text ? Json::Parse(*file.Text) : Failure{file.Error};
    if (values && values->IsObject()) return *values;

    const Result<Files::Path> kept = Files::SetAside(File());
    Log::Warning(fmt::format("[Settings] damaged, starting afresh ({}); {}", values ? "not an object" : values.Error(),
                             kept ? "the old file is kept as " + kept->filename().string() : kept.Error()));
    return JsonValue::Object();
}

JsonValue& Values() {
    if (!loaded) loaded = Load();
    return *loaded;
}

void Note(std::string_view key, std::optional<JsonValue> value) {
    changes.insert_or_assign(std::string(key), Change{std::move(value), ++lastChange});
    isChanged = true;
}

void Set(std::string_view key, JsonValue value) {
    Values().Set(key, value);
    Note(key, std::move(value));
}

// A server beside the game, or a second game, may write the same file. Keep its current content and apply only the
// changes made by this program.
FileChange Merging() {
    return [ours = Values(), changed = changes](const FileText& there) -> Result<std::string> {
        if (!there.Error.empty()) return Failure{there.Error};
        const Result<JsonValue> read = there.Text ? Json::Parse(*there.Text) : Failure{"none"};
        if (!read || !read->IsObject()) return Json::Write(ours, JsonLayout::Indented);
        JsonValue merged = *read;
        for (const auto& [key, change] : changed)
            if (change.Value)
                merged.Set(key, *change.Value);
            else
                merged.Remove(key);
        return Json::Write(merged, JsonLayout::Indented);
    };
}

void NoteSaved(std::int64_t upTo) {
    std::erase_if(changes, [upTo](const auto& entry) { return entry.second.Number <= upTo; });
}

const Statics::Entry reset{&SettingsStore::ResetStatics};
} // namespace

int SettingsStore::Int(std::string_view key, int fallback) {
    const JsonValue& value = Values()[key];
    return value.IsWhole() ? value.Int() : fallback;
}

float SettingsStore::Float(std::string_view key, float fallback) {
    return static_cast<float>(Values()[key].Number(fallback));
}

std::string SettingsStore::Text(std::string_view key, std::string_view fallback) {
    return Values()[key].Text(fallback);
}
bool SettingsStore::Has(std::string_view key) { return Values().Find(key); }

void SettingsStore::Reread(std::string_view key) {
    if (changes.contains(key)) return; // the change made here is newer
    const Result<JsonValue> there = Json::Parse(Files::Read(File()).Text.value_or(""));
    if (!there || !there->IsObject()) return;
    if (const JsonValue* value = there->Find(key))
        Values().Set(key, *value);
    else
        Values().Remove(key);
}

void SettingsStore::SetInt(std::string_view key, int value) { Set(key, value); }
void SettingsStore::SetFloat(std::string_view key, float value) { Set(key, value); }
void SettingsStore::SetText(std::string_view key, std::string_view value) { Set(key, value); }

void SettingsStore::Delete(std::string_view key) {
    Values().Remove(key);
    Note(key, std::nullopt); // even if the key is unknown here: another program may have written it
}

void SettingsStore::Save() {
    if (!isChanged) return;
    isChanged = false;
    const auto written = [upTo = lastChange](const Result<>& result) {
        if (result) return NoteSaved(upTo);
        isChanged = true; // the next Save tries again
        Log::Warning(fmt::format("[Settings] not saved: {}", result.Error()));
    };
    Files::Update(File(), Merging(), written, FileAccess::OwnerOnly);
}

Result<> SettingsStore::SaveNow() {
    if (changes.empty()) return {}; // an earlier Save may still be writing
    Result<> written = Files::UpdateNow(File(), Merging(), FileAccess::OwnerOnly);
    isChanged = !written;
    if (written) NoteSaved(lastChange);
    return written;
}

Result<> SettingsStore::DeleteDamaged() { return Files::DeleteSetAside(File()); }

void SettingsStore::ResetStatics() {
    loaded.reset();
    changes.clear();
    isChanged = false;
}
