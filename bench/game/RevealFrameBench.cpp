// Frames in which an egg bursts, to be held against those of the home screen below it.
#include "bench/support/BenchScreen.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/store/Files.h"
#include "engine/ui/Canvas.h"
#include "game/core/NorbleWorld.h"
#include "game/diagnostics/Performance.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"
#include "game/screens/reveals/HatchSequence.h"

#include <filesystem>

namespace {
// Builds the home screen from its parts instead of booting the game. Both benchmarks share this
// setup, so the difference between them comes from the egg.
void Show(benchmark::State& state, bool egg) {
    const Files::Path folder = Files::TemporaryFolder() / "quorbel-bench";
    // Set before the account is created, so that the benchmark's player is stored here and not
    // among the real saved games.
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
    Performance::SetSetting("low");
    GuestAccount::Create("Wobbles");
    LobbyStage& stage = LobbyStage::Create(director, world, camera);
    MainMenu& menu = MainMenu::Create(director);
    menu.Attach(stage);
    menu.Show(true);
    // Advances the game by a fixed sixtieth of a second, however long the frame really takes. The
    // canvases are rebuilt after the scene's step, so the picture shows the changes of the same
    // frame.
    const auto frame = [&] {
        Clock::Advance(1.0f / 60);
        stage.Tick(1.0f / 60);
        Scene::Step();
        Canvas::RebuildAll();
        // Collected again in each frame, since the set of canvases can change when the egg
        // appears.
        std::vector<const CanvasMesh*> meshes;
        for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
        screen.Draw(meshes);
        Scene::EndFrame();
    };
    // One second of game time for the home screen to settle.
    for (int number = 0; number < 60; ++number) frame();
    if (egg) {
        // The frames up to the burst are drawn but not timed, so the measurement begins right
        // after the frame that reaches this phase.
        HatchSequence& hatch = HatchSequence::Play(*NorbleCollection::HatchFree(NorbleClasses::FindEgg("legend")));
        while (hatch.CurrentPhase() != HatchSequence::Phase::Burst) frame();
    }
    screen.Time(frame);
    state.counters["calls"] = screen.Counters().DrawCalls;
    // The objects go first, while the statics they may use still exist. The folder goes last, when
    // nothing of the game is left to use it.
    Scene::Clear();
    Statics::ResetAll();
    std::filesystem::remove_all(folder);
}

#define FRAMES(name, egg)                                                                                              \
    BENCHMARK_CAPTURE(Show, name, egg)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60)

FRAMES(HomeScreen, false);
FRAMES(EggBursts, true);
} // namespace
