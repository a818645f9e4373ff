/*
 * Rests each rectangle on top of the columns below it and raises them to its top.
 */
#include "engine/ui/PagePacker.h"

#include <algorithm>

std::optional<Int2> PagePacker::Place(Int2 size) {
    const int side = static_cast<int>(filled.size());
    Int2 best(0, side);
    for (int x = 0; x + size.x <= side; ++x) {
        const auto first = filled.begin() + x;
        const int y = *std::max_element(first, first + size.x);
        // Strictly lower, so ties go to the leftmost place.
        if (y < best.y) best = {x, y};
    }
    if (best.y + size.y > side) return std::nullopt;
    std::fill_n(filled.begin() + best.x, size.x, best.y + size.y);
    return best;
}
