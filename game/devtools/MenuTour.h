#pragma once

#include "engine/base/Task.h"

#include <string>

// Pictures of the menu: the home screen, the choice of modes, rewards that fly home, and the seats before a match.
// -norbleshotmenu
namespace MenuTour {
bool IsWanted();
Task<> Run(std::string path, float delay); // and quits
} // namespace MenuTour
