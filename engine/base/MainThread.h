#pragma once

#include <functional>

// Lets other threads run code on the main thread.
namespace MainThread {
// Callable from any thread. The work runs on the main thread before the next frame's updates.
void Post(std::function<void()> work);
// Runs all posted work. Called by the frame loop.
void RunPosted();
void ResetStatics();
} // namespace MainThread
