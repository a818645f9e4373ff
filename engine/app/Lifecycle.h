#pragma once

#include "engine/base/Event.h"

// What befalls the program as a whole. Listeners run on the main thread. What they write when it is paused
// or quits is on the disk before anything else happens.
namespace Lifecycle {
// Out of sight: a phone's background, a minimised window. A phone may end the program there without another word.
inline Event<> Paused;
inline Event<> Resumed;
inline Event<> Quitting; // once, while everything still lives
inline Event<> LowMemory;

bool IsPaused();

// The window layer and the frame loop tell it, and so does a test.
void Pause();
void Resume();
void Quit();
// Saves settings and waits until files and pictures are written.
void KeepFiles();
void ResetStatics();
} // namespace Lifecycle
