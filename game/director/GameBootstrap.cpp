/*
 * Keeps a single director alive and ties the launch to its life. AutoBoot creates it, the
 * constructor registers the first one as `instance`, and Start hands over to BootSequence or runs
 * the self-test instead. A surplus director destroys itself in Start, and Destroyed cleans up only
 * for the registered one.
 */
#include "game/director/GameBootstrap.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/core/PlayerController.h"
#include "game/director/BootSequence.h"
#include "game/director/MatchFlow.h"
#include "game/director/NetFlow.h"
#include "game/director/PrivacyFlow.h"
#include "game/online/NameFilter.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace {
GameBootstrap* instance = nullptr;

// Runs the name filter's self-test instead of the game.
void CheckNameFilter() {
    const std::vector<std::string> failures = NameFilter::SelfTest();
    Log::Info(
        fmt::format("[SelfTest] name filter: {}{}", failures.empty() ? "PASS" : "FAIL ", fmt::join(failures, " | ")));
    Application::Quit(failures.empty() ? 0 : 1);
}
} // namespace

// The order matters: `matches` needs `net`, and `privacy` needs `matches`. Members are initialized
// in the order of their declaration in the header, so keep that order there too.
GameBootstrap::GameBootstrap()
    : boot(std::make_unique<BootSequence>(*this)),
      net(std::make_unique<NetFlow>(*this)),
      matches(std::make_unique<MatchFlow>(*this, *net)),
      privacy(std::make_unique<PrivacyFlow>(*this, *matches)) {
    if (!instance) instance = this;
}
GameBootstrap::~GameBootstrap() = default;

GameBootstrap* GameBootstrap::Instance() { return instance; }

void GameBootstrap::AutoBoot() {
    if (!instance) SceneObject::Create("Quorbel").Add<GameBootstrap>();
}

void GameBootstrap::Start() {
    if (instance != this) return Object().Destroy(); // there can be only one director
    if (CommandLine::Has("-selftest")) return CheckNameFilter();
    boot->Begin();
}

void GameBootstrap::Destroyed() {
    if (instance != this) return;
    instance = nullptr;
    net->EndMatch();
    // A paused match leaves the clock at scale 0, which would outlast this director.
    Clock::SetScale(1);
}

void GameBootstrap::WipeAndRestart() { privacy->WipeAndRestart(); }
