#pragma once

#include "engine/base/Task.h"

#include <functional>

class MainMenu;
class UiPopup;
class UiTabs;

// Everything that the player can set, in five tabs.
namespace SettingsPopup {
inline constexpr int PrivacyTab = 3;

UiPopup& Open(); // or the one that is open
bool IsOpen();
UiTabs* Tabs();                       // of the one that was opened last; none when it is gone
Task<> Prepare(const MainMenu& menu); // paints its pictograms and opens the languages' fonts before it opens

// The player wants everything about him deleted, and is sure.
extern std::function<void()> WipeRequested;
void ResetStatics();
} // namespace SettingsPopup
