#pragma once

#include <algorithm>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Texts by name, in the order in which they came. A known name keeps its place.
//     TextMap data{{"mode", "sumo"}};
//     data.Set("state", "lobby");
class TextMap {
public:
    using Entry = std::pair<std::string, std::string>;

    TextMap() = default;
    TextMap(std::initializer_list<Entry> given) {
        for (const auto& [key, value] : given) Set(key, value);
    }

    const std::string* Find(std::string_view key) const {
        const auto found = std::ranges::find(entries, key, &Entry::first);
        return found == entries.end() ? nullptr : &found->second;
    }
    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    std::string Get(std::string_view key, std::string_view fallback = {}) const {
        const std::string* found = Find(key);
        return found ? *found : std::string(fallback);
    }

    void Set(std::string_view key, std::string value) {
        if (const std::string* found = Find(key))
            const_cast<std::string&>(*found) = std::move(value);
        else
            entries.emplace_back(key, std::move(value));
    }
    // Every entry of the other map over those that are here.
    void SetAll(const TextMap& others) {
        for (const auto& [key, value] : others.entries) Set(key, value);
    }
    void Remove(std::string_view key) {
        std::erase_if(entries, [key](const Entry& entry) { return entry.first == key; });
    }
    void Clear() { entries.clear(); }

    bool Empty() const { return entries.empty(); }
    std::size_t Size() const { return entries.size(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    bool operator==(const TextMap&) const = default;

private:
    std::vector<Entry> entries;
};
