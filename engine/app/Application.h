#pragma once

#include "engine/base/Task.h"

struct Picture;
class Window;

// The program's frame loop, and the function that ends the program.
namespace Application {
// Runs frame after frame until Quit is called, and returns the exit code. Without a window nothing is shown, as on a
// server or in a test.
int Run(Window* window = nullptr);
// Ends the program after the current frame. The first call decides the exit code.
void Quit(int exitCode = 0);

// The highest number of frames per second, 60 by default. With a fixed time step (Clock::SetCaptureRate), frames run as
// fast as they can.
float FrameRate();
void SetFrameRate(float framesPerSecond);

// Captures the current frame as the player sees it, enlarged by a whole factor. ImageFile can save it.
Task<Picture> Capture(int times = 1);

void ResetStatics();
} // namespace Application
