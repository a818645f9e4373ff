#pragma once

#include "engine/base/Task.h"

#include <functional>

// Asks ten times a second; false when it does not come true in so many seconds of real time.
Task<bool> Until(std::function<bool()> condition, float seconds);
