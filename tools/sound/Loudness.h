#pragma once

#include "tools/sound/Wave.h"

// Loudness as people perceive it, in LUFS: 0 is the loudest, and 10 less sounds half as loud.
namespace Loudness {
double Whole(const Wave& wave, int channels);
// The loudness of the loudest part of this length.
double Loudest(const Wave& wave, int channels, int milliseconds);
} // namespace Loudness
