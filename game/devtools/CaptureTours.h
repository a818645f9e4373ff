#pragma once

class GameBootstrap;
struct ModeDef;

// Runs that play by themselves, save pictures of what there is to see, and quit.
namespace CaptureTours {
bool IsCaptureRun(); // -norbleshot match.png
// The mode that such a run shows, or that the program begins with: -norbleshotmode race
const ModeDef& ShotMode();
// Begins the tour that the command line asks for, if it does.
void StartAutoScreenshots(GameBootstrap& director);
} // namespace CaptureTours
