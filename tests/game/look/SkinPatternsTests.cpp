/*
 * Checks the painted skin patterns from three sides: the pixels themselves, the way a point of the
 * body is mapped to them, and the material properties that select them. Get paints a pattern for a
 * cosmetic and keeps the result, and ResetStatics drops what was kept. The tests use this to tell
 * a repeatable painting from a remembered one.
 */
#include "game/look/SkinPatterns.h"

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

namespace {
// Pure red, green and blue keep the three colours of a skin apart in separate channels.
CosmeticDef Skin(std::string id, SkinPattern pattern) {
    return {.Id = std::move(id),
            .Slot = CosmeticSlot::Skin,
            .Pattern = pattern,
            .ColorA = {1, 0, 0},
            .ColorB = {0, 1, 0},
            .ColorC = {0, 0, 1}};
}
} // namespace

TEST(SkinPatterns, RandomLayoutDependsOnTheId) {
    const GameFolder game;
    for (const SkinPattern pattern :
         {SkinPattern::Stars, SkinPattern::Sprinkles, SkinPattern::Cow, SkinPattern::Disco}) {
        const std::string number = std::to_string(static_cast<int>(pattern));
        // The pixels are copied, because the kept pattern does not outlast ResetStatics below. The
        // second painting must then reach the same layout from the id alone.
        const std::vector<Color> first = SkinPatterns::Get(Skin("a" + number, pattern)).Pixels;
        EXPECT_NE(SkinPatterns::Get(Skin("b" + number, pattern)).Pixels, first) << number;
        SkinPatterns::ResetStatics();
        EXPECT_EQ(SkinPatterns::Get(Skin("a" + number, pattern)).Pixels, first) << number;
    }
}

TEST(SkinPatterns, RepeatsWithoutASeam) {
    const GameFolder game;
    for (int number = 1; number <= 13; ++number) {
        const auto pattern = static_cast<SkinPattern>(number);
        // Only patterns in Tile mode are compared here, as the check looks at both the left and
        // right and the bottom and top borders.
        if (SkinPatterns::ModeOf(pattern) != SkinPatterns::Mode::Tile || pattern == SkinPattern::Checker
            || pattern == SkinPattern::Disco)
            continue; // these patterns have hard edges everywhere
        const SkinPatterns::Painted& painted = SkinPatterns::Get(Skin("skin" + std::to_string(number), pattern));
        // Across the seam, columns and rows may differ no more than they do inside the pattern.
        const auto difference = [&](Int2 from, Int2 to, Int2 along) {
            // Sums the differences along a line of 256 pixels. Colours are weighted by alpha, so
            // the hidden colour of a clear pixel does not count.
            float sum = 0;
            for (int step = 0; step < 256; ++step) {
                const Int2 a = from + along * step, b = to + along * step;
                const Color &one = painted.Pixels[static_cast<std::size_t>(a.y * 256 + a.x)],
                            &other = painted.Pixels[static_cast<std::size_t>(b.y * 256 + b.x)];
                sum += std::abs(one.R * one.A - other.R * other.A) + std::abs(one.G * one.A - other.G * other.A);
            }
            return sum;
        };
        // The largest step between neighbouring lines inside the texture becomes the limit for the
        // seam, so no fixed tolerance has to suit every pattern.
        float widest = 0;
        for (int line = 0; line < 255; ++line)
            widest = std::max(
                {widest, difference({line, 0}, {line + 1, 0}, {0, 1}), difference({0, line}, {0, line + 1}, {1, 0})});
        // Column 255 meets column 0 when the texture repeats, and the next line does the same for
        // the rows.
        EXPECT_LE(difference({255, 0}, {0, 0}, {0, 1}), widest) << number;
        EXPECT_LE(difference({0, 255}, {0, 0}, {1, 0}), widest) << number;
    }
}

