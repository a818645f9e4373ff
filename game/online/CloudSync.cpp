/*
 * Keeps the local profile and the cloud save of the signed-in account in step. OnReady() starts
 * Sync() for a new account, and Compare() then either restores the cloud save or uploads the local
 * profile. Later local saves set `pushTimer`, and Tick() or Flush() starts the upload. Uploads go
 * through PushAsync(), which runs one at a time. The owner and the version in the settings decide
 * what this device may overwrite.
 */
#include "game/online/CloudSync.h"

#include "engine/app/Device.h"
#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/Record.h"
#include "engine/store/SettingsStore.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendError.h"
#include "game/backend/ICloudSaveService.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace {
constexpr std::string_view ProfileKey = "profile";
constexpr float LongestStep = 0.25f; // longest frame time in seconds that counts for the upload timer
constexpr float RetryDelay = 15;     // seconds until the next attempt to fetch an account's profile
// Any negative timer means that no upload is planned.
constexpr float NoPush = -1;

struct Envelope {
    int V = 1;
    std::int64_t SavedUtc = 0;
    std::string Device;
    std::string Profile; // the player's profile, as JSON text

    void Describe(RecordFields& field) {
        field("V", V);
        field("SavedUtc", SavedUtc);
        field("Device", Device);
        field("Profile", Profile);
    }
};

// Gives CloudSync its frame update, and sends a waiting change early when the game is paused or
// quits.
class CloudPusher final : public Component {
public:
    void Start() override {
        Lifecycle::Paused.Add(*this, &CloudSync::Flush);
        Lifecycle::Quitting.Add(*this, &CloudSync::Flush);
    }
    // Unscaled time keeps the timer running while game time stands still. One very long frame
    // can't use up the whole delay.
    void Update() override { CloudSync::Tick(std::min(Clock::UnscaledDelta(), LongestStep)); }
};

Ref<CloudPusher> pusher;
bool isHooked = false, isSyncing = false;
std::int64_t lastSync = 0;
std::string lastResult;
float pushTimer = NoPush;
std::string syncedPlayer; // account whose cloud save was last compared with the local profile
// True if the new account's profile could not be fetched yet, so that the previous account's is still in use.
bool isProfileDue = false;
std::optional<TaskSource<bool>> pushing; // the upload in progress; further callers wait for it
bool pushAgain = false;                  // true if the profile has changed during the upload and must be uploaded again

const Statics::Entry reset{&CloudSync::ResetStatics};

// The slot is part of the key, so each profile slot has its own owner and versions.
std::string KeyOf(std::string_view what) { return fmt::format("Quorbel.Cloud{}.{}", what, GuestAccount::Slot()); }
std::string VersionKey(std::string_view player) { return fmt::format("{}.{}", KeyOf("Version"), player); }

// The account that this device synced with last.
std::string Owner() { return SettingsStore::Text(KeyOf("Owner")); }
std::int64_t KnownVersion(std::string_view player) {
    // A missing or unreadable number counts as 0, which Compare() also stores for an account
    // without a cloud save.
    return Parse::Long(SettingsStore::Text(VersionKey(player))).value_or(0);
}
// Makes `player` the owner. From then on PushOnce() uploads for this account and refuses any
// other.
void Remember(std::string_view player, std::int64_t version) {
    SettingsStore::SetText(KeyOf("Owner"), player);
    SettingsStore::SetText(VersionKey(player), fmt::format("{}", version));
    SettingsStore::Save();
}

// A second running copy of the game must not sync: it doesn't save its profile.
bool CanSync() {
    return !Privacy::Wiping() && OnlineServices::HasOtherPlayers() && GuestAccount::HasProfile()
           && GuestAccount::SavesHere() && !OnlineServices::PlayerId().empty();
}

// Needed after each wait for the server: the player may have changed the account or begun to wipe
// the data in the meantime.
bool IsStill(std::string_view account) { return CanSync() && OnlineServices::PlayerId() == account; }

// Thrown when the cloud profile can't be read. It may come from a newer version of the game, so only the device that
// last synced with this account may overwrite it.
struct ForeignSave : std::runtime_error {
    ForeignSave() : std::runtime_error("the stored profile can't be read") {}
};
void ThrowIfForeign(const CloudRecord& record, std::string_view account) {
    // An empty record passes, since it holds nothing that could be lost.
    if (!record.Json.empty() && !CloudSync::ProfileOf(record) && Owner() != account) throw ForeignSave();
}

