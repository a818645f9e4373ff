#pragma once

#include "engine/base/Task.h"

class Tour;

// A match over the net for tours that only watch it.
namespace NetMatchPictures {
Task<> AwaitMatch(float most); // seconds
// From the end of the countdown to the results, with so many pictures of the play at most.
Task<> Take(Tour& tour, int mostOfPlay);
} // namespace NetMatchPictures
