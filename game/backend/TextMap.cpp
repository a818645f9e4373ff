/*
 * Keeps the entries in a plain vector and searches it from the front, so each lookup takes linear
 * time. Names stay unique because the constructor and SetAll run KeepLastOfEach and Set looks for
 * the name first.
 */
#include "game/backend/TextMap.h"

#include "game/backend/LastOfEach.h"

#include <algorithm>

TextMap::TextMap(std::vector<Entry> given) : entries(std::move(given)) { KeepLastOfEach(entries); }

const std::string* TextMap::Find(std::string_view key) const {
    const auto found = std::ranges::find(entries, key, &Entry::first);
    return found == entries.end() ? nullptr : &found->second;
}

std::string TextMap::Get(std::string_view key, std::string_view fallback) const {
    const std::string* found = Find(key);
    return found ? *found : std::string(fallback);
}

void TextMap::Set(std::string_view key, std::string value) {
    const auto found = std::ranges::find(entries, key, &Entry::first);
    if (found == entries.end())
        entries.emplace_back(key, std::move(value));
    else
        found->second = std::move(value);
}

void TextMap::SetAll(const TextMap& others) {
    // Appended entries come last, so their values win: {a=1, b=2} with {b=3, c=4} gives {a=1, b=3,
    // c=4}.
    entries.insert(entries.end(), others.begin(), others.end());
    KeepLastOfEach(entries);
}

void TextMap::Remove(std::string_view key) {
    std::erase_if(entries, [key](const Entry& entry) { return entry.first == key; });
}
