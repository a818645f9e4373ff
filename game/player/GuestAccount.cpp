#include "game/player/GuestAccount.h"

#include "engine/base/Clock.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "engine/store/Record.h"
#include "engine/store/SettingsStore.h"
#include "game/player/ModeCatalog.h"
#include "game/player/NorbleCollection.h"
#include "game/player/PlayerCosmetics.h"
#include "game/player/PlayerNames.h"
#include "game/player/PlayerStats.h"
#include "game/player/Progression.h"
#include "game/player/SkinCatalog.h"
#include "game/ui/Loc.h"

#include <algorithm>
#include <fmt/format.h>

Event<> GuestAccount::Changed;
Event<> GuestAccount::Saved;

namespace {
struct {
    std::optional<PlayerProfile> Current;
    std::string Slot;
    bool IsLoaded = false;
    int BatchDepth = 0;
    bool IsBatchDirty = false;
    std::int64_t Stamp = 0; // of the newest save
} state;

// The text on the disk: the profile, and behind its fields a stamp that grows with every save. There are two
// copies, the file and one among the settings, and writing either may fail or be cut off: the higher stamp is
// the newer profile. A text from before there were stamps counts as the oldest, and older games skip the stamp.
struct StampedProfile {
    PlayerProfile& Profile;
    std::int64_t Stamp = 0;

    void Describe(RecordFields& field) {
        Profile.Describe(field);
        field("SaveStamp", Stamp);
    }
};

struct Copy {
    PlayerProfile Profile;
    std::int64_t Stamp = 0;
};

// None when the text holds no whole profile.
std::optional<Copy> ReadCopy(std::string_view text) {
    Copy copy;
    StampedProfile stamped{copy.Profile};
    const auto visit = [&](RecordFields& fields) { fields.Visit(stamped); };
    if (text.empty() || !Record::Read(text, visit) || copy.Profile.Id.empty()) return std::nullopt;
    copy.Stamp = stamped.Stamp;
    return copy;
}

std::string ReadFile() {
    FileText file = Files::Read(GuestAccount::FilePath());
    if (!file.Error.empty()) Log::Warning(fmt::format("[Quorbel] Misafir profili okunamadı: {}", file.Error));
    return std::move(file.Text).value_or("");
}

// What every profile from outside goes through before it is played with.
PlayerProfile Repaired(PlayerProfile profile) {
    profile.Name = GuestAccount::ValidOrRandom(profile.Name);
    GuestAccount::Upgrade(profile);
    return profile;
}

const Statics::Entry reset{&GuestAccount::ResetStatics};
} // namespace

PlayerProfile* GuestAccount::Current() {
    EnsureLoaded();
    return state.Current ? &*state.Current : nullptr;
}

bool GuestAccount::HasProfile() { return Current() && !Current()->Name.empty(); }
std::string GuestAccount::DisplayName() { return HasProfile() ? Current()->Name : Loc::Get("name.you"); }
std::string GuestAccount::Slot() { return state.Slot; }

void GuestAccount::UseSlot(std::string_view name) {
    state.Slot.clear();
    for (const char32_t letter : Unicode::Points(name))
        if (Unicode::IsLetter(letter) || Unicode::IsDigit(letter) || letter == '_' || letter == '-')
            Unicode::Append(state.Slot, letter);
    state.Current.reset();
    state.IsLoaded = false;
}

std::filesystem::path GuestAccount::FilePath() {
    return Files::PersistentFolder()
           / fmt::format("{}{}{}.json", FilePrefix, state.Slot.empty() ? "" : "_", state.Slot);
}

std::string GuestAccount::PrefKey() {
    return fmt::format("{}{}{}", PrefPrefix, state.Slot.empty() ? "" : ".", state.Slot);
}

void GuestAccount::EnsureLoaded() {
    if (state.IsLoaded) return;
    state.Current.reset();
    state.IsLoaded = true;

    const std::string text = ReadFile(), backupText = SettingsStore::Text(PrefKey());
    std::optional<Copy> newest = ReadCopy(text);
    std::optional<Copy> backup = backupText == text ? std::nullopt : ReadCopy(backupText);
    const bool isFileOutdated = backup && (!newest || backup->Stamp > newest->Stamp);
    if (isFileOutdated) {
        Log::Warning(newest
                         ? "[Quorbel] Misafir profili dosyası eski kalmış; ayarlardaki daha yeni yedek yüklendi."
                         : "[Quorbel] Misafir profili dosyası okunamıyor; profil ayarlardaki yedekten geri yüklendi.");
        newest = std::move(backup);
    }
    if (!newest) return;
    state.Current = Repaired(std::move(newest->Profile));
    state.Stamp = newest->Stamp;
    if (isFileOutdated) Save();
}

