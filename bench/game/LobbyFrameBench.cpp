// Times frames of the island behind the menu: alone (to compare them with a match), behind the home screen, and while
// an egg bursts.
#include "bench/support/BenchFolder.h"
#include "bench/support/BenchScreen.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleWorld.h"
#include "game/diagnostics/Performance.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"
#include "game/screens/reveals/HatchSequence.h"

namespace {
// Sets up the menu's island like the game does, without the rest of the game.
class Lobby {
public:
    // Seeding comes first, so that random choices during the setup are the same in each run. The
    // quality is chosen after Performance::Init and before the stage is created.
    explicit Lobby(const char* quality) {
        Random::Seed(1);
        GuestAccount::Create("Wobbles");
        GameCamera& camera = GameCamera::Create();
        SceneEnvironment::Create(&Director, camera.View());
        FxKit::Init(Director);
        Performance::Init(Director);
        Performance::SetSetting(quality);
        Stage = &LobbyStage::Create(Director, world, camera);
    }
    // Clears the scene while world still exists, since members are destroyed after this body and
    // the stage was given a reference to world.
    ~Lobby() { Scene::Clear(); }
    // A copy would clear the shared scene a second time when destroyed.
    Lobby(const Lobby&) = delete;
    Lobby& operator=(const Lobby&) = delete;

    void Frame(BenchScreen& screen, BenchScreen::Shown shown = BenchScreen::Shown::Everything) const {
        // The stage is moved on by hand, with a fixed step, before the picture is drawn.
        Stage->Tick(1.0f / 60);
        screen.Frame(shown);
    }

    SceneObject& Director = SceneObject::Create("Director");
    // Not owned here: the stage is gone once the destructor has cleared the scene.
    LobbyStage* Stage;

private:
    NorbleWorld world;
};

void Stand(benchmark::State& state, const char* quality) {
    BenchScreen screen(state);
    if (!screen) return;
    // Declared before the lobby, so it is destroyed after it and the folder outlasts everything
    // that runs in the lobby.
    const BenchFolder folder;
    const Lobby lobby(quality);
    const auto frame = [&] { lobby.Frame(screen, BenchScreen::Shown::WithoutCanvases); };
    // Sixty untimed frames, one second of the stage's time, let the start-up work pass.
    for (int number = 0; number < 60; ++number) frame();
    screen.Time(frame);
    state.counters["calls"] = screen.Counters().DrawCalls;
    state.counters["textures"] = screen.Counters().TextureChanges;
    state.counters["allocations"] = static_cast<double>(screen.Counters().HeapAllocations);
}

void ShowHome(benchmark::State& state, bool egg) {
    BenchScreen screen(state);
    if (!screen) return;
    const BenchFolder folder;
    // Fixed at low quality, so LobbyLow is the one to compare with; that one leaves out the
    // canvases.
    const Lobby lobby("low");
    MainMenu& menu = MainMenu::Create(lobby.Director);
    menu.Attach(*lobby.Stage);
    menu.Show(true);
    const auto frame = [&] { lobby.Frame(screen); };
    for (int number = 0; number < 60; ++number) frame();
    if (egg) {
        // Plays the hatching untimed until the egg bursts, so that the timed frames begin with the
        // burst. They number only 60, one second of the stage's time, to stay close to it.
        HatchSequence& hatch = HatchSequence::Play(*NorbleCollection::HatchFree(NorbleClasses::FindEgg("legend")));
        while (hatch.CurrentPhase() != HatchSequence::Phase::Burst) frame();
    }
    screen.Time(frame);
    state.counters["calls"] = screen.Counters().DrawCalls;
}

// The arguments after run are passed on to that function behind the state. Its name comes first in
// the result, as in Stand/LobbyLow.
#define LOBBY(name, frames, run, ...)                                                                                  \
    BENCHMARK_CAPTURE(run, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(frames)

LOBBY(LobbyLow, 120, Stand, "low");
LOBBY(LobbyMedium, 120, Stand, "medium");
LOBBY(LobbyHigh, 120, Stand, "high");
LOBBY(HomeScreen, 60, ShowHome, false);
LOBBY(EggBursts, 60, ShowHome, true);
} // namespace
