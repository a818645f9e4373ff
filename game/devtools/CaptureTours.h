#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

struct ModeDef;
struct Picture;

// Runs that play by themselves, save pictures of what there is to see, and quit.
namespace CaptureTours {
bool IsCaptureRun();   // -norbleshot match.png, or -modeshots folder
bool BeginsAtLaunch(); // such a run that shows how one is greeted
// Without launch screen and menu: such a run that asks for no tour of them, or one of a few frames.
bool BeginsWithMatch();
// The mode that it then begins with: -norbleshotmode race
const ModeDef& ShotMode();
// Begins the tour that the command line asks for, if it does.
void StartAutoScreenshots();

// The first picture has the name that was asked for; match.png is followed by match_2.png.
std::string NameOf(std::string path, int number);
// What the player sees, at so many times the size of the screen unless -norbleshotsuper says otherwise.
Task<Picture> Take(int scale = 1);
Task<bool> Capture(std::string path, int number); // and saves it
// Whether a list such as "sumo,koth" names it. Without the option everything is wanted.
bool IsListed(std::string_view option, std::string_view name);
} // namespace CaptureTours
