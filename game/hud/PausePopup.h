#pragma once

#include <functional>

class UiPopup;

// Go on, change the settings, or leave the match. Whoever has rewards to lose is asked once more.
namespace PausePopup {
// One that is open already keeps what it was opened with.
UiPopup& Open(std::function<void()> leave, bool rewardsAtStake);
bool IsOpen();
void ResetStatics();
} // namespace PausePopup
