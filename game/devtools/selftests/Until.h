#pragma once

#include "engine/base/Task.h"

#include <functional>

// Waits until the condition holds, checking it ten times a second. Returns false after `seconds` of real time.
Task<bool> Until(std::function<bool()> condition, float seconds);
