#pragma once

#include <cstdint>

// How many pieces of memory the program holds now. Whatever is left behind, an object, a picture or a listener, is at
// least one.
std::int64_t HeldPieces();
