/*
 * Follows the boot screen through its stages and takes pictures at set delays after each one.
 * Photograph leads and calls in Introduce for a player without a profile; both share one
 * Photographer, which numbers the pictures and collects the saves still running. With the name
 * picker shown there are eight pictures, otherwise fewer.
 */
#include "game/devtools/LaunchTour.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "game/devtools/CaptureTours.h"
#include "game/director/launch/BootScreen.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerNames.h"
#include "game/social/account/NamePickerPanel.h"

namespace {
struct Photographer {
    // Needs the option to be given with a value.
    std::string Path = *CommandLine::Value("-norbleshot");
    int Number = 0;
    std::vector<Task<bool>> Shots; // they are written while the game goes on

    Task<> Shoot(float delay) {
        co_await RealSeconds(delay);
        Shots.push_back(CaptureTours::Capture(Path, ++Number));
        co_await RealSeconds(0.05f); // until it is taken
    }
};

// Relies on the stages being declared in the order they are reached. It also ends when the screen
// is gone, so the tour cannot hang here.
Task<> WaitFor(Ref<BootScreen> screen, BootStage stage) {
    while (screen && screen->Stage() < stage) co_await NextFrame();
}

Task<> Introduce(Photographer& photographer, Ref<BootScreen> screen) {
    co_await WaitFor(screen, BootStage::NamePick);
    co_await photographer.Shoot(1.3f);
    const Ref<NamePickerPanel> picker = screen ? screen->NamePicker() : nullptr;
    if (!picker) co_return;
    picker->SetName("ab", false);
    picker->TrySubmit();
    co_await photographer.Shoot(0.3f);
    Loc::SetLanguage("en", false); // the card follows
    picker->SetName(PlayerNames::Random(), true);
    co_await photographer.Shoot(1.2f);
    picker->TrySubmit();
}

Task<> Photograph(Ref<BootScreen> screen) {
    Photographer photographer;
    // Asked before the first wait, so a profile made during the launch does not count.
    const bool isNew = !GuestAccount::HasProfile();
    co_await photographer.Shoot(1);
    co_await photographer.Shoot(1.35f);
    co_await WaitFor(screen, BootStage::Loading);
    co_await photographer.Shoot(0.7f);
    if (isNew) co_await Introduce(photographer, screen);
    co_await WaitFor(screen, BootStage::Revealing);
    co_await photographer.Shoot(0.62f);
    while (screen) co_await NextFrame();
    co_await photographer.Shoot(2.2f);
    bool saved = true;
    // The &= awaits every save even after a failure, so no file is cut off by quitting.
    for (const Task<bool>& shot : photographer.Shots) saved &= co_await shot;
    Application::Quit(saved ? 0 : 1);
}
} // namespace

bool LaunchTour::IsWanted() { return CaptureTours::IsCaptureRun() && CommandLine::Has("-norbleshotboot"); }

// It outlives the screen that it shows.
Task<> LaunchTour::Run(BootScreen& screen) { return Photograph(screen); }
