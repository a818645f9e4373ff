#include "game/look/ProceduralTextures.h"

#include "engine/base/Statics.h"
#include "engine/render/Sprite.h"

#include <gtest/gtest.h>

namespace {
Color32 At(const Texture& texture, int x, int y) {
    return texture.Pixels()[static_cast<std::size_t>(y * texture.Width() + x)];
}
} // namespace

TEST(ProceduralTextures, PaintsDiscAndRing) {
    Sprite &disc = ProceduralTextures::Circle(), &ring = ProceduralTextures::Ring();
    for (const Sprite* sprite : {&disc, &ring}) {
        EXPECT_EQ(sprite->Area(), (Rect{0, 0, 128, 128}));
        EXPECT_EQ(sprite->Border(), (SpriteBorder{63, 63, 63, 63}));
        EXPECT_EQ(At(*sprite->Image(), 122, 64), Color32(255, 255, 255)); // 58 pixels from the middle: opaque in both
        EXPECT_EQ(At(*sprite->Image(), 127, 127).A, 0);
    }
    EXPECT_EQ(At(*disc.Image(), 114, 64).A, 255); // 50 pixels from the middle: only the disc is filled
    EXPECT_EQ(At(*ring.Image(), 114, 64).A, 0);
    EXPECT_EQ(&ProceduralTextures::Circle(), &disc);
    Statics::ResetAll();
}

TEST(ProceduralTextures, PaintsACrownWithADarkEdge) {
    const Texture& crown = ProceduralTextures::CrownTexture();
    EXPECT_EQ(ProceduralTextures::Crown().Image(), &crown);
    const Color32 edge(158, 84, 13);
    EXPECT_EQ(At(crown, 100, 21), edge); // the foot of the crown starts at y = 19.2
    EXPECT_EQ(At(crown, 100, 60),
              Color32(Color(0.93f + 0.07f * 60.5f / 192, 0.58f + 0.3f * 60.5f / 192, 0.08f + 0.28f * 60.5f / 192)));
    EXPECT_EQ(At(crown, 76, 100).A, 0);                        // between two points of the crown
    EXPECT_GT(At(crown, 128, 40).R, 2 * At(crown, 128, 40).G); // the red jewel of the crown
    Statics::ResetAll();
}

// The texture is painted by angle around its middle. There must be no visible step where the angle starts again.
TEST(ProceduralTextures, PaintsPuffsWithoutASeam) {
    const Texture& puff = ProceduralTextures::Puff();
    for (int x = 2; x < 30; ++x) EXPECT_NEAR(At(puff, x, 31).A, At(puff, x, 32).A, 6) << x;
    Statics::ResetAll();
}
