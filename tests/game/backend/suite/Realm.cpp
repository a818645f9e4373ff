/*
 * Runs a backend provider frame by frame: Start makes and initializes it, and Until repeats frames
 * until a condition holds.
 */
#include "tests/game/backend/suite/Realm.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Scene.h"

#include <chrono>

namespace {
constexpr std::chrono::seconds LongestWait{20};
}

void Realm::Start() {
    if (provider) provider->Shutdown();
    provider = MakeProvider();
    // Get runs frames that tick the provider, so the member must be set before this call.
    if (!Get(provider->InitializeAsync(Options()))) throw std::runtime_error("the backend declines");
}

bool Realm::Until(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + LongestWait;
    while (!condition()) {
        // The limit counts real time, so it also ends a wait in which the game's clock hardly
        // moves.
        if (std::chrono::steady_clock::now() > end) return false;
        Frame();
    }
    return true;
}

void Realm::Frame(float seconds) {
    Clock::Advance(seconds);
    MainThread::RunPosted();
    provider->Tick(seconds);
    Scene::Step();
    Scene::EndFrame();
}

BackendOptions Realm::Options() {
    BackendOptions options;
    options.DataPath = Files::PersistentFolder();
    options.LocalPlayerName = [] { return "Deniz"; };
    options.LocalPlayerLevel = [] { return PlayerLevel; };
    options.ConfigDefaults = {{"room_max_players", "8"}, {"motd_en", ""}};
    return options;
}
