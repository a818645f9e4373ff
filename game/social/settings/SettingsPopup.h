#pragma once

class UiPopup;

// Sound and vibration.
namespace SettingsPopup {
UiPopup& Open(); // or the one that is open
bool IsOpen();
void ResetStatics();
} // namespace SettingsPopup
