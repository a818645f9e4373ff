#include "game/player/GuestAccount.h"

#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/store/FileLock.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "engine/store/Record.h"
#include "engine/store/SettingsStore.h"
#include "game/player/Lists.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerNames.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <fmt/format.h>
#include <thread>

Event<> GuestAccount::Changed;
Event<> GuestAccount::Saved;
Event<std::string_view> GuestAccount::Warned;

namespace {
struct {
    std::optional<PlayerProfile> Current;
    std::string Slot;
    bool IsLoaded = false;
    int BatchDepth = 0;
    bool IsBatchDirty = false;
    std::int64_t Stamp = 0;       // stamp of the newest save, see StampedProfile
    std::int64_t StampInFile = 0; // stamp of the newest save that has reached the profile's file
    std::optional<FileLock> Lock; // keeps other copies of the game from saving to this slot
    bool IsOutdated = false;   // true if another copy of the game has saved or deleted the profile since we loaded it
    std::string FromNewerGame; // text of a profile from a newer version of the game; kept until the first save
    std::vector<std::string_view> Warnings; // text keys of warnings not yet shown to the player
    bool IsListening = false;
    bool HasBegun = false;   // true after BeginSession(): warnings can be shown at once
    bool CannotSave = false; // true once the player was told that saving failed
} state;

// The profile as saved, plus fields that older versions of the game ignore. The profile is saved twice, to a file and
// to the settings, and either write may fail or be cut off. The stamp grows with every save, so the copy with the
// higher stamp is the newer one. A save without a stamp counts as the oldest.
struct StampedProfile {
    PlayerProfile& Profile;
    std::int64_t Stamp = 0;

