/*
 * Signs players in and out of accounts kept as JSON files. The signed-in account is in memory
 * twice, as the stored record and as the info derived from it; Enter and Change set both together.
 * Operations that edit the account note the player's id, wait out the simulated latency, check
 * that the same player is still signed in, and then work without another wait. Signing in by
 * username takes two steps: preparing only reads, committing switches. Changed is raised once the
 * new state is in place.
 */
#include "game/offline/MockAuth.h"

#include "engine/base/Crypto.h"
#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "game/backend/AccountRules.h"
#include "game/backend/BackendClock.h"
#include "game/backend/BackendError.h"
#include "game/backend/FlatJson.h"
#include "game/backend/FriendCodes.h"
#include "game/offline/MockBackend.h"
#include "game/offline/MockCloudSave.h"
#include "game/offline/MockFriends.h"
#include "game/offline/MockLeaderboards.h"

#include <fmt/format.h>

namespace {
constexpr const char* SignedInFile = "account.json";
constexpr const char* DeviceFile = "device.json";

constexpr std::pair<AuthProvider, std::string_view> Providers[] = {
    {AuthProvider::Guest, "Guest"}, {AuthProvider::Username, "Username"}, {AuthProvider::Google, "Google"}};

std::string FileOf(const std::string& username) { return fmt::format("accounts/{}.json", username); }

// Don't change the salt: the stored passwords depend on it.
std::string HashOf(const std::string& password) { return Crypto::Hex(Crypto::Sha256("vextramol:" + password)); }

// Cuts one name off the front per round. For "Guest,Username" the comma is at 5, so "Guest" is
// taken and 6 characters are removed; then no comma is found, min turns npos into the length 8,
// and the rest is consumed. Unknown and repeated names are skipped.
std::vector<AuthProvider> ProvidersIn(std::string_view names) {
    std::vector<AuthProvider> found;
    while (!names.empty()) {
        const std::size_t comma = std::min(names.find(','), names.size());
        const std::string_view name = Unicode::Trim(names.substr(0, comma));
        names.remove_prefix(std::min(comma + 1, names.size()));
        for (const auto& [provider, known] : Providers)
            if (name == known && std::ranges::find(found, provider) == found.end()) found.push_back(provider);
    }
    if (found.empty()) found.push_back(AuthProvider::Guest);
    return found;
}

std::string NormalizeUsername(std::string_view typed) { return Unicode::ToLower(Unicode::Trim(typed)); }
} // namespace

// Returns this device's guest account and creates it if there is none. A guest that couldn't be
// written stays in unsavedDevice, so later calls return the same player id and try the write again
// instead of making a new guest.
MockAccountFile MockAuth::DeviceAccount() {
    MockAccountFile device = owner.Store.Read<MockAccountFile>(DeviceFile);
    if (!device.PlayerId.empty()) return device;
    device = unsavedDevice;
    if (device.PlayerId.empty()) {
        device.PlayerId = "m_" + Crypto::Guid().substr(0, 24);
        device.Linked = "Guest";
        device.CreatedUtc = BackendClock::NowUtc();
    }
    unsavedDevice = owner.Store.WriteNow(DeviceFile, device) ? MockAccountFile() : device;
    return device;
}

// Looks the id up without creating a guest, unlike DeviceAccount. Empty means that this device has
// none yet.
std::string MockAuth::DevicePlayerId() const {
    const MockAccountFile device = owner.Store.Read<MockAccountFile>(DeviceFile);
    return device.PlayerId.empty() ? unsavedDevice.PlayerId : device.PlayerId;
}

AccountInfo MockAuth::InfoOf(const MockAccountFile& file) const {
    return {.PlayerId = file.PlayerId,
            .PlayerName = file.PlayerName,
            .Username = file.Username,
            .FriendCode = FriendCodes::FromPlayerId(file.PlayerId),
            .Linked = ProvidersIn(file.Linked),
            .CreatedUtc = file.CreatedUtc,
            .SignedInUtc = BackendClock::NowUtc(),
            .IsDeviceAccount = file.PlayerId == DevicePlayerId()};
}

AccountSummary MockAuth::SummaryOf(const MockAccountFile& file) const {
    AccountSummary summary{.PlayerId = file.PlayerId, .Name = file.PlayerName, .Username = file.Username};
    const std::optional<CloudRecord> save = MockCloudSave::Stored(owner.Store, file.PlayerId, "profile");
    if (!save) return summary;
    summary.SavedUtc = save->UpdatedUtc;
    summary.HasSave = !save->Json.empty();
    // The save is flat JSON whose Profile entry is itself JSON text, hence the two reads. Numbers
    // that are missing or unreadable count as 0.
    const TextMap profile = FlatJson::Read(FlatJson::Read(save->Json).Get("Profile"));
    summary.Xp = Parse::Long(profile.Get("Xp")).value_or(0);
    summary.Wins = Parse::Int(profile.Get("Wins")).value_or(0);
    summary.Matches = Parse::Int(profile.Get("Matches")).value_or(0);
    return summary;
}

