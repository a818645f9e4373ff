// Times the pictures that the game paints at run time while players wait. The first frame is due half a second after
// the start, the countdown two seconds later. The CPU column adds up all threads.
#include "engine/render/Texture.h"
#include "game/look/ArenaTextures.h"
#include "game/look/FaceAtlas.h"
#include "game/look/ProceduralTextures.h"
#include "game/look/SkinPatterns.h"
#include "game/scene/EnvironmentTextures.h"
#include "game/scene/MinigameTextures.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/art/UiIcons.h"

#include <array>
#include <benchmark/benchmark.h>

namespace {
// Stands outside the table so that the lambda for the arena floor can use it without a capture,
// which a plain function pointer wouldn't allow.
constexpr std::array Rings{7.5f, 6.5f, 5.5f, 4.5f, 3.5f, 2.6f};

void PaintParticles() {
    ProceduralTextures::SoftDisc();
    ProceduralTextures::Bubble();
    ProceduralTextures::Spark();
    ProceduralTextures::Puff();
    ProceduralTextures::Trail();
}
void PaintIcons() {
    // Starts at 1 and so leaves out the value 0. Hourglass has to remain the last icon, or those
    // after it won't be painted.
    for (int icon = 1; icon <= static_cast<int>(UiIcon::Hourglass); ++icon) UiIcons::Get(static_cast<UiIcon>(icon));
}
void PaintSkins() {
    for (const CosmeticDef* skin : CosmeticCatalog::OfSlot(CosmeticSlot::Skin)) SkinPatterns::Get(*skin);
}

// Forget does nothing by default, so it can be called without a check. The painters that rely on
// this default call functions named Create, the others clear what their class keeps.
constexpr struct {
    const char* Name;
    void (*Paint)();
    void (*Forget)() = [] {};
} Painters[] = {
    {"Paint/Faces", [] { FaceAtlas::Texture(); }, FaceAtlas::ResetStatics},
    {"Paint/ArenaFloor", [] { ArenaTextures::FloorAlbedo(Rings); }, ArenaTextures::ResetStatics},
    {"Paint/ArenaWall", [] { ArenaTextures::WallAlbedo(); }, ArenaTextures::ResetStatics},
    {"Paint/Particles", PaintParticles, ProceduralTextures::ResetStatics},
    {"Paint/Crown", [] { ProceduralTextures::Crown(); }, ProceduralTextures::ResetStatics},
    {"Paint/Surroundings", [] { EnvironmentTextures::CreateEnvironment({-0.55f, 0.78f, -0.28f}); }},
    {"Paint/Waves", [] { EnvironmentTextures::CreateWaterNoise(); }},
    {"Paint/Pavers", [] { MinigameTextures::PaverAlbedo(); }, MinigameTextures::ResetStatics},
    {"Paint/Sand", [] { MinigameTextures::SandAlbedo(); }, MinigameTextures::ResetStatics},
    {"Paint/Pitch", [] { MinigameTextures::Pitch({8, 5}, {3.3f, 1.9f}, 1.6f); }, MinigameTextures::ResetStatics},
    {"Paint/AllIcons", PaintIcons, UiIcons::ResetStatics},
    {"Paint/AllSkins", PaintSkins, SkinPatterns::ResetStatics},
};

// Registers one benchmark per row while static variables are initialized, hence before main runs
// them. A new row in the table is enough to add one.
const bool registered = [] {
    // The benchmarks run long after this loop has ended. Capturing a reference is possible because
    // it refers to an element of the static table, not to a local copy.
    for (const auto& painter : Painters)
        benchmark::RegisterBenchmark(painter.Name,
                                     [&painter](benchmark::State& state) {
                                         for (auto _ : state) {
                                             // Without this, iterations after the first could get
                                             // the picture that was kept. The time for forgetting
                                             // is included in the result.
                                             painter.Forget();
                                             painter.Paint();
                                         }
                                     })
            ->Unit(benchmark::kMillisecond)
            ->MeasureProcessCPUTime()
            ->UseRealTime();
    // The value has no meaning of its own. It gives the variable something to hold, so that the
    // lambda runs.
    return true;
}();
} // namespace
