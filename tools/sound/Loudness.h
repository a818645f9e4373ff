#pragma once

#include "tools/sound/Wave.h"

// Loudness as people hear it, in LUFS: 0 is as loud as it gets, 10 less is half as loud.
namespace Loudness {
double Whole(const Wave& wave, int channels);
// Of the loudest stretch that is this long.
double Loudest(const Wave& wave, int channels, int milliseconds);
} // namespace Loudness
