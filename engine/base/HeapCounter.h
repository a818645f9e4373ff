#pragma once

#include <atomic>
#include <cstdint>

// Counts heap allocations. Off by default: a program that needs the count replaces operator new and calls Add there.
namespace HeapCounter {
inline std::atomic<std::int64_t> total{0};

inline void Add() { total.fetch_add(1, std::memory_order_relaxed); }
inline std::int64_t Total() { return total.load(std::memory_order_relaxed); }
} // namespace HeapCounter
