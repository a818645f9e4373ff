#pragma once

#include "tools/sound/Score.h"
#include "tools/sound/Wave.h"

#include <filesystem>

// Plays a score with the instruments of a General MIDI sound font. Returns stereo sound: samples for left and right
// alternate. The last notes fade out over the beginning, so that the music can loop without a gap.
Wave Perform(const Score& score, const std::filesystem::path& soundFont);
