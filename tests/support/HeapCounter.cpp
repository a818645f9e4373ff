#include "tests/support/HeapCounter.h"

#include <cstdlib>
#include <new>

namespace {
thread_local std::int64_t allocations = 0;

void* Take(void* memory) {
    ++allocations;
    if (!memory) throw std::bad_alloc();
    return memory;
}
} // namespace

std::int64_t HeapCounter::Allocations() { return allocations; }

// The array forms call these.
void* operator new(std::size_t size) { return Take(std::malloc(size > 0 ? size : 1)); }
void* operator new(std::size_t size, std::align_val_t alignment) {
    const auto step = static_cast<std::size_t>(alignment);
    return Take(std::aligned_alloc(step, (size + step - 1) / step * step));
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t, std::align_val_t) noexcept { std::free(memory); }
