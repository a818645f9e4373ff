/*
 * Photographs the launch screen stage by stage until it is gone, then the menu. Photograph runs as
 * one coroutine and lets WaitFor hold back pictures until a stage is reached. For a player without
 * a profile it also passes through Introduce and ends with the settings and the name popup.
 */
#include "engine/base/CommandLine.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/launch/BootScreen.h"
#include "game/player/GuestAccount.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/social/account/NamePickerPopup.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/text/Loc.h"

namespace {
// Stages compare by order, so a stage that has already gone by ends the wait at once, as does a
// screen that no longer exists.
Task<> WaitFor(Ref<BootScreen> screen, BootStage stage) {
    co_await Tour::WaitFor("the launch screen", [=] { return !screen || screen->Stage() >= stage; });
}

// Enters a name that is too short, rolls a random one and confirms it.
Task<> Introduce(Tour& tour, Ref<BootScreen> screen) {
    co_await WaitFor(screen, BootStage::NamePick);
    co_await tour.Snap(1.3f);
    const Ref<NamePickerPanel> picker = screen ? screen->NamePicker() : nullptr;
    if (picker) {
        picker->SetName("ab", false);
        picker->TrySubmit();
    }
    co_await tour.Snap(0.3f);
    Loc::SetLanguage("en", false); // the name card switches language too
    if (picker) picker->Roll();
    co_await tour.Snap(1.2f);
    if (picker) picker->TrySubmit();
}

Task<> Photograph(Ref<BootScreen> screen) {
    Tour tour(*CommandLine::Value("-norbleshot"));
    // Read once before the name is picked, so that the steps after it still treat the player as
    // new.
    const bool isNew = !GuestAccount::HasProfile();
    co_await tour.Snap(1);
    co_await tour.Snap(1.35f);
    co_await WaitFor(screen, BootStage::Loading);
    co_await tour.Snap(0.7f);
    if (isNew) co_await Introduce(tour, screen);
    co_await WaitFor(screen, BootStage::Revealing);
    co_await tour.Snap(0.62f);
    co_await Tour::WaitFor("the menu", [&] { return !screen; });
    co_await tour.Snap(2.2f);
    if (isNew) {
        SettingsPopup::Open();
        co_await tour.Snap(1.2f);
        NamePickerPopup::Open(); // on top of the settings
        co_await tour.Snap(1.3f);
    }
    co_await RealSeconds(1);
    co_await tour.End();
}
} // namespace

Task<> Tours::Boot(BootScreen& screen) { return Photograph(screen); }
