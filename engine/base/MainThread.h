#pragma once

#include <functional>

// Work from other threads that must end on the main one.
namespace MainThread {
// From any thread: runs before the next frame's updates.
void Post(std::function<void()> work);
// Runs what was posted. The frame loop calls it.
void RunPosted();
void ResetStatics();
} // namespace MainThread
