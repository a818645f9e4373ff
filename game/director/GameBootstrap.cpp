#include "game/director/GameBootstrap.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Match.h"
#include "game/core/PlayerController.h"
#include "game/director/BootSequence.h"
#include "game/director/MatchFlow.h"
#include "game/director/NetFlow.h"
#include "game/director/PrivacyFlow.h"
#include "game/hud/ScreenWipe.h"
#include "game/online/NameFilter.h"
#include "game/online/OnlineServices.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/ui/UiPopup.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace {
GameBootstrap* instance = nullptr;

// In place of the game.
void CheckNameFilter() {
    const std::vector<std::string> failures = NameFilter::SelfTest();
    Log::Info(
        fmt::format("[SelfTest] name filter: {}{}", failures.empty() ? "PASS" : "FAIL ", fmt::join(failures, " | ")));
    Application::Quit(failures.empty() ? 0 : 1);
}
} // namespace

GameBootstrap::GameBootstrap()
    : boot(std::make_unique<BootSequence>(*this)),
      matches(std::make_unique<MatchFlow>(*this)),
      net(std::make_unique<NetFlow>(*this)),
      privacy(std::make_unique<PrivacyFlow>(*this)) {
    if (!instance) instance = this;
}
GameBootstrap::~GameBootstrap() = default;

GameBootstrap* GameBootstrap::Instance() { return instance; }

void GameBootstrap::AutoBoot() {
    if (!instance) SceneObject::Create("Quorbel").Add<GameBootstrap>();
}

bool GameBootstrap::IsDedicatedServer() { return CommandLine::Has("-server"); }

void GameBootstrap::Start() {
    if (instance != this) return Object().Destroy(); // one is enough
    if (CommandLine::Has("-selftest")) return CheckNameFilter();
    boot->Begin();
}

void GameBootstrap::Destroyed() {
    if (instance != this) return;
    instance = nullptr;
    net->EndMatch();
    Clock::SetScale(1);
}

bool GameBootstrap::IsOnlineMatch() const {
    const Match* match = matches->Current();
    return match && match->Online;
}

bool GameBootstrap::AcceptsPeers() const { return IsDedicatedServer() || flow == Flow::Boot || flow == Flow::Menu; }

void GameBootstrap::WipeAndRestart() { privacy->WipeAndRestart(); }

RoundManager* GameBootstrap::Round() const {
    const Match* match = matches->Current();
    return match ? match->Round() : nullptr;
}

NorbleBody* GameBootstrap::Player() const {
    const Match* match = matches->Current();
    return match ? match->Player() : nullptr;
}

void GameBootstrap::Arrive(Flow place) {
    flow = place;
    OnlineServices::SetActivity(place == Flow::Match ? "match" : "menu"); // friends see it
    if (place == Flow::Menu) OnlineServices::ShowMotdOnce();
}

void GameBootstrap::Travel(Flow destination, std::function<void()> work, std::function<void()> after) {
    flow = Flow::Transition;
    UiPopups::CloseAll();
    NorbleReveal::CloseImmediate();
    hands->Cancel();
    struct Arrival { // also after work that threw
        GameBootstrap& Director;
        Flow Place;
        ~Arrival() { Director.Arrive(Place); }
    };
    ScreenWipe::Play(
        Object(),
        [this, destination, work = std::move(work)] {
            const Arrival arrival{*this, destination};
            work();
        },
        std::move(after));
}
