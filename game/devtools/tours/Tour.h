#pragma once

#include "engine/base/Task.h"
#include "game/devtools/tours/ContactSheet.h"

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class GameBootstrap;
class MainMenu;
class NorbleBody;
class SceneObject;
class UiButton;
class UiTabs;
struct ModeDef;

// An automated run that walks through the game like a player, saves screenshots and quits. All times are in seconds of
// unscaled game time.
class Tour {
public:
    explicit Tour(std::string path, float delay = 0);

    std::string Path;           // file of the first picture
    float Delay = 0;            // seconds before the first picture, in tours that use it
    int Scale = 1;              // of the pictures, relative to the window; -norbleshotsuper overrides it
    std::string Folder() const; // folder of Path, created if needed; "." if Path has none
    std::string File() const;   // "tour.png"
    std::string Name() const;   // "tour"

    static GameBootstrap& Director();
    static MainMenu& Menu();

    // Each Snap waits `after` seconds, takes a screenshot and returns two frames later. This one saves tour.png,
    // tour_2.png and so on.
    Task<> Snap(float after, int number);
    Task<> Snap(float after);                                  // the same, under the next number
    Task<> SnapAs(float after, std::string_view content);      // "results_tour.png"
    Task<> SnapCleanAs(float after, std::string_view content); // the same without toasts
    Task<> SnapPart(float after, std::string_view content);    // "tour_results.png"
    Task<> SnapFile(float after, std::string file);            // saves the screenshot to any path
    int ShotCount() const { return static_cast<int>(shots.size()); }
    // Waits until all pictures are saved, then quits. The exit code is 1 if one could not be saved.
    Task<> End();
    // -norbleshotsheet: also saves sheet_tour.png with small copies of all pictures.
    static bool WantsSheet();

    // Waits until the condition holds. After `most` seconds it logs `what` it waited for and returns false.
    static Task<bool> WaitFor(std::string what, std::function<bool()> condition, float most = 30);
    // Starts a match of this mode at once, whatever mode is selected in the menu.
    static void StartMatch(const ModeDef& mode);
    // Presses play and waits for the match.
    static Task<bool> EnterMatch();
    static Task<> PassCountdown(float most = 30);
    static Task<> ReachResults(float most = 200);
    static Task<> LeaveMatch(); // leaves and waits for the menu
    static void ThrowBotsOut(); // moves all bots out of the arena, which ends most matches

    // These also wait until the closed parts have left the screen.
    static Task<> ClearToasts();
    static Task<> ClosePage(float pause = 0.6f);
    static Task<> ClosePopups(float pause = 0.5f);

    // Waits until a request to a server or a simulated player is answered, whatever the answer.
    template <class T> static Task<bool> Answer(Task<T> task) {
        return WaitFor("an answer", [task] { return task.Done(); });
    }

private:
    std::vector<Task<bool>> shots; // pictures being saved in the background
    ContactSheet sheet;
};

// Finds and presses widgets for tours.
namespace TourHands {
void ClickFooter(int index); // presses a button in the footer of the topmost popup; the last one if there are fewer
UiButton* FindButton(const SceneObject* root, std::string_view name);
UiTabs* FirstTabs(const SceneObject* root);                             // null if there are none
SceneObject* FindDeep(SceneObject* root, std::string_view name);        // finds active objects only
std::string PathOf(const SceneObject& object, const SceneObject* root); // "Frame/Tabs/Tab2"
} // namespace TourHands
