#pragma once

#include <string>

namespace StackTrace {
// Where this thread's latest exception was thrown, a line per call; empty where the platform can't tell.
std::string OfLastThrow();
} // namespace StackTrace
