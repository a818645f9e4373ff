#pragma once

#include <cstdint>

// The number of memory blocks that are allocated now. A leaked object, picture or listener adds at least one.
std::int64_t HeldPieces();
