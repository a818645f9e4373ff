#pragma once

#include <functional>

class UiPopup;

// Asks once what others may know of the player. Who gives no answer said no.
namespace PrivacyConsentPopup {
UiPopup& Open(std::function<void()> done = {}); // done follows the answer, when the popup is gone
bool IsOpen();
void ResetStatics();
} // namespace PrivacyConsentPopup
