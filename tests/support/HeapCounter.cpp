#include "engine/base/HeapCounter.h"

#include <cstdlib>
#include <new>

// Lets HeapCounter count in the test programs. The array forms call these.
namespace {
void* Take(void* memory) {
    HeapCounter::Add();
    if (!memory) throw std::bad_alloc();
    return memory;
}
} // namespace

void* operator new(std::size_t size) { return Take(std::malloc(size > 0 ? size : 1)); }
void* operator new(std::size_t size, std::align_val_t alignment) {
    const auto step = static_cast<std::size_t>(alignment);
    return Take(std::aligned_alloc(step, (size + step - 1) / step * step));
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t, std::align_val_t) noexcept { std::free(memory); }