// Finds an account by username. Unlike other records, a damaged account file is not replaced: the username is still
// taken, so this throws.
std::optional<MockAccountFile> MockAuth::WithUsername(const std::string& username) const {
    // The username becomes part of a file path, so it must be valid.
    if (!AccountRules::UsernameOk(username)) return std::nullopt;
    const FileText file = Files::Read(owner.Store.PathOf(FileOf(username)));
    // No text and no error means that there is no such file, so the username is free. A read error
    // or unparsable text ends in the exception below.
    if (!file.Text && file.Error.empty()) return std::nullopt;
    const Result<MockAccountFile> found =
        file.Text ? Record::FromJson<MockAccountFile>(*file.Text) : Failure{file.Error};
    if (!found) throw BackendException(BackendErrorCode::Unknown, found.Error());
    return *found;
}

// Throws if another account has signed in since the operation began.
void MockAuth::RequireStill(const std::string& playerId) const {
    // Callers take the id before they wait. An empty one is rejected too, so an operation begun
    // while signed out fails even if somebody signed in during the wait.
    if (playerId.empty() || owner.RequirePlayerId() != playerId)
        throw BackendException(BackendErrorCode::NotSignedIn, "not signed in");
}

// Signs in to the account. If it can't be saved to disk, it is signed in all the same, but forgotten at the next start.
void MockAuth::Enter(MockAccountFile entered) {
    record = std::move(entered);
    owner.Store.Write(SignedInFile, record);
    account = InfoOf(record);
}

// Changes the signed-in account. Its files are written first; if one can't be, the others are restored and this throws.
void MockAuth::Change(MockAccountFile changed, const std::vector<std::string>& files) {
    // Earlier contents of the files written so far, in case a later write fails. When linking
    // "jelly7", account.json is replaced first; if accounts/jelly7.json then can't be written,
    // account.json gets its old text back.
    std::vector<std::pair<std::string, FileText>> before;
    for (const std::string& name : files) {
        before.emplace_back(name, Files::Read(owner.Store.PathOf(name)));
        const Result<> written = owner.Store.WriteNow(name, changed);
        if (written) continue;
        before.pop_back();
        for (const auto& [old, file] : before)
            if (file.Text)
                owner.Store.WriteTextNow(old, *file.Text);
            else
                owner.Store.Delete(old);
        throw BackendException(BackendErrorCode::Unknown, written.Error());
    }
    // Memory changes only after all files are written, so a throw above leaves record and account
    // as they were.
    record = std::move(changed);
    account = InfoOf(record);
    Changed();
}

Task<> MockAuth::SignInAnonymouslyAsync() {
    co_await owner.Latency(1.4f);
    MockAccountFile last = owner.Store.Read<MockAccountFile>(SignedInFile);
    if (last.PlayerId.empty())
        last = DeviceAccount();
    else if (last.Linked == "Guest" && DevicePlayerId().empty()) // the guest account's own file was lost
        owner.Store.Write(DeviceFile, last);
    // A name supplied by the game replaces the stored one. This comes before Enter, so that both
    // the file and the account info get it.
    if (owner.Options.LocalPlayerName)
        if (std::string name = owner.Options.LocalPlayerName(); !name.empty()) last.PlayerName = std::move(name);
    Enter(std::move(last));
    Changed();
}

Task<> MockAuth::SignOutAsync() {
    co_await owner.Latency(0.6f);
    // Signing out returns to the device's guest, so somebody is still signed in afterwards. The
    // previous account's data is dropped before Changed tells the listeners.
    Enter(DeviceAccount());
    owner.ForgetAccount();
    Changed();
}

