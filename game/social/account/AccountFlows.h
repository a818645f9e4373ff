#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

class AccountView;

// The actions behind the buttons of the account popup. Only one runs at a time. Each reports its result with a toast,
// throws no exceptions, and continues if the popup is closed.
namespace AccountFlows {
bool Busy();

Task<> LinkGoogleAsync();
Task<> LinkUsernameAsync(Ref<AccountView> view);
Task<> SignInAsync(Ref<AccountView> view); // signs in to another account, after asking the player
Task<> SignOutAsync();                     // signs out at once; the caller asks the player first
void ResetStatics();
} // namespace AccountFlows
