#include "engine/base/HeapCounter.h"

#include "tests/support/HeldMemory.h"

namespace {
std::atomic<std::int64_t> freed{0};

void CountFreed(const volatile void* memory) {
    if (memory) freed.fetch_add(1, std::memory_order_relaxed);
}
} // namespace

std::int64_t HeldPieces() { return HeapCounter::Total() - freed; }

// Reports every allocation of the test programs to HeapCounter.
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>

// The address sanitizer has its own operator new, which finds memory errors. So count through its hooks instead.
namespace {
const int installed = __sanitizer_install_malloc_and_free_hooks(
    [](const volatile void*, std::size_t) { HeapCounter::Add(); }, CountFreed);
} // namespace
#else
#include <cstdlib>
#include <new>

namespace {
void* Take(void* memory) {
    HeapCounter::Add();
    if (!memory) throw std::bad_alloc();
    return memory;
}
void Free(void* memory) {
    CountFreed(memory);
    std::free(memory);
}
} // namespace

// The array and nothrow forms of new and delete call these.
void* operator new(std::size_t size) { return Take(std::malloc(size > 0 ? size : 1)); }
void* operator new(std::size_t size, std::align_val_t alignment) {
    const auto step = static_cast<std::size_t>(alignment);
    return Take(std::aligned_alloc(step, (size + step - 1) / step * step));
}
void operator delete(void* memory) noexcept { Free(memory); }
void operator delete(void* memory, std::size_t) noexcept { Free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { Free(memory); }
void operator delete(void* memory, std::size_t, std::align_val_t) noexcept { Free(memory); }
#endif
