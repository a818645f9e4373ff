/*
 * Holds the player's consent answers and carries out the deletion of their data. The consent
 * getters and setters go through IsOn and Store, which use SettingsStore or, in screenshot runs,
 * the map pretended; Changed tells listeners about new values. DeleteAllDataAsync asks the server
 * first and calls EraseHere only after a success there, so the profile is still at hand for
 * another try. Failures go through Failed, which logs them and builds the outcome.
 */
#include "game/online/Privacy.h"

#include "engine/app/Browser.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/store/Record.h"
#include "engine/store/Resources.h"
#include "engine/store/SettingsStore.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/diagnostics/Analytics.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/GuestAccount.h"
#include "game/ui/text/Loc.h"

#include <fmt/format.h>
#include <map>
#include <optional>

namespace {
constexpr std::string_view AskedKey = "Quorbel.Consent.Asked", AnalyticsKey = "Quorbel.Consent.Analytics",
                           DiagnosticsKey = "Quorbel.Consent.Diagnostics",
                           PersonalizedAdsKey = "Quorbel.Consent.PersonalizedAds";
// Timeouts of the steps that delete the player's data, in seconds.
constexpr float LeaveTimeout = 6, DeleteTimeout = 20, PretendedTimeout = 12;

bool isWiping = false;

const Statics::Entry reset{&Privacy::ResetStatics};

// Addresses of the game's web pages.
struct WebAddresses {
    std::string Site, PlayerId;

    void Describe(RecordFields& field) {
        field("Site", Site);
        field("PlayerId", PlayerId);
    }
};

WebAddresses Addresses() {
    const Result<WebAddresses> read =
        Record::FromJson<WebAddresses>(Resources::Text("Quorbel/Addresses").value_or("{}"));
    return read ? *read : WebAddresses();
}

std::string Page(const std::string& site, std::string_view path) {
    const std::string language = Loc::CurrentCode();
    // With the code "tr", the path "terms" gives "/terms?lang=tr" after the site, and an empty
    // path gives "/?lang=tr".
    return fmt::format("{}/{}?lang={}", site, path, language.empty() ? "en" : language);
}

void Open(const std::string& url) {
    Analytics::Track("open_url", {{"url", url}});
    Browser::Open(url);
}

// Consent given by automatic screenshot runs. It is kept in memory only, because the player did not give it.
std::map<std::string_view, bool> pretended;
bool Pretends() { return CommandLine::Value("-norbleshot") || CommandLine::Value("-modeshots"); }

bool IsOn(std::string_view key) {
    // An answer in pretended wins over the stored one; a key without an entry there still reads
    // the setting.
    if (const auto answer = pretended.find(key); answer != pretended.end()) return answer->second;
    return SettingsStore::Int(key) != 0;
}

void Store(std::string_view key, bool on) {
    // The map keeps only a view of the key, so the text behind it must outlive the map, as the key
    // constants do.
    if (Pretends())
        pretended[key] = on;
    else
        SettingsStore::SetInt(key, on);
}

// A value that is already in force is neither saved nor announced, so a listener may set the same
// value again without causing another event.
void Set(std::string_view key, bool on) {
    if (IsOn(key) == on) return;
    Store(key, on);
    SettingsStore::Save();
    Privacy::Changed();
}

// Waits for the operation. Returns none on success, "timeout", "offline" if the server can't be reached, or the error
// text.
Task<std::optional<std::string>> Within(Task<> operation, float seconds) {
    // FirstOf gives the index of the task that ends first, and 1 is the delay. This limit gives
    // "timeout", while a timeout reported by the backend itself counts as "offline" below.
    if (co_await FirstOf(operation, Delay(seconds)) == 1) co_return "timeout";
    try {
        operation.Result();
    } catch (...) {
        const BackendErrorCode code = Backend::CodeOf(std::current_exception());
        if (code == BackendErrorCode::Offline || code == BackendErrorCode::Timeout) co_return "offline";
        const std::string message = OnlineServices::Message(std::current_exception());
        co_return message.empty() ? "unknown" : message;
    }
    co_return std::nullopt;
}

// The guest profile's id: the server stores data under it, too.
std::vector<std::string> GuestIds() {
    // "g_" and 32 lowercase hex digits make 34 characters. An id of another form gives an empty
    // list.
    constexpr std::size_t length = 34;
    const PlayerProfile* profile = GuestAccount::Current();
    if (!profile || profile->Id.size() != length || !profile->Id.starts_with("g_")) return {};
    if (profile->Id.find_first_not_of("0123456789abcdef", 2) != std::string::npos) return {};
    return {profile->Id};
}

bool CanAskServer() { return OnlineServices::HasOtherPlayers() && Backend::Auth().IsSignedIn(); }

Task<std::optional<std::string>> EraseAtServer() {
    const bool isOnline = OnlineServices::IsOnline();
    // The result of leaving the room is ignored: neither an error nor the 6-second limit stops the
    // deletion.
    if (isOnline && RoomSession::InRoom()) co_await Within(RoomSession::LeaveAsync(), LeaveTimeout);
    std::optional<std::string> trouble =
        co_await Within(Backend::Auth().DeleteAccountAsync(GuestIds()), isOnline ? DeleteTimeout : PretendedTimeout);
    // While online, a limit that ran out is treated like a lost connection and leads to the stage
    // Offline. Otherwise "timeout" stays and leads to the stage Server.
    if (isOnline && trouble == "timeout") trouble = "offline";
    co_return trouble;
}

Privacy::DeleteOutcome Failed(Privacy::DeleteStage stage, const std::string& reason) {
    const std::string_view stageName = stage == Privacy::DeleteStage::Offline ? "Offline" : "Server";
    Log::Warning(fmt::format("[Quorbel] Veri silme durdu ({}): {}", stageName, reason));
    Analytics::Track("data_delete_failed", {{"stage", stageName}});
    return {.FailedAt = stage, .Reason = reason};
}

// The consent answers are removed even if the profile or the offline players could not be; the
// outcome then fails with the reason "device". Changed is not raised here, because
// DeleteAllDataAsync does so at its end.
Privacy::DeleteOutcome EraseHere() {
    Analytics::Track("data_delete");
    Analytics::RequestDeletion();
    CrashReporter::DeleteLocalReports();
    CloudSync::ForgetStamp();
    const bool isDeleted = GuestAccount::Delete() && Backend::ForgetOfflinePlayers();
    // Screenshot runs store false instead of removing the entry, because IsOn would otherwise fall
    // back to the real setting.
    for (const std::string_view key : {AskedKey, AnalyticsKey, DiagnosticsKey, PersonalizedAdsKey})
        if (Pretends())
            pretended[key] = false;
        else
            SettingsStore::Delete(key);
    SettingsStore::Save();
    if (!isDeleted) return Failed(Privacy::DeleteStage::Server, "device");
    Log::Info("[Quorbel] Oyuncu verileri silindi (sunucu + cihaz).");
    return {.Ok = true};
}
} // namespace

