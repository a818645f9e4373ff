#include "engine/render/TextureMips.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <glm/gtc/packing.hpp>
#include <gtest/gtest.h>

namespace {
std::span<const Color32> Pixels(const TextureMips::Level& level) {
    return {reinterpret_cast<const Color32*>(level.Bytes.data()), level.Bytes.size() / sizeof(Color32)};
}

TextureMips Made(const Texture& texture, bool asLight = false) {
    TextureMips mips;
    mips.Update(texture, asLight, 0, texture.Height());
    return mips;
}
} // namespace

TEST(TextureMips, AveragesDisplayColorsAsLight) {
    Texture checks("Checks", 2, 2);
    std::ranges::copy(
        std::array{Color32(255, 0, 9, 0), Color32(0, 255, 9, 100), Color32(0, 255, 9, 100), Color32(255, 0, 9, 200)},
        checks.Pixels().begin());
    // Half of white's light is the display colour 188, not 128.
    const Color32 asLight = Pixels(Made(checks, true).Levels()[0])[0];
    EXPECT_NEAR(asLight.R, 188, 1);
    EXPECT_EQ(asLight, Color32(asLight.R, asLight.R, 9, 100));
    EXPECT_EQ(Pixels(Made(checks, false).Levels()[0])[0], Color32(128, 128, 9, 100));

    Texture even("Even", 256, 2);
    for (int x = 0; x < 256; ++x) {
        const auto shade = static_cast<std::uint8_t>(x / 2 * 2);
        for (const int row : {0, 256}) even.Pixels()[static_cast<std::size_t>(x + row)] = Color32(shade, shade, shade);
    }
    const TextureMips kept = Made(even, true);
    for (std::size_t x = 0; x < 128; ++x) EXPECT_EQ(Pixels(kept.Levels()[0])[x].R, x * 2);
}

TEST(TextureMips, GoDownToOneTexelInEveryFormat) {
    Texture halves("Halves", 5, 3, {.Format = PixelFormat::RgbaHalf});
    std::ranges::fill(halves.Halves(), glm::packHalf1x16(7.5f));
    Texture bytes("Bytes", 1, 12, {.Format = PixelFormat::R8});
    for (std::size_t row = 0; row < 12; ++row) bytes.Bytes()[row] = static_cast<std::uint8_t>(row * 10);

    const TextureMips wide = Made(halves), tall = Made(bytes);
    ASSERT_EQ(wide.Levels().size(), 2u);
    EXPECT_EQ(wide.Levels()[0].Width, 2);
    EXPECT_EQ(wide.Levels()[0].Height, 1);
    EXPECT_EQ(wide.Levels()[1].Width, 1);
    for (const TextureMips::Level& level : wide.Levels())
        for (std::size_t at = 0; at < level.Bytes.size(); at += 2)
            EXPECT_EQ(level.Bytes[at] | level.Bytes[at + 1] << 8, glm::packHalf1x16(7.5f));
    ASSERT_EQ(tall.Levels().size(), 3u);
    EXPECT_EQ(tall.Levels()[0].Bytes, (std::vector<std::uint8_t>{5, 25, 45, 65, 85, 105}));
    // The mean of rows 0 to 7: the last of three rows has no partner.
    EXPECT_EQ(tall.Levels()[2].Bytes, std::vector<std::uint8_t>{35});
}

TEST(TextureMips, UpdateWhenSomeRowsChange) {
    Texture texture("Page", 32, 32, {.Format = PixelFormat::R8});
    for (std::size_t at = 0; at < texture.Bytes().size(); ++at)
        texture.Bytes()[at] = static_cast<std::uint8_t>(at * 7 + at / 32 * 13);
    TextureMips mips = Made(texture);
    for (const auto& [first, end] : {std::pair(5, 6), {9, 16}, {31, 32}, {0, 3}}) {
        for (int at = first * 32; at < end * 32; ++at) texture.Bytes()[static_cast<std::size_t>(at)] ^= 0xff;
        mips.Update(texture, false, first, end);
        const TextureMips anew = Made(texture);
        for (std::size_t level = 0; level < anew.Levels().size(); ++level)
            EXPECT_EQ(mips.Levels()[level].Bytes, anew.Levels()[level].Bytes) << "rows from " << first;
    }
}
