// Whole frames of a match of Sumo, from the player's hands to the picture, and how long one waits for the first.
#include "bench/support/BenchScreen.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/MainThread.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/Files.h"
#include "engine/ui/Canvas.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/scene/RenderKit.h"

#include <filesystem>

namespace {
void Play(benchmark::State& state, const char* quality, BenchScreen::Drawn drawn) {
    const Files::Path folder = Files::TemporaryFolder() / "quorbel-bench";
    Files::SetPersistentFolder(folder);
    BenchScreen screen(state, drawn);
    if (!screen) return;
    CommandLine::Set({"quorbel", "-quality", quality, "-autoplay", "-norbleshotmode", "sumo"});
    Random::Seed(1);

    std::vector<const CanvasMesh*> canvases;
    RenderCounters most;
    const auto frame = [&] {
        Clock::Advance(1.0f / 60);
        MainThread::RunPosted();
        Scene::Step();
        Canvas::RebuildAll();
        canvases.clear();
        for (const Canvas* canvas : Canvas::All()) canvases.push_back(&canvas->Mesh());
        screen.Draw(canvases);
        Scene::EndFrame();
        most.DrawCalls = std::max(most.DrawCalls, screen.Counters().DrawCalls);
        most.TextureChanges = std::max(most.TextureChanges, screen.Counters().TextureChanges);
    };
    const double start = BenchScreen::CoreMilliseconds();
    GameBootstrap::AutoBoot();
    frame();
    state.counters["first_picture"] = BenchScreen::CoreMilliseconds() - start;
    const GameBootstrap& director = *GameBootstrap::Instance();
    while (director.CurrentFlow() == GameBootstrap::Flow::Boot) frame();
    frame();
    state.counters["countdown"] = BenchScreen::CoreMilliseconds() - start;

    while (director.Round()->PlayTime() < 0.5f) frame(); // everybody is still there
    screen.Time(frame);
    state.counters["calls"] = most.DrawCalls;
    state.counters["textures"] = most.TextureChanges;
    Statics::ResetAll();
    std::filesystem::remove_all(folder);
}

// The yardstick: a bare loop that covers the picture as often as a match does, with the ground or the sea, what lies
// over it, and its canvases.
void Layers(benchmark::State& state, float scale, bool effects) {
    constexpr int Count = 3;
    BenchScreen screen(state);
    if (!screen) return;
    RenderQuality::Current().Samples = 1;
    RenderQuality::Current().SmoothsEdges = effects;
    RenderQuality::Current().Scale = scale;
    RenderQuality::Current().PostProcessing = effects;
    SceneObject::Create("Camera").Add<Camera>();
    const auto look = RenderKit::CreateUnlit(Color::White.WithAlpha(0.5f));
    for (int layer = 0; layer < Count; ++layer) {
        SceneObject& object = SceneObject::Create("Layer");
        object.SetPosition({0, 0, 5});
        object.SetScale(20);
        object.Add<MeshRenderer>(RenderKit::UnitQuad(), look.get());
    }
    screen.Time([&] { screen.Draw(); });
    Statics::ResetAll();
}

#define MATCH(name, ...)                                                                                               \
    BENCHMARK_CAPTURE(Play, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

MATCH(Low, "low", BenchScreen::Drawn::Yes);
MATCH(Medium, "medium", BenchScreen::Drawn::Yes);
MATCH(High, "high", BenchScreen::Drawn::Yes);
MATCH(WithoutPicture, "high", BenchScreen::Drawn::No);

#define LAYERS(name, ...)                                                                                              \
    BENCHMARK_CAPTURE(Layers, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

LAYERS(Low, 0.75f, false);
LAYERS(High, 1, true);
} // namespace
