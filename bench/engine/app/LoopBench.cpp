#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "tests/support/IslandScene.h"

#include <benchmark/benchmark.h>

namespace {
constexpr int Frames = 1000;

struct Player final : Component {
    std::unique_ptr<IslandScene> Island;
    std::int64_t Last = Clock::Frame() + Frames;

    void Update() override {
        if (Island) Island->Move(Clock::Delta());
        if (Clock::Frame() >= Last) Application::Quit();
    }
};

// The whole main loop without a window: once with an empty scene, like an idle server, and once with a match of eight
// norbles, whose draw calls are prepared and counted but not sent to a graphics card. "items_per_second" are frames.
void Loop(benchmark::State& state, bool island) {
    RenderCounters counters;
    for (auto _ : state) {
        const auto renderer = island ? Renderer::CreateNull() : nullptr;
        Clock::SetCaptureRate(60);
        state.PauseTiming();
        Player& player = SceneObject::Create("Player").Add<Player>();
        if (island) player.Island = std::make_unique<IslandScene>();
        state.ResumeTiming();
        Application::Run();
        if (renderer) counters = renderer->Counters();
        Statics::ResetAll();
    }
    state.SetItemsProcessed(state.iterations() * Frames);
    state.counters["draw_calls"] = counters.DrawCalls;
    state.counters["texture_changes"] = counters.TextureChanges;
    state.counters["allocations"] = static_cast<double>(counters.HeapAllocations);
}
BENCHMARK_CAPTURE(Loop, empty, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Loop, island, true)->Unit(benchmark::kMillisecond);
} // namespace
