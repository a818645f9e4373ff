/*
 * Merges entries of the same name within a vector in two passes: the first moves later values
 * forward and marks their entries, the second closes the gaps.
 */
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

// Removes duplicate names: the last value wins, at the position of the first entry. Takes linear time.
template <class Value> void KeepLastOfEach(std::vector<std::pair<std::string, Value>>& entries) {
    // The keys are views into the entries' own names, so no name may move while the map is still
    // searched.
    std::unordered_map<std::string_view, std::size_t> places;
    std::vector<bool> isRepeated(entries.size());
    for (std::size_t index = 0; index < entries.size(); ++index) {
        const auto [first, isNew] = places.try_emplace(entries[index].first, index);
        if (isNew) continue;
        entries[first->second].second = std::move(entries[index].second);
        isRepeated[index] = true;
    }
    if (places.size() == entries.size()) return;
    std::size_t kept = 0;
    // Swapping keeps the order: a=1, b=2, a=3 becomes a=3, b=2.
    for (std::size_t index = 0; index < entries.size(); ++index)
        if (!isRepeated[index]) std::swap(entries[kept++], entries[index]);
    entries.resize(kept);
}
