/*
 * Times the scene's own overhead: running components that do very little, and building and
 * destroying many small objects.
 */
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

namespace {
// Writes the position and later reads the matrix, so that each frame has a new transform to work
// out. Five movers on one object add up to five steps per frame.
struct Mover : Component {
    void Update() override { Object().SetPosition(Object().Position() + Vec3(Clock::Delta(), 0, 0)); }
    void LateUpdate() override { benchmark::DoNotOptimize(Object().WorldMatrix()); }
};

// A frame with moving components, five on each object.
void Frame(benchmark::State& state) {
    SceneObject* object = nullptr;
    for (int index = 0; index < state.range(0); ++index) {
        // Index 0 creates the first object, so the pointer is set before it is used. 5000
        // components make 1000 objects.
        if (index % 5 == 0) object = &SceneObject::Create("Mover");
        object->Add<Mover>();
    }
    for (auto _ : state) {
        Clock::Advance(0.016f);
        Scene::Step();
        Scene::EndFrame();
    }
    Statics::ResetAll();
}
BENCHMARK(Frame)->Arg(0)->Arg(5000)->Unit(benchmark::kMicrosecond);

void BuildAndDestroy(benchmark::State& state) {
    for (auto _ : state) {
        SceneObject& page = SceneObject::Create("Page");
        for (int index = 0; index < state.range(0); ++index) SceneObject::Create("Row", &page).Add<Mover>();
        page.Destroy();
        // Inside the timed loop, so any clean-up done at the end of a frame counts as well.
        Scene::EndFrame();
    }
}
BENCHMARK(BuildAndDestroy)->Arg(5000)->Unit(benchmark::kMicrosecond);
} // namespace
