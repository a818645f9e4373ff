/*
 * Times the work that particles and trails do in a frame before anything is drawn. Both benchmarks
 * set up one object, then repeatedly advance the clock by 16 ms, update the effect and prepare it
 * for a camera.
 */
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

namespace {
// One frame of fluttering, spinning particles that are sorted by distance.
void Confetti(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    ParticleSystem& system = SceneObject::Create("Confetti").Add<ParticleSystem>(count);
    system.Gravity = 0.32f;
    system.Turbulence = {1.1f, 0.5f, 0.4f};
    system.Drag = {3.2f, 0.08f};
    system.Spin = {{-7, -5, -6}, {7, 5, 6}};
    system.ColorOverLife = ColorGradient({}, {{0, 1}, {0.85f, 1}, {1, 0}});
    system.SortsByDistance = true;
    // The sines spread the particles over a square 16 units wide, the same way in every run. The
    // huge lifetime keeps them alive, so the last pass handles as many as the first.
    for (int index = 0; index < count; ++index) {
        const float place = static_cast<float>(index);
        system.Emit({.Position = {std::sin(place) * 8, 5, std::cos(place * 1.7f) * 8}, .Lifetime = 1e9f});
    }
    for (auto _ : state) {
        Clock::Advance(0.016f);
        system.Update();
        system.Prepare({});
    }
    Statics::ResetAll();
}
BENCHMARK(Confetti)->Arg(0)->Arg(700)->Arg(2000)->Unit(benchmark::kMicrosecond);

void Trail(benchmark::State& state) {
    SceneObject& object = SceneObject::Create("Trail");
    TrailRenderer& trail = object.Add<TrailRenderer>();
    trail.CapVertices = 4;
    float time = 0;
    for (auto _ : state) {
        Clock::Advance(0.016f);
        time += 0.016f;
        // Circles with radius 3 at 5 radians a second, about 0.24 units per pass and 79 passes per
        // round, so the trail keeps getting new points.
        object.SetPosition({std::sin(time * 5) * 3, 0, std::cos(time * 5) * 3});
        trail.LateUpdate();
        trail.Prepare({.Position = {0, 12, -9}});
    }
    Statics::ResetAll();
}
BENCHMARK(Trail)->Unit(benchmark::kMicrosecond);
} // namespace
