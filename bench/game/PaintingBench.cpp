// Pictures that the game paints for itself while people wait for it. The first one of the game is due half a second
// after the start, the countdown two seconds later.
#include "game/look/ArenaTextures.h"
#include "game/look/FaceAtlas.h"
#include "game/look/ProceduralTextures.h"
#include "game/scene/EnvironmentTextures.h"

#include "engine/render/Sprite.h"

#include <array>
#include <benchmark/benchmark.h>

namespace {
constexpr std::array Rings{7.5f, 6.5f, 5.5f, 4.5f, 3.5f, 2.6f};

template <void (*Forget)(), class Paint> void Painting(benchmark::State& state, Paint paint) {
    for (auto _ : state) {
        Forget();
        paint();
    }
}

void PaintFaces(benchmark::State& state) {
    Painting<FaceAtlas::ResetStatics>(state, [] { FaceAtlas::Texture(); });
}
void PaintFloor(benchmark::State& state) {
    Painting<ArenaTextures::ResetStatics>(state, [] { ArenaTextures::FloorAlbedo(Rings); });
}
void PaintWall(benchmark::State& state) {
    Painting<ArenaTextures::ResetStatics>(state, [] { ArenaTextures::WallAlbedo(); });
}
void PaintEffectTextures(benchmark::State& state) {
    Painting<ProceduralTextures::ResetStatics>(state, [] {
        ProceduralTextures::SoftDisc();
        ProceduralTextures::Bubble();
        ProceduralTextures::Spark();
        ProceduralTextures::Puff();
        ProceduralTextures::Trail();
    });
}
void PaintCrown(benchmark::State& state) {
    Painting<ProceduralTextures::ResetStatics>(state, [] { ProceduralTextures::Crown(); });
}
void PaintEnvironment(benchmark::State& state) {
    for (auto _ : state) EnvironmentTextures::CreateEnvironment({-0.55f, 0.78f, -0.28f});
}
void PaintWaterNoise(benchmark::State& state) {
    for (auto _ : state) EnvironmentTextures::CreateWaterNoise();
}
BENCHMARK(PaintFaces)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PaintFloor)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PaintWall)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PaintEffectTextures)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PaintCrown)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PaintEnvironment)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PaintWaterNoise)->Unit(benchmark::kMillisecond)->UseRealTime();
} // namespace
