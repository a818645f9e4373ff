#include "bench/support/BenchScreen.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <functional>

namespace {
double WallMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
} // namespace

BenchScreen::BenchScreen(benchmark::State& state, Drawn drawn) : state(state) {
    if (drawn == Drawn::No) {
        renderer = Renderer::CreateNull();
        return;
    }
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    window = Window::Open({.Title = "Bench", .Width = 1280, .Height = 720, .Hidden = true});
    if (window) renderer = Renderer::Create(*window);
    if (renderer)
        finish = reinterpret_cast<void (*)()>(window->GraphicsFunction("glFinish"));
    else
        state.SkipWithError("there is no OpenGL ES 3 here to draw with");
}

void BenchScreen::Frame(Shown shown) {
    Clock::Advance(1.0f / 60);
    MainThread::RunPosted();
    Scene::Step();
    Canvas::RebuildAll();
    std::vector<const CanvasMesh*> canvases;
    if (shown == Shown::Everything)
        for (const Canvas* canvas : Canvas::All()) canvases.push_back(&canvas->Mesh());
    if (shown != Shown::Nothing) Draw(canvases);
    Scene::EndFrame();
}

void BenchScreen::Draw(std::span<const CanvasMesh* const> canvases) {
    renderer->Draw(canvases);
    finish();
}

void BenchScreen::Time(const std::function<void()>& frame) {
    std::vector<double> frames;
    double least = 1e9; // shortest frame in wall clock time
    for (auto _ : state) {
        const double begin = CoreMilliseconds(), wall = WallMilliseconds();
        frame();
        least = std::min(least, WallMilliseconds() - wall);
        frames.push_back(CoreMilliseconds() - begin);
    }
    // The median processor time of all cores. It stays reliable when other programs use the machine too.
    const auto middle = frames.begin() + static_cast<std::ptrdiff_t>(frames.size() / 2);
    std::nth_element(frames.begin(), middle, frames.end());
    state.counters["core_ms"] = *middle;
    state.counters["least_ms"] = least;
}

double BenchScreen::CoreMilliseconds() { return static_cast<double>(std::clock()) * 1000 / CLOCKS_PER_SEC; }
