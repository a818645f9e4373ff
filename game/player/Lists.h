#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string_view>

// Helpers for tables and for the lists in the profile.

// Returns the first row with this id, or null.
auto* FindById(auto& rows, std::string_view id) {
    const auto found = std::find_if(rows.begin(), rows.end(), [id](const auto& row) { return row.Id == id; });
    return found == rows.end() ? nullptr : &*found;
}

bool Holds(const auto& list, const auto& item) { return std::find(list.begin(), list.end(), item) != list.end(); }

// Adds two numbers and clamps the sum. It is calculated in 64 bits, so it can't overflow before it is clamped.
constexpr int ClampedSum(std::int64_t one, std::int64_t other, int low, int high) {
    return static_cast<int>(std::max<std::int64_t>(std::min<std::int64_t>(one + other, high), low));
}

// Adds to a counter from the profile. A damaged file may hold any number: a negative counter counts as 0, and the
// result stops at the largest int.
constexpr void CountUp(int& counter, int amount = 1) {
    counter = ClampedSum(std::max(counter, 0), amount, 0, std::numeric_limits<int>::max());
}
