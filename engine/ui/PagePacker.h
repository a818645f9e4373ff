#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <vector>

// Finds free places for rectangles on a square texture page. It only remembers how high each column is filled, so space
// is never freed until the whole page is cleared.
class PagePacker {
public:
    explicit PagePacker(int size) : filled(static_cast<std::size_t>(size)) {}

    // The lower left corner of the lowest free place; none when the page is too full.
    std::optional<Int2> Place(Int2 size);
    void Clear() { filled.assign(filled.size(), 0); }

private:
    std::vector<int> filled;
};
