#pragma once

#include <atomic>
#include <cstdint>

// How often memory was taken from the heap. Nobody counts by default: a program that wants to know replaces
// operator new and calls Add there.
namespace HeapCounter {
inline std::atomic<std::int64_t> total{0};

inline void Add() { total.fetch_add(1, std::memory_order_relaxed); }
inline std::int64_t Total() { return total.load(std::memory_order_relaxed); }
} // namespace HeapCounter