void Restore(PlayerProfile profile, const CloudRecord& record, std::string_view account) {
    // The profile is replaced before Remember() names the new owner. The other way round, a
    // failure in between would leave the old account's profile marked as the new one's, ready for
    // upload.
    GuestAccount::Replace(std::move(profile));
    Remember(account, record.Version);
    lastSync = record.UpdatedUtc;
    lastResult = "cloud.restored";
    UiToasts::ShowKey("cloud.restored_toast", ToastKind::Success);
    CloudSync::Changed();
}

// The result of an upload: our stored record, or on a conflict the server's record that blocked it.
struct SaveAnswer {
    bool IsStored = false;
    CloudRecord Record;
};
// Takes the account by value, because the coroutine can outlive the caller's string.
Task<SaveAnswer> Save(std::string account) {
    const Envelope envelope{.SavedUtc = Clock::UtcSeconds(),
                            .Device = Device::Facts().Model,
                            .Profile = GuestAccount::ToJson(*GuestAccount::Current(), false)};
    try {
        CloudRecord stored = co_await Backend::CloudSave().SaveAsync(std::string(ProfileKey), Record::ToJson(envelope),
                                                                     KnownVersion(account));
        co_return SaveAnswer{true, std::move(stored)};
    } catch (const CloudConflictException& conflict) {
        co_return SaveAnswer{false, conflict.Server};
    }
}

// Uploads the profile once. Returns false if it was not stored although no request failed.
Task<bool> PushOnce() {
    const std::string account = OnlineServices::PlayerId();
    // A conflict in the first attempt brings the server's version, with which the second can
    // overwrite the record. After a second conflict the result is false.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const std::string owner = Owner();
        // Never overwrite another account's cloud save.
        if (!IsStill(account) || (!owner.empty() && owner != account)) co_return false;
        const SaveAnswer answer = co_await Save(account);
        if (!IsStill(account)) co_return false;
        if (answer.IsStored) {
            Remember(account, answer.Record.Version);
            lastSync = Clock::UtcSeconds();
            SettingsStore::SetText(KeyOf("Stamp"), fmt::format("{}", lastSync));
            CloudSync::Changed();
            co_return true;
        }
        // Must come before Remember() below, which would make this account the owner and so switch
        // the check off.
        ThrowIfForeign(answer.Record, account);
        std::optional<PlayerProfile> server = CloudSync::ProfileOf(answer.Record);
        // The server wins only with more progress; on a tie the local profile is written. The same
        // happens to an unreadable record that passed the check above.
        if (server && CloudSync::Progress(*server) > CloudSync::Progress(*GuestAccount::Current())) {
            Log::Info("[Quorbel] Bulut çakışması: sunucudaki kayıt daha ileride, o alındı.");
            Restore(*std::move(server), answer.Record, account);
            co_return true;
        }
        Log::Info("[Quorbel] Bulut çakışması: bu cihazdaki kayıt daha ileride, yeniden yazılıyor.");
        Remember(account, answer.Record.Version);
    }
    co_return false;
}

// Repeats the upload while callers report changes, then gives all of them the same answer.
Task<> Push() {
    bool isStored = false;
    std::exception_ptr error;
    try {
        do {
            // Cleared before the upload, so that a call made during it leads to another round.
            pushAgain = false;
            isStored = co_await PushOnce();
        } while (pushAgain);
    } catch (...) {
        // Kept for the callers who wait on `pushing`; nobody waits for Push() itself.
        error = std::current_exception();
    }
    if (!pushing) co_return; // the game was shut down during the upload
    // Emptied before the answer is given: a caller who continues at once and calls PushAsync()
    // again then starts a new upload instead of getting the finished one.
    TaskSource<bool> done = *std::exchange(pushing, std::nullopt);
    if (error)
        done.Fail(error);
    else
        done.Complete(isStored);
}

// For uploads whose result nobody awaits; errors end in the log.
Task<> PushOrLog(std::string_view trouble) {
    try {
        co_await CloudSync::PushAsync();
    } catch (...) {
        OnlineServices::LogTrouble(trouble);
    }
}

