#pragma once

#include "engine/base/Task.h"

class BootScreen;

// Photographs the launch screen from the splash to the game behind it. A new player types a name that is too short,
// then one that will do; "-keepprofile" lets one come back. Then it quits.
namespace LaunchTour {
bool IsWanted(); // -norbleshot launch.png -norbleshotboot
Task<> Run(BootScreen& screen);
} // namespace LaunchTour
