#pragma once

#include "game/backend/rest/ApiClient.h"

// What crash reports and counters have in common on their way to the game's server.
namespace Upload {
inline constexpr float Timeout = 8; // seconds

// A hotel's network answers too, with a page of its own or a way to it. What it took is not with the server.
inline bool IsTaken(const ApiResult& answer) {
    return answer.Ok && answer.Status < 300 && (answer.Text.empty() || answer.Json.IsObject());
}
} // namespace Upload
