#pragma once

#include <optional>
#include <string>
#include <string_view>

// What signs this device in, kept in the settings: never in clear, and unreadable once somebody has changed it.
// Every profile slot has its own. What can't be read counts as missing.
namespace TokenStore {
struct Session {
    std::string AccountId;
    std::string RefreshToken;
};

// By which the server knows this device's guest account. Made when there is none.
std::string DeviceSecret();
std::string RotateDeviceSecret(); // the next guest is another one
std::string DeviceAccountId();    // that guest's account; empty before the first sign-in
void SetDeviceAccountId(std::string_view accountId);

std::optional<Session> ReadSession();
void WriteSession(const Session& session);
void ClearSession();
} // namespace TokenStore
