// Times frames of the launch screen after all letters have landed, to compare them with frames of a match.
#include "bench/support/BenchScreen.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "game/director/launch/BootScreen.h"
#include "game/ui/UiRoot.h"
#include "game/ui/text/Loc.h"

namespace {
void LaunchScreen(benchmark::State& state) {
    BenchScreen screen(state);
    if (!screen) return;
    Random::Seed(1);
    Loc::EnsureLoaded();
    BootScreen::Create(UiRoot::Host(), "Deniz");
    for (int number = 0; number < 200; ++number) screen.Frame();
    screen.Time([&] { screen.Frame(); });
    state.counters["calls"] = screen.Counters().DrawCalls;
    state.counters["textures"] = screen.Counters().TextureChanges;
    Scene::Clear();
    Statics::ResetAll();
}
BENCHMARK(LaunchScreen)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);
} // namespace
