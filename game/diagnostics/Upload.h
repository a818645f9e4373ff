#pragma once

#include "game/backend/rest/ApiClient.h"

// Helpers for uploading crash reports and analytics.
namespace Upload {
inline constexpr float Timeout = 8; // timeout of an upload, in seconds

// True if the game's server accepted the data. A Wi-Fi login page, for example, also answers successfully, but not with
// JSON.
inline bool IsTaken(const ApiResult& answer) {
    return answer.Ok && answer.Status < 300 && (answer.Text.empty() || answer.Json.IsObject());
}
} // namespace Upload
