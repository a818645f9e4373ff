/*
 * Converts sRGB colours to linear light and packs them into half floats. Alpha is a share rather
 * than a colour, so it skips the curve.
 */
#include "engine/render/Light.h"

#include <array>
#include <cmath>
#include <glm/gtc/packing.hpp>

float ToLight(float channel) {
    // Brighter than white stays unchanged, negative values become 0, and the rest follows the sRGB
    // curve: 0.5 gives about 0.214.
    if (channel > 1.0f) return channel;
    if (channel <= 0.04045f) return std::max(channel, 0.0f) / 12.92f;
    return std::pow((channel + 0.055f) / 1.055f, 2.4f);
}

Vec4 ToLight(Color color) { return {ToLight(color.R), ToLight(color.G), ToLight(color.B), color.A}; }

HalfColor ToHalf(Vec4 color) {
    return {glm::packHalf1x16(color.x), glm::packHalf1x16(color.y), glm::packHalf1x16(color.z),
            glm::packHalf1x16(color.w)};
}

HalfColor ToHalfLight(Color color) {
    // 0x3c00 is 1.0 as a half float. White is thus converted without computing three powers.
    constexpr HalfColor White{0x3c00, 0x3c00, 0x3c00, 0x3c00};
    return color == Color::White ? White : ToHalf(ToLight(color));
}

HalfColor ToHalfLight(Color32 color) {
    struct Table {
        std::array<std::uint16_t, 256> Light, Plain;
    };
    // Built once, at the first call; later colours need only four lookups.
    static const Table table = [] {
        Table made;
        for (std::size_t value = 0; value < 256; ++value) {
            const float share = static_cast<float>(value) / 255.0f;
            made.Light[value] = glm::packHalf1x16(ToLight(share));
            made.Plain[value] = glm::packHalf1x16(share);
        }
        return made;
    }();
    return {table.Light[color.R], table.Light[color.G], table.Light[color.B], table.Plain[color.A]};
}
