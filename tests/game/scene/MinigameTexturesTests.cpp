/*
 * Examines painted textures pixel by pixel. Tiles are checked for seams by comparing the step
 * across their border with the steps inside them, and the pitch is checked for its size, its
 * markings and the reuse of its texture.
 */
#include "game/scene/MinigameTextures.h"

#include "engine/base/Statics.h"
#include "engine/render/Texture.h"

#include <gtest/gtest.h>

namespace {
// Pixels are stored row by row, so y counts whole rows.
Color32 At(const Texture& texture, int x, int y) {
    return texture.Pixels()[static_cast<std::size_t>(y * texture.Width() + x)];
}

// The mean difference in brightness and height between two rows or columns of pixels.
float Step(const Texture& texture, Int2 from, Int2 to, Int2 along) {
    int sum = 0;
    // The tiles are taken to be 512 pixels wide and high, here and in the loops of the test.
    for (int place = 0; place < 512; ++place) {
        const Color32 one = At(texture, from.x + along.x * place, from.y + along.y * place);
        const Color32 other = At(texture, to.x + along.x * place, to.y + along.y * place);
        sum += std::abs(one.G - other.G) + std::abs(one.A - other.A);
    }
    return static_cast<float>(sum) / 512;
}
} // namespace

TEST(MinigameTextures, RepeatsTilesWithoutASeam) {
    for (const Texture* texture : {&MinigameTextures::PaverAlbedo(), &MinigameTextures::SandAlbedo()}) {
        float widest = 0;
        for (int line = 0; line < 511; ++line)
            widest = std::max({widest, Step(*texture, {line, 0}, {line + 1, 0}, {0, 1}),
                               Step(*texture, {0, line}, {0, line + 1}, {1, 0})});
        EXPECT_LE(Step(*texture, {511, 0}, {0, 0}, {0, 1}), widest) << texture->Name();
        EXPECT_LE(Step(*texture, {0, 511}, {0, 0}, {1, 0}), widest) << texture->Name();
    }
    Statics::ResetAll();
}

TEST(MinigameTextures, RepaintsThePitchOnlyForAnotherSize) {
    const auto first = MinigameTextures::Pitch({8, 5}, {2, 1}, 1.5f);
    // The margin is added to the half sizes: 8 + 2 = 10 and 5 + 1 = 6, which makes 20 by 12. At
    // 1024 pixels of width, the height is 1024 * 12 / 20, or 614.
    EXPECT_EQ(first.Area, (Rect{-10, -6, 20, 12}));
    EXPECT_EQ(Int2(first.Albedo.Width(), first.Albedo.Height()), Int2(1024, 614));
    // The middle mark is white and the area beside it is grass. Lines end at the edge of the field.
    EXPECT_GT(At(first.Albedo, 512, 307).B, 200);
    // One unit is 51.2 pixels, so the margin of 1 puts the border line at row 51. Row 53 lies on
    // it and row 45 outside.
    EXPECT_LT(At(first.Albedo, 560, 320).B, 120);
    EXPECT_GT(At(first.Albedo, 512, 51 + 2).B, 200);
    EXPECT_LT(At(first.Albedo, 512, 51 - 6).B, 120);

    // This reference does not keep the texture alive, so it shows when the texture is destroyed.
    const Ref<Texture> albedo(first.Albedo);
    EXPECT_EQ(&MinigameTextures::Pitch({8, 5}, {2, 1}, 3).Albedo, albedo.Get());
    // Another margin repaints the pitch, with a height of 2 * (5 + 2) = 14. The old texture is
    // destroyed then, so first.Albedo must not be used from here on.
    EXPECT_EQ(MinigameTextures::Pitch({8, 5}, {2, 2}, 1.5f).Area.Height, 14);
    EXPECT_FALSE(albedo);
    Statics::ResetAll();
}
