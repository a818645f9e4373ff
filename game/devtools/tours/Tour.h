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

// A run that plays by itself: it walks through the game as a player would, saves pictures of what there is to see, and
// quits. Its seconds are those of the game, whatever the time scale.
class Tour {
public:
    explicit Tour(std::string path, float delay = 0);

    std::string Path;           // of the first picture
    float Delay = 0;            // seconds before it, where a tour leaves that open
    int Scale = 1;              // of the pictures, unless -norbleshotsuper says otherwise
    std::string Folder() const; // "." when the path names none; it is there
    std::string File() const;   // "tour.png"
    std::string Name() const;   // "tour"

    static GameBootstrap& Director();
    static MainMenu& Menu();

    // After so many seconds: tour.png, tour_2.png and so on. What follows comes two frames later.
    Task<> Snap(float after, int number);
    Task<> Snap(float after);                                  // the next one
    Task<> SnapAs(float after, std::string_view content);      // "results_tour.png"
    Task<> SnapCleanAs(float after, std::string_view content); // the same without toasts
    Task<> SnapPart(float after, std::string_view content);    // "tour_results.png"
    Task<> SnapFile(float after, std::string file);            // anywhere
    int ShotCount() const { return static_cast<int>(shots.size()); }
    // Quits when all pictures are saved; the exit code tells whether they are.
    Task<> End();
    // -norbleshotsheet: beside them sheet_tour.png shows them all.
    static bool WantsSheet();

    // False, and a line in the log, when it did not come true in time.
    static Task<bool> WaitFor(std::string what, std::function<bool()> condition, float most = 30);
    // From the menu into a match of that mode, whatever the player chose.
    static void StartMatch(const ModeDef& mode);
    // Presses play and waits for the match.
    static Task<bool> EnterMatch();
    static Task<> PassCountdown(float most = 30);
    static Task<> ReachResults(float most = 200);
    static Task<> LeaveMatch(); // until the menu is back
    static void ThrowBotsOut(); // which ends most matches

    // These let what goes leave the screen.
    static Task<> ClearToasts();
    static Task<> ClosePage(float pause = 0.6f);
    static Task<> ClosePopups(float pause = 0.5f);

    // Until a server or a pretended player has answered, whatever he says.
    template <class T> static Task<bool> Answer(Task<T> task) {
        return WaitFor("an answer", [task] { return task.Done(); });
    }

private:
    std::vector<Task<bool>> shots; // they are written while the game goes on
    ContactSheet sheet;
};

// What tours find and press.
namespace TourHands {
void ClickFooter(int index); // of the topmost popup; the last button when there are fewer
UiButton* FindButton(const SceneObject* root, std::string_view name);
UiTabs* FirstTabs(const SceneObject* root);                             // none without any
SceneObject* FindDeep(SceneObject* root, std::string_view name);        // active ones only
std::string PathOf(const SceneObject& object, const SceneObject* root); // "Frame/Tabs/Tab2"
} // namespace TourHands
