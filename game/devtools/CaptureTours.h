#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

struct ModeDef;
struct Picture;

// Automated runs ("tours") that play the game, save screenshots and quit. The command line selects them.
namespace CaptureTours {
bool IsCaptureRun();   // with -norbleshot match.png or -modeshots folder
bool BeginsAtLaunch(); // the tour of the launch screen: -norbleshotboot
// Whether this run starts directly in a match: -modeshots, -frames, or -norbleshot without the name of a tour.
bool BeginsWithMatch();
// The mode of that match: -norbleshotmode race. Without the option, the first mode.
const ModeDef& ShotMode();
// Starts the tour selected on the command line, if there is one.
void StartAutoScreenshots();

// The file name of the nth picture: match.png, match_2.png, match_3.png and so on.
std::string NameOf(std::string path, int number);
// Takes a screenshot at `scale` times the size of the window. -norbleshotsuper overrides the scale.
Task<Picture> Take(int scale = 1);
Task<bool> Capture(std::string path, int number); // takes a screenshot and saves it
// Whether the option's value, a list such as "sumo,koth", contains the name. True if the option is missing.
bool IsListed(std::string_view option, std::string_view name);
} // namespace CaptureTours
