// Frames of the island behind the menu, without what lies over it, to be held against those of a match.
#include "bench/support/BenchScreen.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/store/Files.h"
#include "game/core/NorbleWorld.h"
#include "game/diagnostics/Performance.h"
#include "game/menu/LobbyStage.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"

#include <filesystem>

namespace {
void Stand(benchmark::State& state, const char* quality) {
    const Files::Path folder = Files::TemporaryFolder() / "quorbel-bench";
    Files::SetPersistentFolder(folder);
    BenchScreen screen(state);
    if (!screen) return;
    Random::Seed(1);
    NorbleWorld world;
    SceneObject& director = SceneObject::Create("Director");
    GameCamera& camera = GameCamera::Create();
    SceneEnvironment::Create(&director, camera.View());
    FxKit::Init(director);
    Performance::Init(director);
    Performance::SetSetting(quality);
    LobbyStage& stage = LobbyStage::Create(director, world, camera);
    const auto frame = [&] {
        Clock::Advance(1.0f / 60);
        stage.Tick(1.0f / 60);
        Scene::Step();
        screen.Draw();
        Scene::EndFrame();
    };
    for (int number = 0; number < 60; ++number) frame();
    screen.Time(frame);
    state.counters["calls"] = screen.Counters().DrawCalls;
    state.counters["textures"] = screen.Counters().TextureChanges;
    state.counters["allocations"] = static_cast<double>(screen.Counters().HeapAllocations);
    Scene::Clear();
    Statics::ResetAll();
    std::filesystem::remove_all(folder);
}

#define LOBBY(name, ...)                                                                                               \
    BENCHMARK_CAPTURE(Stand, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

LOBBY(LobbyLow, "low");
LOBBY(LobbyMedium, "medium");
LOBBY(LobbyHigh, "high");
} // namespace
