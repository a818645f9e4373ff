#pragma once

#include "engine/base/Task.h"

#include <string>

class GameBootstrap;
struct ModeDef;

// Runs that play by themselves, save pictures of what there is to see, and quit.
namespace CaptureTours {
bool IsCaptureRun(); // -norbleshot match.png
// Without launch screen and menu: such a run, or one of a few frames.
bool BeginsWithMatch();
// The mode that it then begins with: -norbleshotmode race
const ModeDef& ShotMode();
// Begins the tour that the command line asks for, if it does.
void StartAutoScreenshots(GameBootstrap& director);
// Saves what the player sees: the first picture under that name, match.png, the second as match_2.png.
Task<bool> Capture(std::string path, int number);
} // namespace CaptureTours
