// The island, the sea and the sky as a match shows them at 1280 x 720, on the lowest and on the highest quality.
// What a part costs is what its absence saves.
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/render/Drawable.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/SumoArena.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"

#include <benchmark/benchmark.h>
#include <cstdlib>
#include <ctime>

namespace {
void LowestQuality() {
    RenderQuality& quality = RenderQuality::Current();
    quality.Scale = 0.75f;
    quality.Samples = 1;
    quality.Shadows = ShadowKind::None;
    quality.PostProcessing = false;
}

void Hide(std::string_view name) {
    for (Drawable* drawable : std::vector(Drawable::All()))
        if (drawable->Object().Name() == name) drawable->SetEnabled(false);
}

// One of each kind, and drops around them.
void AddCreatures() {
    RenderQuality::Current().Samples = 1;
    for (int kind = 0; kind < NorbleStyle::KindCount; ++kind) {
        const float turn = Tau * static_cast<float>(kind) / NorbleStyle::KindCount;
        NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
        body.Setup("name.norble", false, NorbleStyle::Create(static_cast<NorbleMaterialKind>(kind), {1, 0.2f, 0.3f}));
        body.ResetAt((kind % 2 ? 5.4f : 3.1f) * Vec2(std::cos(turn), std::sin(turn)));
        body.Visual->Burst({1, 0}, 5);
    }
}

void Draw(benchmark::State& state, void (*change)()) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const auto window = Window::Open({.Title = "Bench", .Width = 1280, .Height = 720, .Hidden = true});
    const auto renderer = window ? Renderer::Create(*window) : nullptr;
    if (!renderer) {
        state.SkipWithError("there is no OpenGL ES 3 here to draw with");
        return;
    }
    const auto finish = reinterpret_cast<void (*)()>(window->GraphicsFunction("glFinish"));
    GameCamera& camera = GameCamera::Create();
    SceneEnvironment::Create(nullptr, camera.View());
    SceneObject::Create("Island").Add<SumoArena>();
    camera.FrameCircle({0, 0}, SumoArena::RingRadii[0], true);
    change();
    const auto draw = [&] {
        Clock::Advance(1.0f / 60);
        Scene::Step();
        renderer->Draw({});
        finish();
    };
    for (int frame = 0; frame < 25; ++frame) draw(); // shaders compile, shadows settle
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
    Scene::Clear();
    Statics::ResetAll();
}

constexpr struct {
    const char* Name;
    void (*Change)();
} Pictures[] = {
    {"Island/Low", LowestQuality},
    {"Island/High", [] {}},
    {"Island/OneSample", [] { RenderQuality::Current().Samples = 1; }},
    {"Island/OneSample/WithCreatures", AddCreatures},
    {"Island/OneSample/WithoutSea", [] { RenderQuality::Current().Samples = 1, Hide("Sea"); }},
    {"Island/OneSample/WithoutStone", [] { RenderQuality::Current().Samples = 1, Hide("Stone"); }},
    {"Island/OneSample/WithoutPlants", [] { RenderQuality::Current().Samples = 1, Hide("Props"); }},
    {"Island/OneSample/WithoutRocks",
     [] { RenderQuality::Current().Samples = 1, Hide("RimStones"), Hide("ShoreRocks"), Hide("Foam"); }},
    {"Island/OneSample/WithoutBloom",
     [] { RenderQuality::Current().Samples = 1, PostProcessing::Current()->Bloom.Active = false; }},
};

const bool registered = [] {
    for (const auto& picture : Pictures)
        benchmark::RegisterBenchmark(picture.Name, Draw, picture.Change)
            ->Unit(benchmark::kMillisecond)
            ->UseRealTime()
            ->Iterations(60);
    return true;
}();
} // namespace
