#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Maps names to texts and keeps the order of insertion. Setting an existing name keeps its position.
//     TextMap data{{"mode", "sumo"}};
//     data.Set("state", "lobby");
class TextMap {
public:
    using Entry = std::pair<std::string, std::string>;

    TextMap() = default;
    TextMap(std::initializer_list<Entry> given) : TextMap(std::vector<Entry>(given)) {}
    explicit TextMap(std::vector<Entry> given); // if a name occurs twice, the last value wins

    const std::string* Find(std::string_view key) const;
    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    std::string Get(std::string_view key, std::string_view fallback = {}) const;

    void Set(std::string_view key, std::string value);
    void SetAll(const TextMap& others);
    void Remove(std::string_view key);
    void Clear() { entries.clear(); }

    bool Empty() const { return entries.empty(); }
    std::size_t Size() const { return entries.size(); }
    std::vector<Entry>::const_iterator begin() const { return entries.begin(); }
    std::vector<Entry>::const_iterator end() const { return entries.end(); }
    bool operator==(const TextMap&) const = default;

private:
    std::vector<Entry> entries;
};
