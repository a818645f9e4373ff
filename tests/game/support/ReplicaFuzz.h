#pragma once

#include <string>

enum class GameModeKind;

// Feeds a client's copy of a mode with states and events that no honest host writes: torn ones, changed ones
// and plain noise. Play goes on in between. It runs for a second, or for QUORBEL_FUZZ_SECONDS.
// Returns what broke, or nothing. Run it with the sanitizers too.
std::string FuzzReplica(GameModeKind mode);
