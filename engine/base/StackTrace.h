#pragma once

#include <string>
#include <string_view>

namespace StackTrace {
// Where this thread's latest exception was thrown; empty where the platform can't tell. These are the addresses' bytes:
// to find the names takes a third of a millisecond, and most exceptions are never shown.
std::string OfLastThrow();
std::string Names(std::string_view calls); // a line per call
} // namespace StackTrace
