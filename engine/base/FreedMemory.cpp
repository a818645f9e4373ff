/*
 * Picks the allocator's own call at compile time; without one, Return does nothing.
 */
#include "engine/base/FreedMemory.h"

#include <malloc.h>

void FreedMemory::Return() {
#if defined(__GLIBC__)
    malloc_trim(0);
#elif defined(M_PURGE)
    mallopt(M_PURGE, 0);
#endif
}
