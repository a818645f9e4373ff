#pragma once

#include <functional>

class UiPopup;

// The pause menu: resume, settings, or leave the match. Leaving needs a confirmation if rewards would be lost.
namespace PausePopup {
// If the popup is already open, returns it unchanged and ignores the arguments.
UiPopup& Open(std::function<void()> leave, bool rewardsAtStake);
bool IsOpen();
void ResetStatics();
} // namespace PausePopup