    void Describe(RecordFields& field) {
        Profile.Describe(field);
        field("SaveStamp", Stamp);
        field("LeftSeasons", Profile.LeftSeasons);
    }
};

struct Copy {
    PlayerProfile Profile;
    std::int64_t Stamp = 0;
};

// Longest profile text that is accepted, far above any real profile. A longer one could be saved, but then neither the
// file nor the settings could be read again.
constexpr std::size_t LongestText = Json::MaxLength / 4;

Result<Copy> ReadCopy(std::string_view text) {
    Copy copy;
    StampedProfile stamped{copy.Profile};
    const auto visit = [&](RecordFields& fields) { fields.Visit(stamped); };
    if (const Result<> read = Record::Read(text, visit); !read) return Failure{read.Error()};
    if (copy.Profile.Id.empty()) return Failure{"nobody's profile"};
    if (Record::ToJson(stamped, JsonLayout::Indented).size() > LongestText) return Failure{"too long to be saved"};
    copy.Stamp = stamped.Stamp;
    return copy;
}

std::string WithSlot(std::string_view key) {
    return fmt::format("{}{}{}", key, state.Slot.empty() ? "" : ".", state.Slot);
}
std::string StampKey() { return WithSlot("Quorbel.GuestProfileInFile"); }

std::int64_t StampInFile() {
    std::int64_t stamp = 0;
    const std::string text = SettingsStore::Text(StampKey());
    std::from_chars(text.data(), text.data() + text.size(), stamp);
    return stamp;
}

void NoteInFile(std::int64_t stamp) {
    state.StampInFile = std::max(state.StampInFile, stamp);
    SettingsStore::SetText(StampKey(), fmt::to_string(state.StampInFile));
}

// Every profile loaded from a file or received from outside must be repaired here before it is used.
PlayerProfile Repaired(PlayerProfile profile) {
    profile.Name = GuestAccount::ValidOrRandom(profile.Name);
    GuestAccount::Upgrade(profile);
    return profile;
}

// Saves when the app is paused or quits: a phone may kill a paused app without notice.
void StoreBeforeTheEnd();

// Locks the profile slot for this copy of the game. Retries for a second: right after a crash or a quick restart, the
// old process may still hold the lock.
void TakeSlot() {
    using namespace std::chrono_literals;
    constexpr std::chrono::milliseconds Patience = 1s, Pause = 50ms;
    for (auto waited = 0ms; waited <= Patience; waited += Pause) {
        if (waited > 0ms) std::this_thread::sleep_for(Pause);
        state.Lock.emplace(GuestAccount::FilePath().replace_extension(".lock"));
        if (state.Lock->IsOurs()) return;
    }
}

// Stamp of the newest save on disk, whichever copy of the game wrote it.
std::int64_t NewestStampOnDisk() {
    SettingsStore::Reread(GuestAccount::PrefKey());
    const Result<Copy> inFile = ReadCopy(Files::Read(GuestAccount::FilePath()).Text.value_or("")),
                       backup = ReadCopy(SettingsStore::Text(GuestAccount::PrefKey()));
    return std::max(inFile ? inFile->Stamp : 0, backup ? backup->Stamp : 0);
}

// Takes the slot over once the other copy of the game has exited, as a crashed one may take long to. Progress made in
// the meantime is lost only if the other copy has saved something since.
void TakeSlotOver() {
    FileLock lock(GuestAccount::FilePath().replace_extension(".lock"));
    if (!lock.IsOurs()) return;
    state.IsOutdated = NewestStampOnDisk() != state.Stamp; // another copy has saved or deleted the profile
    if (state.IsOutdated) return;
    state.Lock = std::move(lock);
    Log::Info("[Quorbel] Öteki oyun kapandı; bundan sonrası kaydediliyor.");
}

// Only one copy of the game may save a profile: two would overwrite each other's progress.
bool OwnsSlot() {
    if (!state.Lock) {
        if (!std::exchange(state.IsListening, true))
            for (Event<>* end : {&Lifecycle::Paused, &Lifecycle::Quitting}) end->Add(StoreBeforeTheEnd);
        TakeSlot();
        if (!state.Lock->IsOurs()) {
            Log::Warning("[Quorbel] Oyun bu profille zaten açık; burada hiçbir şey kaydedilmeyecek.");
            state.Warnings.emplace_back("profile.open_elsewhere");
        }
    } else if (!state.Lock->IsOurs() && !state.IsOutdated) {
        TakeSlotOver();
    }
    return state.Lock->IsOurs();
}

// Renames an unreadable profile file to make room for a new one. `hasProfile`: the copy in the settings was loaded
// instead.
void KeepUnreadableFile(std::string_view why, bool hasProfile) {
    const Result<Files::Path> kept = Files::SetAside(GuestAccount::FilePath());
    Log::Warning(fmt::format("[Quorbel] Misafir profili okunamadı: {}; {} ({})", why,
                             hasProfile ? "profil ayarlardaki yedekten geri yüklendi" : "yeni bir profil açılacak",
                             kept ? "eski dosya duruyor: " + kept->filename().string() : kept.Error()));
    if (!hasProfile) state.Warnings.emplace_back("profile.unreadable");
}

// Warns the player that saving fails, unless the copy in the settings can still be saved.
void TellThatNothingIsSaved() {
    if (state.CannotSave || SettingsStore::SaveNow()) return;
    state.CannotSave = true;
    if (state.HasBegun)
        GuestAccount::Warned("profile.not_saved");
    else
        state.Warnings.emplace_back("profile.not_saved");
}

// Before the first save, keeps a profile from a newer version of the game in a file of its own: our save would drop the
// fields we don't know.
void KeepNewerGamesProfile() {
    const std::string text = std::exchange(state.FromNewerGame, {});
    if (text.empty()) return;
    // Write the newer game's profile to the file first: it may have been loaded from the settings.
    Files::WriteNow(GuestAccount::FilePath(), text);
    const Result<Files::Path> kept = Files::SetAside(GuestAccount::FilePath());
    Log::Warning(fmt::format("[Quorbel] Misafir profili oyunun daha yeni bir sürümünden; olduğu gibi duruyor: {}",
                             kept ? kept->filename().string() : kept.Error()));
}

enum class Saving { Soon, Now };

void Store(Saving saving) {
    if (!state.Current || !OwnsSlot()) return;
    KeepNewerGamesProfile();
    PlayerStats::MarkSaved();
    // The stamp is the current time, so this save outranks even copies that could not be read. If the clock was set
    // back, it is the last stamp plus one.
    state.Stamp = std::max(state.Stamp + 1, Clock::UtcMilliseconds());
    const std::string text = Record::ToJson(StampedProfile{*state.Current, state.Stamp}, JsonLayout::Indented);
    SettingsStore::SetText(GuestAccount::PrefKey(), text);
    SettingsStore::Save();
    const Files::Path file = GuestAccount::FilePath();
    const auto written = [file, stamp = state.Stamp](const Result<>& result) {
        // The profile may have been deleted, or the slot changed, during the write.
        const bool isCurrent = state.Current && file == GuestAccount::FilePath();
        if (!result) {
            Log::Warning(fmt::format("[Quorbel] Misafir profili dosyaya yazılamadı: {}", result.Error()));
            if (isCurrent) TellThatNothingIsSaved();
        } else if (isCurrent) {
            state.CannotSave = false;
            NoteInFile(stamp);
        }
    };
    if (saving == Saving::Now)
        written(Files::WriteNow(file, text));
    else
        Files::Write(file, text, written);
    GuestAccount::Saved();
}

void StoreBeforeTheEnd() {
    if (PlayerStats::HasUnsaved() || state.StampInFile < state.Stamp) Store(Saving::Now);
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
    state.Stamp = state.StampInFile = 0;
    state.Lock.reset();
    state.FromNewerGame.clear();
    state.Warnings.clear();
    state.HasBegun = state.CannotSave = state.IsOutdated = false;
}

std::filesystem::path GuestAccount::FilePath() {
    return Files::PersistentFolder()
           / fmt::format("{}{}{}.json", FilePrefix, state.Slot.empty() ? "" : "_", state.Slot);
}

std::string GuestAccount::PrefKey() { return WithSlot(PrefPrefix); }

void GuestAccount::EnsureLoaded() {
    if (state.IsLoaded) return;
    state.Current.reset();
    state.IsLoaded = true;

    const bool isOurs = OwnsSlot();
    const FileText file = Files::Read(FilePath());
    const bool isMissing = !file.Text && file.Error.empty();
    Result<Copy> inFile = file.Text ? ReadCopy(*file.Text) : Failure{file.Error};
    Result<Copy> backup = ReadCopy(SettingsStore::Text(PrefKey()));
    const std::int64_t fileStamp = inFile ? inFile->Stamp : 0, backupStamp = backup ? backup->Stamp : 0;
    state.StampInFile = StampInFile();
    // If the file is older than our last confirmed write, the player has restored a backup of it: use the file.
    const bool isFileOutdated = backup && (!inFile || (backupStamp > fileStamp && fileStamp >= state.StampInFile));
    state.StampInFile = std::max(state.StampInFile, fileStamp);
    state.Stamp = std::max(state.StampInFile, backupStamp);

    if (!inFile && !isMissing && isOurs)
        KeepUnreadableFile(inFile.Error(), isFileOutdated);
    else if (isFileOutdated)
        Log::Warning(fmt::format("[Quorbel] Misafir profili dosyası {}; ayarlardaki yedek yüklendi.",
                                 isMissing ? "yok" : "eski kalmış"));
    Result<Copy>& newest = isFileOutdated ? backup : inFile;
    if (!newest) return;
    if (newest->Profile.Version > PlayerProfile::CurrentVersion)
        state.FromNewerGame = isFileOutdated ? SettingsStore::Text(PrefKey()) : *file.Text;
    state.Current = Repaired(std::move(newest->Profile));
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
    CountUp(profile->Sessions);
    profile->LastPlayedUtc = Now();
    Save();
    state.HasBegun = true;
    for (const std::string_view key : std::exchange(state.Warnings, {})) Warned(key);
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
    CountUp(profile->NameChanges);
    Save();
    Changed();
}

void GuestAccount::Replace(PlayerProfile profile) {
    if (profile.Id.empty()) return;
    EnsureLoaded();
    if (state.Current && state.Current->Id == profile.Id && profile.LeftSeasons.empty())
        profile.LeftSeasons = state.Current->LeftSeasons; // keep the past seasons, which only this device stores
    state.Current = Repaired(std::move(profile));
    Save();
    Changed();
    PlayerLook::NotifyChanged();
}

bool GuestAccount::Delete() {
    bool isGone = OwnsSlot();
    const auto check = [&](const Result<>& deleted) {
        if (deleted) return;
        isGone = false;
        Log::Warning(fmt::format("[Quorbel] Misafir profili silinemedi: {}", deleted.Error()));
    };
    if (isGone) {
        check(Files::Delete(FilePath()));
        check(Files::DeleteSetAside(FilePath()));
        check(SettingsStore::DeleteDamaged()); // damaged settings files may hold the profile, too: delete them
        SettingsStore::Delete(PrefKey());
        SettingsStore::Delete(StampKey());
        check(SettingsStore::SaveNow());
    }
    state.Current.reset();
    state.FromNewerGame.clear();
    state.IsLoaded = true;
    Changed();
    return isGone;
}

bool GuestAccount::SavesHere() { return OwnsSlot(); }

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

void GuestAccount::Save() { Store(Saving::Soon); }

std::int64_t GuestAccount::Now() { return Clock::UtcSeconds(); }

std::string GuestAccount::ValidOrRandom(std::string_view name) {
    std::string clean = PlayerNames::Clean(name);
    return PlayerNames::Validate(clean) == NameIssue::None ? clean : PlayerNames::Random();
}

std::optional<PlayerProfile> GuestAccount::Parse(std::string_view json) {
    Result<Copy> copy = ReadCopy(json);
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

    // Null list entries in the JSON are read as empty records: remove them.
    std::erase_if(profile.Friends, [](const FriendEntry& friendly) {
        return friendly.Name.empty() && friendly.NameKey.empty() && friendly.Code.empty();
    });
    std::erase_if(profile.Recent, [](const RecentPlayer& player) { return player.NameKey.empty(); });
    std::erase_if(profile.Blocked, [](const BlockedPlayer& player) { return player.PlayerId.empty(); });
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
    Warned.Clear();
}
