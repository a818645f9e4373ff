#pragma once

#include <cstdint>

// How often the calling thread has taken memory from the heap. A test compares before and after.
namespace HeapCounter {
std::int64_t Allocations();
}
