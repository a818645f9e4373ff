#include "game/diagnostics/PerformanceMonitor.h"

#include "engine/base/Clock.h"
#include "game/diagnostics/Performance.h"

namespace {
constexpr float LongestFrame = 0.5f; // frames longer than this, in seconds, are ignored as one-time hitches
constexpr float SlowShare = 0.78f;   // a frame rate below this share of the target counts as slow
constexpr int SlowWindowsToStepDown = 2;
constexpr float PauseAfterStep = 4; // seconds without measuring after the quality was lowered
} // namespace

void PerformanceMonitor::Update() {
    const float frame = Clock::UnscaledDelta();
    if (warmup > 0) {
        warmup -= frame;
        return;
    }
    if (frame > LongestFrame) return;
    ++frames;
    seconds += frame;
    if (seconds < Window) return;
    const float rate = static_cast<float>(frames) / seconds;
    frames = 0;
    seconds = 0;
    const bool slow = rate < SlowShare * static_cast<float>(Performance::TargetFrameRate());
    slowWindows = slow ? slowWindows + 1 : 0;
    if (slowWindows < SlowWindowsToStepDown) return;
    slowWindows = 0;
    warmup = PauseAfterStep;
    Performance::StepDown(rate);
}
