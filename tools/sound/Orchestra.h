#pragma once

#include "tools/sound/Score.h"
#include "tools/sound/Wave.h"

#include <filesystem>

// Plays a score with the instruments of a General MIDI sound font. Left and right in turn; the last sound
// still rings when the first begins anew, so that it can go round for ever.
Wave Perform(const Score& score, const std::filesystem::path& soundFont);
