#include "engine/app/Window.h"
#include "engine/base/Statics.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "tests/support/IslandScene.h"

#include <benchmark/benchmark.h>
#include <cstdlib>
#include <ctime>

namespace {
// One frame of a match with eight creatures at 1280 x 720. What a pass costs is what its absence saves.
void Frame(benchmark::State& state, void (*change)(IslandScene&)) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const auto window = Window::Open({.Title = "Bench", .Width = 1280, .Height = 720, .Hidden = true});
    const auto renderer = window ? Renderer::Create(*window) : nullptr;
    if (!renderer) {
        state.SkipWithError("there is no OpenGL ES 3 here to draw with");
        return;
    }
    const auto finish = reinterpret_cast<void (*)()>(window->GraphicsFunction("glFinish"));
    RenderQuality::Current().Samples = 1;
    {
        IslandScene island;
        change(island);
        const CanvasMesh* canvases[] = {&island.Plate};
        const auto draw = [&] {
            island.Move(1.0f / 60);
            renderer->Draw(canvases);
            finish();
        };
        for (int frame = 0; frame < 3; ++frame) draw(); // shaders compile
        // Of all cores together, and of the quickest frame: the figure to trust while others use this machine too.
        double least = 1e9;
        for (auto _ : state) {
            const std::clock_t begin = std::clock();
            draw();
            least = std::min(least, static_cast<double>(std::clock() - begin) * 1000.0 / CLOCKS_PER_SEC);
        }
        state.counters["core_ms"] = least;
        state.counters["calls"] = renderer->Counters().DrawCalls;
        state.counters["triangles"] = renderer->Counters().Triangles;
    }
    Statics::ResetAll();
}

void Hide(const char* name) {
    while (SceneObject* object = Scene::Find(name)) object->Destroy();
}

#define FRAME(name, ...)                                                                                               \
    BENCHMARK_CAPTURE(Frame, name,                                                                                     \
                      [](IslandScene& island) {                                                                        \
                          (void)island;                                                                                \
                          __VA_ARGS__;                                                                                 \
                      })                                                                                               \
        ->Unit(benchmark::kMillisecond)                                                                                \
        ->UseRealTime()                                                                                                \
        ->Iterations(40)

FRAME(Whole, );
FRAME(FourSamples, RenderQuality::Current().Samples = 4);
FRAME(WithoutShadows, RenderQuality::Current().Shadows = ShadowKind::None);
FRAME(WithHardShadows, RenderQuality::Current().Shadows = ShadowKind::Hard);
FRAME(WithoutSea, Hide("Sea"));
FRAME(WithoutStone, Hide("Island"));
FRAME(WithoutDressing, Hide("Dressing"));
FRAME(WithoutCreatures, Hide("Creature"));
FRAME(WithoutCopy, island.View->CopiesPicture = false);
FRAME(WithoutBloom, island.Effects->Bloom.Active = false);
FRAME(WithoutEffects, RenderQuality::Current().PostProcessing = false);
FRAME(AtThreeQuarters, RenderQuality::Current().Scale = 0.75f);
} // namespace
