#pragma once

#include "engine/base/Task.h"

#include <functional>

class MainMenu;
class UiPopup;
class UiTabs;

// The game's settings, in five tabs.
namespace SettingsPopup {
inline constexpr int PrivacyTab = 3;

UiPopup& Open(); // opens the settings, or returns the popup that is already open
bool IsOpen();
UiTabs* Tabs();                       // the tabs of the settings popup; null when it is gone
Task<> Prepare(const MainMenu& menu); // loads the popup's icons and the fonts for all languages

// Called when the player has confirmed that all their data should be deleted.
extern std::function<void()> WipeRequested;
void ResetStatics();
} // namespace SettingsPopup
