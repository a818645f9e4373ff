#include "tests/game/support/RunningGame.h"

#include "engine/base/CommandLine.h"
#include "engine/base/DeviceLocale.h"
#include "engine/base/Random.h"
#include "engine/store/Resources.h"
#include "tests/support/BuiltResources.h"

RunningGame::RunningGame(std::vector<std::string> options) : renderer(Renderer::CreateNull()) {
    options.insert(options.begin(), {"quorbel", "-nosound"});
    CommandLine::Set(std::move(options));
    Resources::SetFolder(BuiltResources);
    DeviceLocale::Set("en");
    Random::Seed(1);
    GameBootstrap::AutoBoot();
    while (Director().CurrentFlow() == GameBootstrap::Flow::Boot) Screen.Frame();
}

bool RunningGame::PlayUntil(RoundPhase phase, float most) {
    for (float passed = 0; passed < most; passed += TouchScreen::FrameTime) {
        if (Round().Phase() == phase) return true;
        Screen.Frame();
    }
    return false;
}
