#pragma once

#include <optional>
#include <string>
#include <string_view>

// Sign-in data in the game's settings, separate for each profile slot. It is encrypted and signed; if it was changed or
// can't be read, it counts as missing.
namespace TokenStore {
struct Session {
    std::string AccountId;
    std::string RefreshToken;
};

// The secret that identifies this device's guest account to the server. Created on first use.
std::string DeviceSecret();
std::string RotateDeviceSecret(); // replaces the device's secret, so its next guest account is a new one
std::string DeviceAccountId();    // the guest account's id; empty before its first sign-in
void SetDeviceAccountId(std::string_view accountId);

std::optional<Session> ReadSession();
void WriteSession(const Session& session);
void ClearSession();
} // namespace TokenStore
