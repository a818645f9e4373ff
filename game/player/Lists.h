#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string_view>

// What tables and the profile's lists are asked again and again.

// The first row with this id, or none.
auto* FindById(auto& rows, std::string_view id) {
    const auto found = std::find_if(rows.begin(), rows.end(), [id](const auto& row) { return row.Id == id; });
    return found == rows.end() ? nullptr : &*found;
}

bool Holds(const auto& list, const auto& item) { return std::find(list.begin(), list.end(), item) != list.end(); }

// In 64 bits, so that no sum runs over before it is held within its bounds.
constexpr int ClampedSum(std::int64_t one, std::int64_t other, int low, int high) {
    return static_cast<int>(std::max<std::int64_t>(std::min<std::int64_t>(one + other, high), low));
}

// A damaged file may hold any number: below zero counts as none, and at the highest one it ends.
constexpr void CountUp(int& counter, int amount = 1) {
    counter = ClampedSum(std::max(counter, 0), amount, 0, std::numeric_limits<int>::max());
}
