#pragma once

#include "engine/base/Task.h"

#include <functional>
#include <string>

// Set by phone builds to offer the phone's own sign-in. Without it, players can't link a Google account.
namespace NativeSignIn {
// Asks the player to choose a Google account. Returns a code with which the server can verify it.
extern std::function<Task<std::string>()> GoogleServerAuthCode;

inline bool GoogleSupported() { return static_cast<bool>(GoogleServerAuthCode); }
void ResetStatics();
} // namespace NativeSignIn
