#pragma once

#include "engine/base/Task.h"

class Tour;

// Screenshots of a network match, for tours that only watch it.
namespace NetMatchPictures {
Task<> AwaitMatch(float most); // waits at most this many seconds
// Takes screenshots from the end of the countdown to the results, at most `mostOfPlay` of them during play.
Task<> Take(Tour& tour, int mostOfPlay);
} // namespace NetMatchPictures