Task<> Compare(std::string account) {
    const std::optional<CloudRecord> record = co_await Backend::CloudSave().LoadAsync(std::string(ProfileKey));
    if (!IsStill(account)) co_return;
    if (record) ThrowIfForeign(*record, account);
    const std::string owner = Owner();
    std::optional<PlayerProfile> cloud = record ? CloudSync::ProfileOf(*record) : std::nullopt;
    if (cloud) {
        const std::int64_t theirs = CloudSync::Progress(*cloud), ours = CloudSync::Progress(*GuestAccount::Current());
        const bool isOther = !owner.empty() && owner != account;
        // After a change of account the cloud save wins even with less progress, because the local
        // profile belongs to the previous account. Otherwise it must be ahead: 400 against 500
        // keeps the local profile.
        if (isOther || theirs > ours) {
            Restore(*std::move(cloud), *record, account);
            Log::Info(fmt::format("[Quorbel] Bulut kaydı yüklendi ({}).",
                                  isOther ? "hesap değişti" : fmt::format("ilerleme {} > {}", theirs, ours)));
            co_return;
        }
    }
    // The local profile now becomes this account's. This must precede the upload, which PushOnce()
    // refuses for anybody but the owner.
    Remember(account, record ? record->Version : 0);
    // Emptied so that a value after the upload shows that Restore() ran during it.
    lastResult.clear();
    const bool isStored = co_await CloudSync::PushAsync();
    if (!IsStill(account)) co_return;
    if (!isStored) throw std::runtime_error("the profile was not stored");
    // PushAsync() has loaded the server's copy instead, because it had more progress.
    if (!lastResult.empty()) co_return;
    lastResult = "cloud.synced";
    if (OnlineServices::IsOnline()) UiToasts::ShowKey("cloud.synced_toast");
}

void OnFailed(std::string_view why) {
    lastResult = "cloud.failed";
    Log::Warning(fmt::format("[Quorbel] Bulut eşitleme hatası: {}", why));
}

Task<> Sync() {
    // A call during a running sync returns at once; the loop below handles an account that signed
    // in since.
    if (isSyncing || !CanSync()) co_return;
    isSyncing = true;
    CloudSync::Changed();
    std::string account;
    do { // sync again if another account signed in meanwhile
        account = OnlineServices::PlayerId();
        isProfileDue = false;
        try {
            co_await Compare(account);
        } catch (const ForeignSave& trouble) {
            // Not tried again by the timer, as waiting would not make the save readable.
            OnFailed(trouble.what());
        } catch (...) {
            OnFailed(OnlineServices::Message(std::current_exception()));
            const std::string owner = Owner();
            // With another owner, the local profile isn't this account's and can't be uploaded, so
            // the timer is set to repeat the whole sync. With the same owner, the next local save
            // leads to an upload anyway.
            isProfileDue = !owner.empty() && owner != account;
            if (isProfileDue) pushTimer = RetryDelay;
        }
    } while (CanSync() && OnlineServices::PlayerId() != account);
    isSyncing = false;
    CloudSync::Changed();
}

void OnLocalSaved() {
    // Each save starts the delay afresh, so several saves in quick succession cause one upload.
    if (CanSync()) pushTimer = CloudSync::PushDelay;
}
} // namespace

Event<> CloudSync::Changed;

bool CloudSync::Syncing() { return isSyncing; }
std::int64_t CloudSync::LastSyncUtc() { return lastSync; }
const std::string& CloudSync::LastResultKey() { return lastResult; }

Task<bool> CloudSync::PushAsync() {
    if (pushing) {
        // The running upload may have read the profile already. Another round follows, and this
        // caller gets its answer after that.
        pushAgain = true;
        return pushing->Answer();
    }
    // Fetched before Push() starts, because Push() empties `pushing` when it finishes, possibly
    // before it returns here.
    const Task<bool> answer = pushing.emplace().Answer();
    Push().Detach();
    return answer;
}

