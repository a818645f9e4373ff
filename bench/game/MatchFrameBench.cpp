// Whole frames of a match of Sumo, from the player's hands to the picture, and how long one waits for the first.
#include "engine/app/Application.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/MainThread.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/Files.h"
#include "engine/ui/Canvas.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/scene/RenderKit.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>

namespace {
double CoreMilliseconds() { return static_cast<double>(std::clock()) * 1000 / CLOCKS_PER_SEC; }
double WallMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Draws nothing without a window.
void Play(benchmark::State& state, const char* quality, bool isDrawn) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Files::Path folder = Files::TemporaryFolder() / "quorbel-bench";
    Files::SetPersistentFolder(folder);
    const auto window =
        isDrawn ? Window::Open({.Title = "Bench", .Width = 1280, .Height = 720, .Hidden = true}) : nullptr;
    const auto renderer = window ? Renderer::Create(*window) : isDrawn ? nullptr : Renderer::CreateNull();
    if (!renderer) {
        state.SkipWithError("there is no OpenGL ES 3 here to draw with");
        return;
    }
    const auto finish = window ? reinterpret_cast<void (*)()>(window->GraphicsFunction("glFinish")) : [] {};
    CommandLine::Set({"quorbel", "-quality", quality, "-autoplay"});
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
        renderer->Draw(canvases);
        finish();
        Scene::EndFrame();
        most.DrawCalls = std::max(most.DrawCalls, renderer->Counters().DrawCalls);
        most.TextureChanges = std::max(most.TextureChanges, renderer->Counters().TextureChanges);
    };
    const double start = CoreMilliseconds();
    GameBootstrap::AutoBoot();
    frame();
    state.counters["first_picture"] = CoreMilliseconds() - start;
    const GameBootstrap& director = *GameBootstrap::Instance();
    while (director.CurrentFlow() == GameBootstrap::Flow::Boot) frame();
    frame();
    state.counters["countdown"] = CoreMilliseconds() - start;

    while (director.Round()->PlayTime() < 0.5f) frame(); // everybody is still there
    std::vector<double> frames;
    double least = 1e9; // that passed on the clock
    for (auto _ : state) {
        const double begin = CoreMilliseconds(), wall = WallMilliseconds();
        frame();
        least = std::min(least, WallMilliseconds() - wall);
        frames.push_back(CoreMilliseconds() - begin);
    }
    // Of all cores together. Half of the frames took less: the figure to trust while others use this machine too.
    std::nth_element(frames.begin(), frames.begin() + static_cast<std::ptrdiff_t>(frames.size() / 2), frames.end());
    state.counters["core_ms"] = frames[frames.size() / 2];
    state.counters["least_ms"] = least;
    state.counters["calls"] = most.DrawCalls;
    state.counters["textures"] = most.TextureChanges;
    Statics::ResetAll();
    std::filesystem::remove_all(folder);
}

// The yardstick: a bare loop that covers the picture as often as a match does, with the ground or the sea, what lies
// over it, and its canvases.
void Layers(benchmark::State& state, int samples, float scale, bool effects) {
    constexpr int Count = 3;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const auto window = Window::Open({.Title = "Bench", .Width = 1280, .Height = 720, .Hidden = true});
    const auto renderer = window ? Renderer::Create(*window) : nullptr;
    if (!renderer) {
        state.SkipWithError("there is no OpenGL ES 3 here to draw with");
        return;
    }
    const auto finish = reinterpret_cast<void (*)()>(window->GraphicsFunction("glFinish"));
    RenderQuality::Current().Samples = samples;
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
    std::vector<double> frames;
    for (auto _ : state) {
        const double begin = CoreMilliseconds();
        renderer->Draw({});
        finish();
        frames.push_back(CoreMilliseconds() - begin);
    }
    std::nth_element(frames.begin(), frames.begin() + static_cast<std::ptrdiff_t>(frames.size() / 2), frames.end());
    state.counters["core_ms"] = frames[frames.size() / 2];
    Statics::ResetAll();
}

#define MATCH(name, ...)                                                                                               \
    BENCHMARK_CAPTURE(Play, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

MATCH(Low, "low", true);
MATCH(Medium, "medium", true);
MATCH(High, "high", true);
MATCH(WithoutPicture, "high", false);

#define LAYERS(name, ...)                                                                                              \
    BENCHMARK_CAPTURE(Layers, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

LAYERS(Low, 1, 0.75f, false);
LAYERS(High, 4, 1, true);
} // namespace
