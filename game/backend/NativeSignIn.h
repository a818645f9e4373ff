#pragma once

#include "engine/base/Task.h"

#include <functional>
#include <string>

// Where a phone's own sign-in hooks in. Without it linking a Google account is not offered.
namespace NativeSignIn {
// Asks the player for his Google account and gives the code with which the server may look at it.
extern std::function<Task<std::string>()> GoogleServerAuthCode;

inline bool GoogleSupported() { return static_cast<bool>(GoogleServerAuthCode); }
void ResetStatics();
} // namespace NativeSignIn