// Returns true once the profile is stored, and false if there is nothing this device may upload or
// the cloud save can't be read. Other failures are thrown, so that the caller can tell that
// progress is not stored yet.
Task<bool> CloudSync::FlushNowAsync() {
    pushTimer = NoPush;
    const std::string owner = Owner();
    const bool isOwn = CanSync() && (owner.empty() || owner == OnlineServices::PlayerId());
    if (!isOwn) co_return false;
    try {
        if (co_await PushAsync()) co_return true;
    } catch (const ForeignSave& trouble) { // ignore it, or the player could never leave this account
        Log::Info(fmt::format("[Quorbel] Bulut yazımı (hesap değişimi öncesi): {}", trouble.what()));
        co_return false;
    }
    throw BackendException(OnlineServices::HasOtherPlayers() ? BackendErrorCode::Conflict : BackendErrorCode::Offline,
                           "the profile was not stored");
}

void CloudSync::Flush() {
    if (pushTimer < 0) return;
    // Cleared first, so that a second call, such as on quitting after a pause, does nothing. While
    // an account's profile is still due, a sync runs instead of an upload, which would be refused.
    pushTimer = NoPush;
    (isProfileDue ? Sync() : PushOrLog("Bulut yazımı ertelendi")).Detach();
}

void CloudSync::Tick(float seconds) {
    if (pushTimer < 0) return;
    // Stops at exactly 0: the test below relies on it, and Flush() would ignore a negative value.
    pushTimer = std::max(pushTimer - seconds, 0.0f);
    if (pushTimer == 0) Flush();
}

// Can be called repeatedly. The hooks are set once, and an account is synced again only after
// another one or after ForgetStamp() or ResetStatics().
void CloudSync::OnReady() {
    if (!std::exchange(isHooked, true)) {
        GuestAccount::Saved.Add(&OnLocalSaved);
        pusher = SceneObject::Create("CloudPusher").Add<CloudPusher>();
    }
    if (!CanSync() || OnlineServices::PlayerId() == syncedPlayer) return;
    syncedPlayer = OnlineServices::PlayerId();
    Sync().Detach();
}

// The owner is read first, since the key of its version contains it. Without an owner, the next
// Compare() goes by progress alone.
void CloudSync::ForgetStamp() {
    if (const std::string owner = Owner(); !owner.empty()) SettingsStore::Delete(VersionKey(owner));
    SettingsStore::Delete(KeyOf("Stamp"));
    SettingsStore::Delete(KeyOf("Owner"));
    SettingsStore::Save();
    lastSync = 0;
    lastResult.clear();
    syncedPlayer.clear();
}

// Weighs what the player has collected and played, to tell which copy is ahead. Creatures count by
// level: counts of 3 and 1 on the first two levels give 3 * 1 + 1 * 2 = 5, or 150 points.
std::int64_t CloudSync::Progress(const PlayerProfile& profile) {
    std::int64_t creatures = 0;
    for (const NorbleEntry& entry : profile.Norbles)
        for (std::size_t level = 0; level < entry.Counts.size(); ++level)
            creatures += static_cast<std::int64_t>(entry.Counts[level]) * static_cast<std::int64_t>(level + 1);
    // Copied to 64-bit integers, so that the products below are computed in 64 bits.
    const std::int64_t xp = profile.Xp, matches = profile.Matches, wins = profile.Wins, sessions = profile.Sessions;
    return 30 * creatures + 60 * static_cast<std::int64_t>(profile.Cosmetics.size()) + 3 * xp + 25 * matches + 40 * wins
           + profile.SeasonPoints + 5 * sessions;
}

// Both layers must be readable, the envelope and the profile text inside it. A profile without an
// id counts as unreadable, so ThrowIfForeign() protects such a record too.
std::optional<PlayerProfile> CloudSync::ProfileOf(const CloudRecord& record) {
    const Result<Envelope> envelope = Record::FromJson<Envelope>(record.Json);
    if (!envelope || envelope->Profile.empty()) return std::nullopt;
    Result<PlayerProfile> profile = Record::FromJson<PlayerProfile>(envelope->Profile);
    if (!profile || profile->Id.empty()) return std::nullopt;
    return *std::move(profile);
}

void CloudSync::ResetStatics() {
    isHooked = isSyncing = pushAgain = isProfileDue = false;
    // Also tells a Push() that is still waiting for the server to end without an answer.
    pushing.reset();
    pusher = nullptr;
    lastSync = 0;
    lastResult.clear();
    pushTimer = NoPush;
    syncedPlayer.clear();
    Changed.Clear();
}
