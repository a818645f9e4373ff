#pragma once

#include "engine/base/Event.h"

// Events that concern the whole program. Listeners run on the main thread. What they write on Paused and Quitting is on
// the disk before the program continues.
namespace Lifecycle {
// The program is out of sight: in a phone's background, or minimized. A phone may end it there without further notice.
inline Event<> Paused;
inline Event<> Resumed;
inline Event<> Quitting; // raised once when the program ends, while everything still exists
inline Event<> LowMemory;

bool IsPaused();

// These raise the events above. Called by the window layer, by the frame loop and by tests.
void Pause();
void Resume();
void Quit();
// Saves the settings, and blocks until all files and pictures are written.
void KeepFiles();
void ResetStatics();
} // namespace Lifecycle
