/*
 * Checks the smaller levels made from a texture against averages worked out by hand. Made passes a
 * texture's bytes, size and format to TextureMips::Make, and Pixels reads a level's bytes back as
 * colours. The full-size image is not among the levels, so index 0 is already half as wide and
 * high. The last test compares the levels of a cut-out with the same area in the levels of the
 * whole page.
 */
#include "engine/render/TextureMips.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <glm/gtc/packing.hpp>
#include <gtest/gtest.h>

namespace {
// The span points into the level and owns nothing, so the level must outlive it. A level made
// within an expression lasts until that expression ends.
std::span<const Color32> Pixels(const TextureMips::Level& level) {
    return {reinterpret_cast<const Color32*>(level.Bytes.data()), level.Bytes.size() / sizeof(Color32)};
}

std::vector<TextureMips::Level> Made(const Texture& texture, bool asLight = false) {
    return TextureMips::Make(texture.Bytes(), {texture.Width(), texture.Height()}, texture.Settings().Format, asLight);
}
} // namespace

TEST(TextureMips, AveragesDisplayColorsAsLight) {
    Texture checks("Checks", 2, 2);
    std::ranges::copy(
        std::array{Color32(255, 0, 9, 0), Color32(0, 255, 9, 100), Color32(0, 255, 9, 100), Color32(255, 0, 9, 200)},
        checks.Pixels().begin());
    // Half of white's light is the display colour 188, not 128.
    const Color32 asLight = Pixels(Made(checks, true)[0])[0];
    // Red is 255, 0, 0, 255 and green 0, 255, 255, 0, so both hold half the light and must match.
    // Alpha is averaged as a plain number in either mode: (0 + 100 + 100 + 200) / 4 = 100.
    EXPECT_NEAR(asLight.R, 188, 1);
    EXPECT_EQ(asLight, Color32(asLight.R, asLight.R, 9, 100));
    EXPECT_EQ(Pixels(Made(checks, false)[0])[0], Color32(128, 128, 9, 100));

    Texture even("Even", 256, 2);
    for (int x = 0; x < 256; ++x) {
        // Every even shade fills a block of two by two texels, so going to light and back must
        // return it unchanged.
        const auto shade = static_cast<std::uint8_t>(x / 2 * 2);
        for (const int row : {0, 256}) even.Pixels()[static_cast<std::size_t>(x + row)] = Color32(shade, shade, shade);
    }
    const auto kept = Made(even, true);
    for (std::size_t x = 0; x < 128; ++x) EXPECT_EQ(Pixels(kept[0])[x].R, x * 2);
}

TEST(TextureMips, GoDownToOneTexelInEveryFormat) {
    Texture halves("Halves", 5, 3, {.Format = PixelFormat::RgbaHalf});
    // 7.5 lies above 1, so a clamp to the display range would show.
    std::ranges::fill(halves.Halves(), glm::packHalf1x16(7.5f));
    Texture bytes("Bytes", 1, 12, {.Format = PixelFormat::R8});
    for (std::size_t row = 0; row < 12; ++row) bytes.Bytes()[row] = static_cast<std::uint8_t>(row * 10);

    const auto wide = Made(halves), tall = Made(bytes);
    // 5 x 3 halves to 2 x 1, rounding down, and then to 1 x 1. A side that has reached 1 stays
    // there.
    ASSERT_EQ(wide.size(), 2u);
    EXPECT_EQ(wide[0].Width, 2);
    EXPECT_EQ(wide[0].Height, 1);
    EXPECT_EQ(wide[1].Width, 1);
    for (const TextureMips::Level& level : wide)
        for (std::size_t at = 0; at < level.Bytes.size(); at += 2)
            EXPECT_EQ(level.Bytes[at] | level.Bytes[at + 1] << 8, glm::packHalf1x16(7.5f));
    ASSERT_EQ(tall.size(), 3u);
    // The first pair gives (0 + 10) / 2 = 5. The next level is 15, 55, 95, and the last one
    // averages 15 and 55 to 35.
    EXPECT_EQ(tall[0].Bytes, (std::vector<std::uint8_t>{5, 25, 45, 65, 85, 105}));
    EXPECT_EQ(tall[2].Bytes, std::vector<std::uint8_t>{35}); // rows 0 to 7: the last of three has no partner
}

TEST(TextureMips, OfAPartAreThoseOfItsPlaceInTheWhole) {
    constexpr int Side = 64;
    // Both are multiples of 8, so through three halvings no averaged block crosses the edge of the
    // part. At the third level the corner is (2, 5) and the size (3, 1).
    constexpr Int2 Corner(16, 40), Size(24, 8);
    Texture page("Page", Side, Side, {.Format = PixelFormat::R8});
    for (std::size_t at = 0; at < page.Bytes().size(); ++at)
        page.Bytes()[at] = static_cast<std::uint8_t>(at * 7 + at / Side * 13);
    const auto copy = [](std::span<const std::uint8_t> from, int width, Int2 corner, Int2 size) {
        std::vector<std::uint8_t> part;
        for (int y = corner.y; y < corner.y + size.y; ++y) {
            const auto row = from.begin() + y * width + corner.x;
            part.insert(part.end(), row, row + size.x);
        }
        return part;
    };
    const auto whole = Made(page);
    // The limit of 3 stops at 3 x 1; without it a further level of 1 x 1 would follow.
    const auto part = TextureMips::Make(copy(page.Bytes(), Side, Corner, Size), Size, PixelFormat::R8, false, 3);
    ASSERT_EQ(part.size(), 3u);
    for (int level = 0; level < 3; ++level)
        EXPECT_EQ(part[static_cast<std::size_t>(level)].Bytes,
                  copy(whole[static_cast<std::size_t>(level)].Bytes, Side >> (level + 1), Corner / (2 << level),
                       Size / (2 << level)))
            << level;
}
