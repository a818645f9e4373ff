#pragma once

#include "engine/app/Window.h"
#include "engine/render/Renderer.h"

#include <benchmark/benchmark.h>
#include <functional>

// A hidden picture of 1280 x 720 to time whole frames in. Where nothing can draw it, the benchmark skips itself.
class BenchScreen {
public:
    enum class Drawn { Yes, No };
    explicit BenchScreen(benchmark::State& state, Drawn drawn = Drawn::Yes);
    explicit operator bool() const { return renderer != nullptr; }

    enum class Shown { Everything, WithoutCanvases, Nothing };
    // The game goes on for a sixtieth of a second, and is drawn.
    void Frame(Shown shown = Shown::Everything);
    // Comes back when the picture is complete.
    void Draw(std::span<const CanvasMesh* const> canvases = {});
    const RenderCounters& Counters() const { return renderer->Counters(); }
    // Runs the benchmark and reports what a frame costs.
    void Time(const std::function<void()>& frame);

    // That all cores together have worked so far.
    static double CoreMilliseconds();

private:
    benchmark::State& state;
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    void (*finish)() = [] {};
};
