#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

class AccountView;

// What the buttons of the account popup set going. One at a time, whichever popup it came from; each tells with a toast
// how it went, and none of them fails. The popup may be gone by then.
namespace AccountFlows {
bool Busy();

Task<> LinkGoogleAsync();
Task<> LinkUsernameAsync(Ref<AccountView> view);
Task<> SignInAsync(Ref<AccountView> view); // into another account, after a question
Task<> SignOutAsync();                     // the player was asked before
void ResetStatics();
} // namespace AccountFlows
