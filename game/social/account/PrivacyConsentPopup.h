#pragma once

#include <functional>

class UiPopup;

// Asks once whether the game may collect data about the player. Closing the popup without an answer means no.
namespace PrivacyConsentPopup {
UiPopup& Open(std::function<void()> done = {}); // `done` runs when the popup has closed
bool IsOpen();
void ResetStatics();
} // namespace PrivacyConsentPopup
