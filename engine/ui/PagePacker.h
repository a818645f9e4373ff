#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <vector>

// Finds room for rectangles on a square page. It remembers how high each column is filled, so what is
// taken stays taken until the page is cleared.
class PagePacker {
public:
    explicit PagePacker(int size) : filled(static_cast<std::size_t>(size)) {}

    // The lower left corner of a free place, the lowest one; none when the page is too full.
    std::optional<Int2> Place(Int2 size);
    void Clear() { filled.assign(filled.size(), 0); }

private:
    std::vector<int> filled;
};