PlayerProfile& GuestAccount::Create(std::string_view name) {
    EnsureLoaded();
    PlayerProfile profile;
    profile.Id = "g_" + Crypto::Guid();
    profile.Name = ValidOrRandom(name);
    profile.CreatedUtc = profile.LastPlayedUtc = Now();
    profile.Damla = StartDamla;
    profile.Kristal = StartKristal;
    Upgrade(profile);
    state.Current = std::move(profile);
    Save();
    Changed();
    return *state.Current;
}

void GuestAccount::BeginSession() {
    PlayerProfile* profile = Current();
    if (!profile) return;
    ++profile->Sessions;
    profile->LastPlayedUtc = Now();
    Save();
}

void GuestAccount::Rename(std::string_view name) {
    PlayerProfile* profile = Current();
    if (!profile) {
        Create(name);
        return;
    }
    std::string valid = ValidOrRandom(name);
    if (valid == profile->Name) return;
    profile->Name = std::move(valid);
    ++profile->NameChanges;
    Save();
    Changed();
}

void GuestAccount::Replace(PlayerProfile profile) {
    if (profile.Id.empty()) return;
    state.Current = Repaired(std::move(profile));
    state.IsLoaded = true;
    Save();
    Changed();
}

bool GuestAccount::Delete() {
    bool isGone = true;
    const auto check = [&](const Result<>& deleted) {
        if (deleted) return;
        isGone = false;
        Log::Warning(fmt::format("[Quorbel] Misafir profili silinemedi: {}", deleted.Error()));
    };
    check(Files::Delete(FilePath()));
    SettingsStore::Delete(PrefKey());
    check(SettingsStore::SaveNow());
    state.Current.reset();
    state.IsLoaded = true;
    Changed();
    return isGone;
}

void GuestAccount::Persist() {
    if (state.BatchDepth > 0)
        state.IsBatchDirty = true;
    else
        Save();
}

void GuestAccount::BeginBatch() { ++state.BatchDepth; }

void GuestAccount::EndBatch() {
    if (state.BatchDepth == 0) return;
    --state.BatchDepth;
    if (state.BatchDepth > 0 || !state.IsBatchDirty) return;
    state.IsBatchDirty = false;
    Save();
}

void GuestAccount::Save() {
    if (!state.Current) return;
    PlayerStats::MarkSaved();
    // The time, so that a save outranks even copies that could not be read; one more when the clock was set back.
    state.Stamp = std::max(state.Stamp + 1, Clock::UtcMilliseconds());
    const std::string text = Record::ToJson(StampedProfile{*state.Current, state.Stamp}, JsonLayout::Indented);
    SettingsStore::SetText(PrefKey(), text);
    SettingsStore::Save();
    Files::Write(FilePath(), text, [](const Result<>& written) {
        if (!written) Log::Warning(fmt::format("[Quorbel] Misafir profili dosyaya yazılamadı: {}", written.Error()));
    });
    Saved();
}

std::int64_t GuestAccount::Now() { return Clock::UtcSeconds(); }

std::string GuestAccount::ValidOrRandom(std::string_view name) {
    std::string clean = PlayerNames::Clean(name);
    return PlayerNames::Validate(clean) == NameIssue::None ? clean : PlayerNames::Random();
}

std::optional<PlayerProfile> GuestAccount::Parse(std::string_view json) {
    std::optional<Copy> copy = ReadCopy(json);
    if (!copy) return std::nullopt;
    return Repaired(std::move(copy->Profile));
}

std::string GuestAccount::ToJson(const PlayerProfile& profile, bool indented) {
    return Record::ToJson(profile, indented ? JsonLayout::Indented : JsonLayout::Compact);
}

void GuestAccount::Upgrade(PlayerProfile& profile) {
    if (profile.Version <= 1) {
        profile.Damla = StartDamla;
        profile.Kristal = StartKristal;
    }
    if (profile.Version <= 2) NorbleCollection::MigrateStyles(profile);
    profile.Version = PlayerProfile::CurrentVersion;

    NorbleCollection::Repair(profile);
    SkinCatalog::Repair(profile);
    ModeCatalog::Repair(profile);
    PlayerCosmetics::Repair(profile);
    Progression::Repair(profile);
}

void GuestAccount::ResetStatics() {
    state = {};
    Changed.Clear();
    Saved.Clear();
}
