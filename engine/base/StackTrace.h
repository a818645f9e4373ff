#pragma once

#include <string>
#include <string_view>

namespace StackTrace {
// Call stack of this thread's latest exception, as the raw bytes of its addresses; empty where the platform can't tell.
// Names turns it into text. That takes a third of a millisecond, and most exceptions are never shown.
std::string OfLastThrow();
std::string Names(std::string_view calls); // the function names of a call stack, one line per call
} // namespace StackTrace
