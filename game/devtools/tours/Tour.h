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
    int Scale = 1;              // size of the pictures relative to the window; -norbleshotsuper overrides it
    std::string Folder() const; // folder of Path, created if needed; "." if Path has none
    std::string File() const;   // file name of the first picture, such as "tour.png"
    std::string Name() const;   // the file name without its ending, such as "tour"

    static GameBootstrap& Director();
    static MainMenu& Menu();

    // All Snap functions wait `after` seconds, take a screenshot and return two frames later. This one saves tour.png,
    // tour_2.png and so on.
    Task<> Snap(float after, int number);
    Task<> Snap(float after);                                  // like the above, with the next number
    Task<> SnapAs(float after, std::string_view content);      // saves "results_tour.png" if the content is "results"
    Task<> SnapCleanAs(float after, std::string_view content); // like SnapAs, but removes toasts first
    Task<> SnapNamed(float after, std::string_view content);   // saves "tour_results.png" if the content is "results"
    Task<> SnapFile(float after, std::string file);            // saves the screenshot under any path
    int ShotCount() const { return static_cast<int>(shots.size()); }
    // Waits until all pictures are saved, then quits. The exit code is 1 if one could not be saved.
    Task<> End();
    // Whether to also save sheet_tour.png, with small copies of all pictures: -norbleshotsheet.
    static bool WantsSheet();

    // Waits until the condition holds. After `most` seconds it logs `what` it waited for and returns false.
    static Task<bool> WaitFor(std::string what, std::function<bool()> condition, float most = 30);
    // Starts a match of this mode at once, whatever mode is selected in the menu.
    static void StartMatch(const ModeDef& mode);
    // Presses the play button and waits for the match.
    static Task<bool> EnterMatch();
    static Task<> PassCountdown(float most = 30);
    static Task<> ReachResults(float most = 200);
    static Task<> LeaveMatch(); // leaves the match and waits for the menu
    static void ThrowBotsOut(); // moves all bots out of the arena, which ends most matches

    // These close toasts, a page or popups, and wait until they have left the screen.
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
UiTabs* FirstTabs(const SceneObject* root); // the first row of tabs below this object; null if there is none
// The object with this name, however deep below root; finds active objects only.
SceneObject* FindDeep(SceneObject* root, std::string_view name);
// The object's path below root, such as "Frame/Tabs/Tab2".
std::string PathOf(const SceneObject& object, const SceneObject* root);
} // namespace TourHands
