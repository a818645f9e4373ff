/*
 * Shrinks a texture step by step, each level being made from the one before. Make picks the two
 * source rows for a new row, and ShrinkRow mixes them with the mean that suits the format: plain
 * bytes, half floats, or colours converted to light and back through a table.
 */
#include "engine/render/TextureMips.h"

#include "engine/render/Light.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/gtc/packing.hpp>

namespace {
// Tables to convert display colours to light and back. Light has 16 bits, of which 12 are enough on the way back.
struct LightTable {
    std::array<std::uint16_t, 256> ToLight;
    std::array<std::uint8_t, 4096> ToDisplay;

    LightTable() {
        for (std::size_t value = 0; value < ToLight.size(); ++value)
            ToLight[value] =
                static_cast<std::uint16_t>(std::lround(::ToLight(static_cast<float>(value) / 255) * 65535));
        // Light only rises, so shown never has to step back and one pass fills the table. It moves
        // on once the middle of the light step lies above the border between two display values.
        std::size_t shown = 0;
        for (std::size_t light = 0; light < ToDisplay.size(); ++light) {
            while (shown < 255
                   && ::ToLight((static_cast<float>(shown) + 0.5f) / 255) * 4096 < static_cast<float>(light) + 0.5f)
                ++shown;
            ToDisplay[light] = static_cast<std::uint8_t>(shown);
        }
    }
};

// Adding 2 rounds to the nearest value: 0, 0, 1, 1 gives 4 / 4 = 1, but 0, 0, 0, 1 gives 3 / 4 =
// 0.
std::uint8_t Mean(std::uint8_t a, std::uint8_t b, std::uint8_t c, std::uint8_t d) {
    return static_cast<std::uint8_t>((a + b + c + d + 2) / 4);
}

std::uint16_t MeanOfHalves(std::uint16_t a, std::uint16_t b, std::uint16_t c, std::uint16_t d) {
    return glm::packHalf1x16(
        (glm::unpackHalf1x16(a) + glm::unpackHalf1x16(b) + glm::unpackHalf1x16(c) + glm::unpackHalf1x16(d)) / 4);
}

Color32 MeanAsLight(Color32 a, Color32 b, Color32 c, Color32 d) {
    // Built once, at the first call.
    static const LightTable table;
    const auto mean = [&](std::uint8_t Color32::* channel) {
        const int light = table.ToLight[a.*channel] + table.ToLight[b.*channel] + table.ToLight[c.*channel]
                          + table.ToLight[d.*channel];
        // Dividing by 64 takes the mean of four and drops 16 bits to 12 in one step. The largest
        // sum, 4 * 65535 = 262140, gives 4095, the table's last index.
        return table.ToDisplay[static_cast<std::size_t>(light) / 64];
    };
    // Alpha is a share, not a brightness, so it is averaged without conversion.
    return {mean(&Color32::R), mean(&Color32::G), mean(&Color32::B), Mean(a.A, b.A, c.A, d.A)};
}

// Makes a row of the next level from the two rows that it covers. Count is the number of values per texel. Levels that
// are a single texel wide keep their width.
template <int Count, class Value, class Mix>
void ShrinkRow(const std::uint8_t* lower, const std::uint8_t* upper, bool isColumn, TextureMips::Level& into, int row,
               Mix mix) {
    const auto* low = reinterpret_cast<const Value*>(lower);
    const auto* high = reinterpret_cast<const Value*>(upper);
    auto* out = reinterpret_cast<Value*>(into.Bytes.data()) + std::ptrdiff_t{row} * into.Width * Count;
    // In a single column there is no right neighbour, so each texel is counted twice. In wider
    // levels of odd width the last column is left out: 5 texels become 2, made from the first 4.
    const int next = isColumn ? 0 : Count;
    for (int x = 0; x < into.Width; ++x, low += 2 * Count, high += 2 * Count)
        for (int value = 0; value < Count; ++value)
            *out++ = mix(low[value], low[value + next], high[value], high[value + next]);
}
} // namespace

std::vector<TextureMips::Level> TextureMips::Make(std::span<const std::uint8_t> pixels, Int2 size, PixelFormat format,
                                                  bool asLight, int most) {
    std::vector<Level> levels;
    const std::uint8_t* from = pixels.data();
    // Each side halves until it reaches 1 and then stays: 8 x 2 becomes 4 x 1, 2 x 1 and 1 x 1. A
    // single texel gives no levels.
    while ((size.x > 1 || size.y > 1) && static_cast<int>(levels.size()) < most) {
        // These three describe the source level, so they must be taken before size is halved.
        const std::size_t stride = static_cast<std::size_t>(size.x) * PixelSize(format);
        const int lastRow = size.y - 1;
        const bool isColumn = size.x == 1;
        size = glm::max(size / 2, Int2(1));
        const std::size_t count = static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y);
        Level& level = levels.emplace_back(size.x, size.y, std::vector<std::uint8_t>(count * PixelSize(format)));
        for (int row = 0; row < size.y; ++row) {
            const std::uint8_t* low = from + static_cast<std::size_t>(row) * 2 * stride;
            // A source of one row has no upper row, so that row is used twice.
            const std::uint8_t* high = row * 2 < lastRow ? low + stride : low;
            if (format == PixelFormat::RgbaHalf)
                ShrinkRow<4, std::uint16_t>(low, high, isColumn, level, row, MeanOfHalves);
            else if (format == PixelFormat::R8)
                ShrinkRow<1, std::uint8_t>(low, high, isColumn, level, row, Mean);
            else if (asLight)
                ShrinkRow<1, Color32>(low, high, isColumn, level, row, MeanAsLight);
            else
                ShrinkRow<4, std::uint8_t>(low, high, isColumn, level, row, Mean);
        }
        // The pointer stays valid when levels grows, because moving a Level hands over its byte
        // buffer without copying it.
        from = level.Bytes.data();
    }
    return levels;
}
