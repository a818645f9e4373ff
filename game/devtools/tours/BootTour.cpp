#include "engine/base/CommandLine.h"
#include "engine/ui/InputField.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/launch/BootScreen.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerNames.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/Loc.h"

namespace {
Task<> WaitFor(Ref<BootScreen> screen, BootStage stage) {
    co_await Tour::WaitFor("the launch screen", [=] { return !screen || screen->Stage() >= stage; });
}

// A name that is refused, one by chance, and in.
Task<> Introduce(Tour& tour, Ref<BootScreen> screen, int& shot) {
    co_await WaitFor(screen, BootStage::NamePick);
    co_await tour.Snap(1.3f, ++shot);
    const auto card = [&] { return screen ? screen->NamePicker() : nullptr; };
    if (card()) {
        card()->Field().SetText("ab");
        card()->Submit();
    }
    co_await tour.Snap(0.3f, ++shot);
    Loc::SetLanguage("en", false); // the card follows
    if (card()) card()->Field().SetText(PlayerNames::Random());
    co_await tour.Snap(1.2f, ++shot);
    if (card()) card()->Submit();
}

Task<> Photograph(Ref<BootScreen> screen) {
    Tour tour(*CommandLine::Value("-norbleshot"));
    const bool isNew = !GuestAccount::HasProfile();
    int shot = 0;
    co_await tour.Snap(1, ++shot);
    co_await tour.Snap(1.35f, ++shot);
    co_await WaitFor(screen, BootStage::Loading);
    co_await tour.Snap(0.7f, ++shot);
    if (isNew) co_await Introduce(tour, screen, shot);
    co_await WaitFor(screen, BootStage::Revealing);
    co_await tour.Snap(0.62f, ++shot);
    co_await Tour::WaitFor("the menu", [&] { return !screen; });
    co_await tour.Snap(2.2f, ++shot);
    if (isNew) {
        SettingsPopup::Open();
        co_await tour.Snap(1.2f, ++shot);
    }
    co_await RealSeconds(1);
    co_await tour.End();
}
} // namespace

Task<> Tours::Boot(BootScreen& screen) { return Photograph(screen); }
