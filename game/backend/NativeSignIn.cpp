/*
 * Holds the sign-in function, empty until set, and its reset entry for Statics.
 */
#include "game/backend/NativeSignIn.h"

#include "engine/base/Statics.h"

std::function<Task<std::string>()> NativeSignIn::GoogleServerAuthCode;

void NativeSignIn::ResetStatics() { GoogleServerAuthCode = nullptr; }

static const Statics::Entry reset{&NativeSignIn::ResetStatics};