Task<> MockAuth::LinkUsernamePasswordAsync(std::string username, std::string password) {
    const std::string player = owner.PlayerId();
    co_await owner.Latency(1.6f);
    RequireStill(player);
    owner.RequireWorld("account linking");
    const std::string wanted = NormalizeUsername(username);
    if (!AccountRules::UsernameOk(wanted)) throw BackendException(BackendErrorCode::InvalidInput, "username rules");
    if (!AccountRules::PasswordOk(password)) throw BackendException(BackendErrorCode::InvalidInput, "password rules");
    // A username can't be exchanged for another. Linking the same one again passes this check and
    // the next, and so replaces the password.
    if (!record.Username.empty() && record.Username != wanted)
        throw BackendException(BackendErrorCode::AlreadyExists, "account already has a username");
    if (const auto other = WithUsername(wanted); other && other->PlayerId != player)
        throw BackendException(BackendErrorCode::AlreadyExists, "username taken");

    // Edits a copy, so that record keeps its old values if Change throws.
    MockAccountFile linked = record;
    linked.Username = wanted;
    linked.PasswordHash = HashOf(password);
    if (!account->Has(AuthProvider::Username)) linked.Linked += linked.Linked.empty() ? "Username" : ",Username";
    // The same record goes to each file from which the account may be read later: at the next
    // start, at a sign-in by username and, for the device's own guest, after signing out.
    std::vector<std::string> files{SignedInFile, FileOf(wanted)};
    if (account->IsDeviceAccount) files.emplace_back(DeviceFile);
    Change(std::move(linked), files);
}

// Checks the password without touching the signed-in account. The record found travels in the
// result to CommitSignInAsync, so cancelling has nothing to undo.
Task<PendingSignIn> MockAuth::PrepareSignInAsync(std::string username, std::string password) {
    co_await owner.Latency(1.8f);
    owner.RequireWorld("sign-in");
    const std::string wanted = NormalizeUsername(username);
    if (wanted.empty() || password.empty())
        throw BackendException(BackendErrorCode::InvalidInput, "username / password missing");
    const auto found = WithUsername(wanted);
    if (!found || found->PasswordHash != HashOf(password))
        throw BackendException(BackendErrorCode::Forbidden, "wrong username or password");
    co_return PendingSignIn{InfoOf(*found), SummaryOf(*found), *found};
}

Task<> MockAuth::CommitSignInAsync(PendingSignIn pending) {
    co_await owner.Latency(0.4f);
    // The pointer form of any_cast returns null for an empty or foreign session instead of
    // throwing, which allows the error below.
    const auto* prepared = std::any_cast<MockAccountFile>(&pending.Session);
    if (!prepared) throw BackendException(BackendErrorCode::InvalidInput, "no prepared sign-in");
    Enter(*prepared);
    owner.ForgetAccount();
    Changed();
}

// The co_return after the throw is not reached, but makes this a coroutine, so the exception goes
// into the task instead of straight out of the call.
Task<GoogleLinkResult> MockAuth::LinkGoogleAsync(std::string) {
    throw BackendException(BackendErrorCode::Offline, "Google sign-in needs a connection");
    co_return GoogleLinkResult();
}

Task<> MockAuth::ResolveGoogleConflictAsync(std::string, bool) {
    throw BackendException(BackendErrorCode::Offline, "Google sign-in needs a connection");
    co_return;
}

Task<> MockAuth::UpdatePlayerNameAsync(std::string name) {
    const std::string player = owner.PlayerId();
    co_await owner.Latency(0.6f);
    RequireStill(player);
    if (name == record.PlayerName) co_return; // this runs on every profile change, usually with the same name
    MockAccountFile renamed = record;
    renamed.PlayerName = std::move(name);
    Change(std::move(renamed), {SignedInFile});
}

Task<AccountSummary> MockAuth::GetSummaryAsync() {
    co_await owner.Latency(0.5f);
    // Called for its exception: while nobody is signed in, record is empty.
    owner.RequirePlayerId();
    co_return SummaryOf(record);
}

Task<std::string> MockAuth::GetMatchTicketAsync(std::string) {
    throw BackendException(BackendErrorCode::Offline, "match tickets need a connection");
    co_return std::string();
}

Task<> MockAuth::DeleteAccountAsync(std::vector<std::string>) {
    const std::string player = owner.PlayerId();
    co_await owner.Latency(1.2f);
    RequireStill(player);
    // Friends and scores of all this device's accounts share one file each. The files that identify the account are
    // deleted last, so that the player can try again if a deletion fails.
    std::vector<std::string> files{MockCloudSave::FileOf(player), MockFriends::FileName, MockLeaderboards::FileName};
    if (!record.Username.empty()) files.push_back(FileOf(record.Username));
    if (account->IsDeviceAccount) files.emplace_back(DeviceFile);
    files.emplace_back(SignedInFile);
    for (const std::string& name : files)
        if (const Result<> deleted = owner.Store.Delete(name); !deleted)
            throw BackendException(BackendErrorCode::Unknown, deleted.Error());
    // Must come before the reset, since it still reads account. Clearing the unsaved guest keeps
    // DeviceAccount from bringing the deleted player back.
    if (account->IsDeviceAccount) unsavedDevice = {};
    account.reset();
    record = {};
    owner.ForgetAccount();
    Changed();
}
