/*
 * Measures what parts of the picture cost by drawing the same match scene repeatedly, with one
 * thing changed per benchmark. Frame opens the screen, sets a common starting point, builds the
 * scene and applies the change before it draws a few untimed frames and then the timed ones. The
 * FRAME lines at the end supply the changes, and Whole is the one to compare the others with.
 */
#include "bench/support/BenchScreen.h"
#include "engine/base/Statics.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "tests/support/IslandScene.h"

namespace {
// One frame of a match with eight norbles at 1280 x 720. To see what a render pass costs, compare the time without it.
void Frame(benchmark::State& state, void (*change)(IslandScene&)) {
    BenchScreen screen(state);
    if (!screen) return;
    // Set before the change is applied, so that FourSamples can override it while the other
    // variants stay comparable.
    RenderQuality::Current().Samples = 1;
    {
        // The inner block destroys the island before ResetAll runs. It also keeps the island alive
        // for the canvas pointer and the lambda below, which refer to it.
        IslandScene island;
        change(island);
        const CanvasMesh* canvases[] = {&island.Plate};
        const auto draw = [&] {
            island.Move(1.0f / 60);
            screen.Draw(canvases);
        };
        for (int frame = 0; frame < 3; ++frame) draw(); // let the shaders compile
        screen.Time(draw);
        state.counters["calls"] = screen.Counters().DrawCalls;
        state.counters["triangles"] = screen.Counters().Triangles;
    }
    Statics::ResetAll();
}

// Destroys one match after another until none is found, so it relies on Find no longer returning
// an object once Destroy was called. A name that matches nothing leaves the scene as it is.
void Hide(const char* name) {
    while (SceneObject* object = Scene::Find(name)) object->Destroy();
}

// The remaining arguments become the body of a lambda without captures, which converts to the
// function pointer that Frame takes. With no code given, as for Whole, the body does nothing. Real
// time is used so that waiting counts too, not just the work of this thread.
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
