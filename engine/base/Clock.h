#pragma once

#include <cstdint>

// The game's time. All game code reads it here and never asks the system's clock.
namespace Clock {
// Length of the frame and time since the start, in seconds. Both slow down and stop with the time scale.
float Delta();
double Time();
// Length of the frame and time since the start, unaffected by the time scale.
float UnscaledDelta();
double UnscaledTime();
// Seconds of real time since the start. Unlike the others, it also advances within a frame.
double RealTime();
std::int64_t Frame();

float Scale();
void SetScale(float scale);

// The calendar time, in seconds since 1970, UTC.
std::int64_t UtcSeconds();
std::int64_t UtcMilliseconds();

// Makes every frame last exactly 1 / rate seconds, however long it takes to draw. 0 returns to real time.
void SetCaptureRate(float framesPerSecond);
float CaptureRate();

// Starts the next frame. Called by the frame loop, or by tests that control the time.
void Advance();            // advances the time by real time, or by the capture rate
void Advance(float delta); // advances the time by this many unscaled seconds

// For tests: stops the calendar time at this moment; -1 lets it run again.
void FreezeUtc(std::int64_t milliseconds);
void ResetStatics();
} // namespace Clock
