#pragma once

#include "engine/base/Task.h"

// Brings the game into touch with others: it starts the backend with what the game knows of its player.
namespace OnlineServices {
extern bool ForceOffline;  // asks no server
extern bool SimulateWorld; // pretended players, where no server answers
extern float MockSpeed;    // of theirs

// -api, -noapi, -offline, -mockworld, -mocklinks, -fastmock. Runs that take pictures stay among pretended players.
void ApplyCommandLine();

// Once in a run; done as soon as somebody answers, at the latest after eight seconds.
Task<> StartAsync();

void ResetStatics();
} // namespace OnlineServices
