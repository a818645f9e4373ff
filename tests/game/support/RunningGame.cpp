/*
 * Boots the game with fixed options, language and random seed, and steps it frame by frame through
 * the simulated touch screen. The constructor makes all settings before AutoBoot, so that the game
 * starts with them. Unless the test wants the launch itself, it then accepts the suggested name
 * and goes on until the launch screen is gone.
 */
#include "tests/game/support/RunningGame.h"

#include "engine/base/CommandLine.h"
#include "engine/base/DeviceLocale.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "engine/store/Resources.h"
#include "game/director/launch/BootScreen.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/ui/text/Loc.h"
#include "tests/support/BuiltResources.h"

namespace {
// Counts the object itself and everything below it, so a parent with two childless children gives
// 3.
int CountFrom(const SceneObject& object) {
    int count = 1;
    for (int child = 0; child < object.ChildCount(); ++child) count += CountFrom(object.Child(child));
    return count;
}
} // namespace

RunningGame::RunningGame(std::vector<std::string> options, Beginning beginning) : renderer(Renderer::CreateNull()) {
    // These go in front because the first argument of a command line is the program's own name.
    options.insert(options.begin(), {"quorbel", "-nosound"});
    if (beginning == Beginning::Match) options.emplace_back("-frames");
    if (beginning == Beginning::Menu) options.emplace_back("-noconsent"); // the consent question would interrupt tests
    CommandLine::Set(std::move(options));
    Resources::SetFolder(BuiltResources);
    DeviceLocale::Set("en");
    Loc::ResetStatics(); // another test of this process may have loaded the texts in the device's language
    Random::Seed(1);
    GameBootstrap::AutoBoot();
    Screen.Frame();
    if (beginning == Beginning::Launch) return;
    // Both must be over, since the launch screen can still exist after the flow has left Boot.
    while (Director().CurrentFlow() == GameBootstrap::Flow::Boot || Launch()) {
        Screen.Frame();
        // Nobody taps here, so the name is submitted in each frame until the launch moves on to
        // another stage.
        if (BootScreen* launch = Launch(); launch && launch->Stage() == BootStage::NamePick)
            launch->NamePicker()->TrySubmit();
    }
}

BootScreen* RunningGame::Launch() {
    const SceneObject* canvas = Scene::Find("Quorbel/BootCanvas");
    return canvas ? canvas->Get<BootScreen>() : nullptr;
}

int RunningGame::CountObjects() {
    int count = 0;
    for (const auto& root : Scene::Roots()) count += CountFrom(*root);
    return count;
}

bool RunningGame::PlayUntil(RoundPhase phase, float most) {
    return RunUntil([&] { return Round().Phase() == phase; }, most);
}

bool RunningGame::RunUntil(const std::function<bool()>& condition, float most) {
    // Counts simulated seconds, so a slow computer does not cause a timeout. The condition is
    // checked before each frame, and one that already holds costs no frame.
    for (float passed = 0; passed < most; passed += TouchScreen::FrameTime) {
        if (condition()) return true;
        Screen.Frame();
    }
    return false;
}