TEST(SkinPatterns, MapsPatternsOntoTheBody) {
    // A texture of one row: red, green, blue and transparent.
    SkinPatterns::Painted strip;
    strip.Width = 4;
    strip.Height = 1;
    strip.Pixels = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, Color::Clear};
    using enum SkinPatterns::Mode;
    // Pixel centres lie at 0.125, 0.375, 0.625 and 0.875 of the strip. A band divides the height
    // by 0.9, so 0.9 * 0.625 hits blue. At scale 2 this becomes 1.25, which wraps to 0.25, halfway
    // between red and green. Around the body, 45 degrees past the seam is 0.125. Scale 2.5 counts
    // as 2 there and gives 0.25, because only whole repetitions close the circle.
    const struct {
        SkinPatterns::Mode Mode;
        Vec3 Rest;
        float Scale;
        Color Seen;
    } cases[] = {
        {Band, {0, 0.9f * 0.125f, 0}, 1, {1, 0, 0}},
        {Band, {0, 0.9f * 0.625f, 0}, 1, {0, 0, 1}},
        {Band, {0, 0.9f * 0.625f, 0}, 2, {0.5f, 0.5f, 0, 1}},   // a quarter into the second repetition
        {Angular, {-1, 0.4f, -0.0001f}, 1, {0.5f, 0, 0, 0.5f}}, // where the angle around the body starts again
        {Angular, {-1, 0.4f, -1}, 1, {1, 0, 0}},
        {Angular, {-1, 0.4f, -1}, 2.5f, {0.5f, 0.5f, 0, 1}}, // a fraction of a repetition is left out
        {Tile, {0, 1, 0}, 1, {0.5f, 0, 0, 0.5f}},
    };
    int number = 0;
    for (const auto& [mode, rest, scale, seen] : cases) {
        const Color color = SkinPatterns::Sample(strip, mode, rest, scale);
        EXPECT_NEAR(color.R, seen.R, 1e-3) << number;
        EXPECT_NEAR(color.G, seen.G, 1e-3) << number;
        EXPECT_NEAR(color.B, seen.B, 1e-3) << number;
        EXPECT_NEAR(color.A, seen.A, 1e-3) << number++;
    }
}

TEST(SkinPatterns, SetsAndRemovesThePatternOfAMaterial) {
    const GameFolder game;
    // The shader declares the skin properties with their defaults, so the material has something
    // for Apply to set.
    game.Ship("Body.shader", "Shader Body\nTexture _SkinTex White\nNumber _SkinMode 0\nNumber _SkinScale 1\n"
                             "Number _SkinStrength 1\nNumber _SkinGlow 0\nVector _SkinScroll 0 0 0 0\n\n"
                             "Fragment\nvec4 Shade() { return vec4(1.0); }\n");
    const PropertyId mode("_SkinMode"), picture("_SkinTex"), scroll("_SkinScroll");
    Material body("Body", Shader::Load("Body"));
    CosmeticDef dots = Skin("dots", SkinPattern::Dots);
    dots.PatternScroll = {0.5f, 0.25f};
    SkinPatterns::Apply(&body, &dots);
    EXPECT_EQ(body.Number(mode), 1);
    EXPECT_EQ(body.TextureOf(picture), SkinPatterns::Get(dots).Texture.get());
    // The two scroll speeds fill the first half of the vector and the rest stays 0.
    EXPECT_EQ(body.Vector(scroll), Vec4(0.5f, 0.25f, 0, 0));

    // A cosmetic without a skin pattern switches the mode back to 0, yet the material must still
    // have a texture to sample.
    CosmeticDef hat;
    SkinPatterns::Apply(&body, &hat);
    EXPECT_EQ(body.Number(mode), 0);
    EXPECT_NE(body.TextureOf(picture), nullptr);
    // A missing material is ignored.
    SkinPatterns::Apply(nullptr, &dots);

    Sprite& ball = SkinPatterns::Preview(dots, 48);
    EXPECT_EQ(ball.Area().Height, 48);
    // The same skin and size must give the same sprite again, not a second painting.
    EXPECT_EQ(&SkinPatterns::Preview(dots, 48), &ball);
}
