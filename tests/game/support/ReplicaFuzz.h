#pragma once

#include <string>

enum class GameModeKind;

// Sends invalid states and events to a client's copy of a match while it runs: truncated ones, modified ones and random
// bytes. Takes a second, or QUORBEL_FUZZ_SECONDS. Returns a description of what broke, or an empty text. Run it with
// the sanitizers too.
std::string FuzzReplica(GameModeKind mode);
