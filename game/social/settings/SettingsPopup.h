#pragma once

#include "engine/base/Task.h"

#include <functional>

class MainMenu;
class UiPopup;
class UiTabs;

// The game's settings, in five tabs.
namespace SettingsPopup {
inline constexpr int PrivacyTab = 3;

UiPopup& Open(); // returns the popup that is already open, if any
bool IsOpen();
UiTabs* Tabs();                       // tabs of the latest popup; null when it is gone
Task<> Prepare(const MainMenu& menu); // loads the popup's icons and the fonts for all languages

// Called when the player has confirmed that all their data should be deleted.
extern std::function<void()> WipeRequested;
void ResetStatics();
} // namespace SettingsPopup
