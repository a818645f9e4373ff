#pragma once

#include <functional>

class UiPopup;

// Asks once whether the game may collect data about the player. Closing the popup without an answer means no.
namespace PrivacyConsentPopup {
UiPopup& Open(std::function<void()> done = {}); // opens the popup; `done` runs when it has closed
bool IsOpen();
void ResetStatics();
} // namespace PrivacyConsentPopup
