#pragma once

#include <cstdint>

// Time as the game sees it. Nothing else in the game reads a clock.
namespace Clock {
// Seconds of the frame and since the start, slowed down or stopped by the time scale.
float Delta();
double Time();
// The same, whatever the time scale.
float UnscaledDelta();
double UnscaledTime();
// Seconds since the start as the wall counts them; it moves within a frame too.
double RealTime();
std::int64_t Frame();

float Scale();
void SetScale(float scale);

// Seconds since 1970, UTC.
std::int64_t UtcSeconds();
std::int64_t UtcMilliseconds();

// Every frame lasts exactly 1 / rate seconds, however long it takes to draw. 0 follows real time.
void SetCaptureRate(float framesPerSecond);
float CaptureRate();

// Opens the next frame. The frame loop calls it; so does a test that steps by hand.
void Advance();            // by real time, or by the capture rate
void Advance(float delta); // by this many unscaled seconds

// Tests: the calendar stands still at this moment until it is moved or released (-1).
void FreezeUtc(std::int64_t milliseconds);
void ResetStatics();
} // namespace Clock
