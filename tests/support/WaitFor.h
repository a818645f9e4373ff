#pragma once

#include <functional>

// Runs frames until the condition holds, and returns false at the limit. Each frame leaves servers and other threads a
// moment to answer. The limit counts frames, not seconds, so that a busy machine gets the time it needs.
bool WaitFor(const std::function<bool()>& condition, const std::function<void()>& frame, int mostFrames = 20'000);
