#pragma once

class GameBootstrap;
struct ModeDef;

// Runs that play by themselves, save pictures of what there is to see, and quit.
namespace CaptureTours {
bool IsCaptureRun(); // -norbleshot match.png
// Nobody is there to press a button: such a run, or one of a few frames.
bool BeginsWithMatch();
// The mode that it then begins with: -norbleshotmode race
const ModeDef& ShotMode();
// Begins the tour that the command line asks for, if it does.
void StartAutoScreenshots(GameBootstrap& director);
} // namespace CaptureTours
