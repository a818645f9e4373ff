#pragma once

#include <functional>

class UiPopup;
class UiTabs;

// Everything that the player can set, in five tabs.
namespace SettingsPopup {
inline constexpr int PrivacyTab = 3;

UiPopup& Open(); // or the one that is open
bool IsOpen();
UiTabs* Tabs(); // of the one that was opened last; none when it is gone

// The player wants everything about him deleted, and is sure.
extern std::function<void()> WipeRequested;
void ResetStatics();
} // namespace SettingsPopup
