/*
 * Checks the condition before the first frame and again after the last, so one that already holds
 * runs no frame.
 */
#include "tests/support/WaitFor.h"

#include <chrono>
#include <thread>

bool WaitFor(const std::function<bool()>& condition, const std::function<void()>& frame, int mostFrames) {
    for (int frames = 0; !condition(); ++frames) {
        if (frames == mostFrames) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(500));
        frame();
    }
    return true;
}
