#pragma once

// Gives freed memory back to the system, which the allocator would keep for later. Takes some milliseconds: call it
// after much was freed, when no picture waits.
namespace FreedMemory {
void Return();
} // namespace FreedMemory
