#pragma once

#include "engine/base/Task.h"

struct Picture;
class Window;

// The program's frame loop, and how the game ends it.
namespace Application {
// Frame after frame until someone quits; returns the exit code. Without a window nothing is shown: a server, a test.
int Run(Window* window = nullptr);
// The frame under way is the last. The first call decides the exit code.
void Quit(int exitCode = 0);

// Frames a second, 60 unless told otherwise. With a fixed step (Clock::SetCaptureRate) they come as fast as they can.
float FrameRate();
void SetFrameRate(float framesPerSecond);

// What the player sees in the frame under way, at so many times its size. ImageFile keeps it.
Task<Picture> Capture(int times = 1);

void ResetStatics();
} // namespace Application
