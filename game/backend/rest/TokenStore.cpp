#include "game/backend/rest/TokenStore.h"

#include "engine/app/Device.h"
#include "engine/base/Crypto.h"
#include "engine/store/Record.h"
#include "engine/store/SettingsStore.h"
#include "game/backend/rest/MaskedText.h"
#include "game/player/GuestAccount.h"

namespace {
constexpr std::string_view DeviceKey = "Quorbel.Auth.Device";
constexpr std::string_view DeviceAccountKey = "Quorbel.Auth.DeviceAccount";
constexpr std::string_view SessionKey = "Quorbel.Auth.Session";
// Length of a new secret in bytes; shortest stored secret in characters.
constexpr std::size_t SecretBytes = 32, ShortestSecret = 32;

std::string Key(std::string_view name) {
    const std::string slot = GuestAccount::Slot();
    return std::string(name) + (slot.empty() ? "" : "." + slot);
}

// Rereads the settings file first: another running copy of the game may have used the token and stored the next one.
std::string Stored(std::string_view name) {
    SettingsStore::Reread(Key(name));
    return SettingsStore::Text(Key(name));
}

void Put(std::string_view name, std::string_view text) {
    SettingsStore::SetText(Key(name), text);
    SettingsStore::Save();
}

// The key includes the device's id, so that a session copied to another device is useless.
std::string SessionMask() { return SESSION_KEY + Device::UniqueId(); }

struct SessionFile {
    TokenStore::Session Session;
    void Describe(RecordFields& field) {
        field("AccountId", Session.AccountId);
        field("RefreshToken", Session.RefreshToken);
    }
};
} // namespace

std::string TokenStore::DeviceSecret() {
    const auto secret = MaskedText::Unmask(Stored(DeviceKey), DEVICE_KEY);
    return secret && secret->size() >= ShortestSecret ? *secret : RotateDeviceSecret();
}

std::string TokenStore::RotateDeviceSecret() {
    std::string secret = Crypto::Base64(Crypto::RandomBytes(SecretBytes));
    std::erase(secret, '=');
    for (char& letter : secret) letter = letter == '+' ? '-' : letter == '/' ? '_' : letter;
    Put(DeviceKey, MaskedText::Mask(secret, DEVICE_KEY));
    return secret;
}

std::string TokenStore::DeviceAccountId() { return SettingsStore::Text(Key(DeviceAccountKey)); }
void TokenStore::SetDeviceAccountId(std::string_view accountId) { Put(DeviceAccountKey, accountId); }

std::optional<TokenStore::Session> TokenStore::ReadSession() {
    const auto text = MaskedText::Unmask(Stored(SessionKey), SessionMask());
    if (!text) return std::nullopt;
    const Result<SessionFile> file = Record::FromJson<SessionFile>(*text);
    if (!file || file->Session.RefreshToken.empty()) return std::nullopt;
    return file->Session;
}

void TokenStore::WriteSession(const Session& session) {
    SessionFile file{session};
    Put(SessionKey, MaskedText::Mask(Record::ToJson(file), SessionMask()));
}

void TokenStore::ClearSession() {
    SettingsStore::Delete(Key(SessionKey));
    SettingsStore::Save();
}
