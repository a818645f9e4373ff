#include "engine/store/SettingsStore.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"

#include <fmt/format.h>
#include <optional>

namespace {
std::optional<JsonValue> loaded;
bool isChanged = false;

Files::Path File() { return Files::PersistentFolder() / "settings.json"; }

JsonValue Load() {
    const FileText file = Files::Read(File());
    if (!file.Text && file.Error.empty()) return JsonValue::Object(); // the first start
    const Result<JsonValue> values = file.Text ? Json::Parse(*file.Text) : Failure{file.Error};
    if (values && values->IsObject()) return *values;

    const Result<> moved = Files::Move(File(), File().replace_extension(".damaged.json"));
    Log::Warning(fmt::format("[Settings] damaged, starting afresh ({}); {}", values ? "not an object" : values.Error(),
                             moved ? "the old file is kept beside the new one" : moved.Error()));
    return JsonValue::Object();
}

JsonValue& Values() {
    if (!loaded) loaded = Load();
    return *loaded;
}

void Set(std::string_view key, JsonValue value) {
    Values().Set(key, std::move(value));
    isChanged = true;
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

void SettingsStore::SetInt(std::string_view key, int value) { Set(key, value); }
void SettingsStore::SetFloat(std::string_view key, float value) { Set(key, value); }
void SettingsStore::SetText(std::string_view key, std::string_view value) { Set(key, value); }

void SettingsStore::Delete(std::string_view key) {
    if (!Has(key)) return;
    Values().Remove(key);
    isChanged = true;
}

void SettingsStore::Save() {
    if (!isChanged) return;
    isChanged = false;
    const auto written = [](const Result<>& result) {
        if (result) return;
        isChanged = true; // the next Save tries again
        Log::Warning(fmt::format("[Settings] not saved: {}", result.Error()));
    };
    Files::Write(File(), Json::Write(Values(), JsonLayout::Indented), written, FileAccess::OwnerOnly);
}

Result<> SettingsStore::SaveNow() {
    if (!isChanged) return {};
    Result<> written = Files::WriteNow(File(), Json::Write(Values(), JsonLayout::Indented), FileAccess::OwnerOnly);
    isChanged = !written;
    return written;
}

void SettingsStore::ResetStatics() {
    loaded.reset();
    isChanged = false;
}
