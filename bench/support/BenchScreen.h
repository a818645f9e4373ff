#pragma once

#include "engine/app/Window.h"
#include "engine/render/Renderer.h"

#include <benchmark/benchmark.h>
#include <functional>

// A hidden window of 1280 x 720 for timing whole frames. Without a graphics driver, the benchmark is skipped.
class BenchScreen {
public:
    enum class Drawn { Yes, No };
    explicit BenchScreen(benchmark::State& state, Drawn drawn = Drawn::Yes);
    explicit operator bool() const { return renderer != nullptr; }

    enum class Shown { Everything, WithoutCanvases, Nothing };
    // Runs the game for 1/60 second and draws it.
    void Frame(Shown shown = Shown::Everything);
    // Returns when the graphics driver has finished the picture.
    void Draw(std::span<const CanvasMesh* const> canvases = {});
    const RenderCounters& Counters() const { return renderer->Counters(); }
    // Runs the benchmark and reports what a frame costs.
    void Time(const std::function<void()>& frame);

    // Processor time used so far, summed over all cores.
    static double CoreMilliseconds();

private:
    benchmark::State& state;
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    void (*finish)() = [] {};
};