Event<> Privacy::Changed;

bool Privacy::ConsentAsked() { return IsOn(AskedKey); }
bool Privacy::AnalyticsConsent() { return IsOn(AnalyticsKey); }
void Privacy::SetAnalyticsConsent(bool on) { Set(AnalyticsKey, on); }
bool Privacy::DiagnosticsConsent() { return IsOn(DiagnosticsKey); }
void Privacy::SetDiagnosticsConsent(bool on) { Set(DiagnosticsKey, on); }
bool Privacy::PersonalizedAds() { return IsOn(PersonalizedAdsKey); }
void Privacy::SetPersonalizedAds(bool on) { Set(PersonalizedAdsKey, on); }

void Privacy::Answer(bool acceptAll) {
    // Uses Store instead of Set, so the four values are saved once and raise Changed once, even if
    // none of them is new.
    Store(AskedKey, true);
    for (const std::string_view key : {AnalyticsKey, DiagnosticsKey, PersonalizedAdsKey}) Store(key, acceptAll);
    SettingsStore::Save();
    Changed();
    Analytics::Track("consent", {{"accept_all", acceptAll}});
}

std::string Privacy::PrivacyUrl() { return Page(Addresses().Site, "privacy"); }
std::string Privacy::TermsUrl() { return Page(Addresses().Site, "terms"); }
std::string Privacy::DeleteUrl() { return Page(Addresses().Site, "delete"); }
void Privacy::OpenPrivacy() { Open(PrivacyUrl()); }
void Privacy::OpenTerms() { Open(TermsUrl()); }
void Privacy::OpenKivvyId() { Open(Page(Addresses().PlayerId, "")); }

std::string Privacy::PlayerHash() {
    constexpr std::size_t bytes = 8;
    const PlayerProfile* profile = GuestAccount::Current();
    if (!profile || profile->Id.empty()) return {};
    // The first 8 bytes of the hash become 16 hex digits. A change to the prefix or the length
    // would give every player a different result.
    return Crypto::Hex(Crypto::Sha256("mw:" + profile->Id).substr(0, bytes));
}

std::string Privacy::SupportId() {
    const std::string hash = Unicode::ToUpper(PlayerHash());
    if (hash.empty()) return "-";
    // Uses 12 of the 16 digits, in three groups of 4.
    return fmt::format("{}-{}-{}", hash.substr(0, 4), hash.substr(4, 4), hash.substr(8, 4));
}

bool Privacy::Wiping() { return isWiping; }

Task<Privacy::DeleteOutcome> Privacy::DeleteAllDataAsync() {
    // No co_await stands between this check and the next line, so a second call on the same thread
    // can't slip in. It gets "busy" and leaves the flag to the deletion that is running.
    if (isWiping) co_return Failed(DeleteStage::Server, "busy");
    isWiping = true;
    DeleteOutcome outcome;
    try {
        const bool isAsked = CanAskServer();
        const std::optional<std::string> trouble = isAsked ? co_await EraseAtServer() : "offline";
        if (!trouble) {
            outcome = EraseHere();
        } else {
            outcome = Failed(*trouble == "offline" ? DeleteStage::Offline : DeleteStage::Server, *trouble);
            // If the server was not asked, "offline" is certain: nothing was deleted there. After
            // a request, the same reason leaves open whether the server acted on it.
            outcome.IsUncertain = isAsked && (*trouble == "offline" || *trouble == "timeout");
        }
    } catch (...) {
        // Turning the exception into an outcome makes sure that the flag below is cleared;
        // otherwise later calls would get "busy".
        outcome = Failed(DeleteStage::Server, OnlineServices::Message(std::current_exception()));
    }
    // Cleared before Changed, so listeners that ask Wiping() see the deletion as over.
    isWiping = false;
    Changed();
    co_return outcome;
}

void Privacy::ResetStatics() {
    isWiping = false;
    pretended.clear();
    Changed.Clear();
}
