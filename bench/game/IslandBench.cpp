// Times the island, the sea and the sky of a match at 1280 x 720, on the lowest and the highest quality. To see what a
// part costs, compare the time without it.
#include "bench/support/BenchScreen.h"
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/render/Drawable.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"

namespace {
// Needs the environment to exist already, which is why Draw applies a change only after creating
// it. ApplyQuality comes last so that it sees the four new settings.
void LowestQuality() {
    RenderQuality& quality = RenderQuality::Current();
    quality.Scale = 0.75f;
    quality.Samples = 1;
    quality.Shadows = ShadowKind::None;
    quality.PostProcessing = false;
    SceneEnvironment::Instance()->ApplyQuality();
}

void Hide(std::string_view name) {
    // Goes through a copy of the list, because switching a drawable off may change the list
    // itself. All drawables with the name are switched off, and their objects stay in the scene.
    for (Drawable* drawable : std::vector(Drawable::All()))
        if (drawable->Object().Name() == name) drawable->SetEnabled(false);
}

// Adds one norble of each kind, with drops flying around them.
void AddCreatures() {
    // Matches Island/OneSample, so that the difference between the two is the creatures alone.
    RenderQuality::Current().Samples = 1;
    for (int kind = 0; kind < NorbleStyle::KindCount; ++kind) {
        // Spreads the kinds evenly over a full circle. Odd kinds stand at a distance of 5.4 and
        // even ones at 3.1, which leaves more room between neighbours; kind 0 is at (3.1, 0).
        const float turn = Tau * static_cast<float>(kind) / NorbleStyle::KindCount;
        NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
        // Setup gives the body its style first, before it is placed and its visual is used.
        body.Setup("name.norble", false, NorbleStyle::Create(static_cast<NorbleMaterialKind>(kind), {1, 0.2f, 0.3f}));
        body.ResetAt((kind % 2 ? 5.4f : 3.1f) * Vec2(std::cos(turn), std::sin(turn)));
        body.Visual->Burst({1, 0}, 5);
    }
}

void Draw(benchmark::State& state, void (*change)()) {
    BenchScreen screen(state);
    if (!screen) return;
    GameCamera& camera = GameCamera::Create();
    SceneEnvironment::Create(nullptr, camera.View());
    SceneObject::Create("Island").Add<SumoArena>();
    camera.FrameCircle({0, 0}, SumoArena::RingRadii[0], true);
    // Comes after the whole scene is built, since changes look up drawables by name, and before
    // the warm-up, so that its effects have settled as well.
    change();
    const auto draw = [&] {
        // A fixed step makes the animation the same on slow and fast machines. The 25 warm-up
        // frames cover about 0.4 seconds of the game.
        Clock::Advance(1.0f / 60);
        Scene::Step();
        screen.Draw();
    };
    for (int frame = 0; frame < 25; ++frame) draw(); // let the shaders compile and the shadows settle
    screen.Time(draw);
    state.counters["calls"] = screen.Counters().DrawCalls;
    state.counters["triangles"] = screen.Counters().Triangles;
    Scene::Clear();
    Statics::ResetAll();
}

// Lambdas without captures convert to the plain function pointer that Draw takes. Variants under
// OneSample should be compared with Island/OneSample, not with Island/High, which leaves the
// settings as they are.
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

// The variable exists for its initialiser, which runs before main and so registers the pictures
// before the benchmarks start. Registering by call allows names with slashes, taken from the
// table.
const bool registered = [] {
    for (const auto& picture : Pictures)
        benchmark::RegisterBenchmark(picture.Name, Draw, picture.Change)
            ->Unit(benchmark::kMillisecond)
            ->UseRealTime()
            ->Iterations(60);
    return true;
}();
} // namespace
