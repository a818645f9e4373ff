#include "engine/base/HeapCounter.h"

#include <cstdlib>
#include <new>

// Every test can ask what a frame took from the heap. The sanitizers keep their own.
#if !__has_feature(address_sanitizer)
void* operator new(std::size_t size) {
    HeapCounter::Add();
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
#endif
