/*
 * Checks how canvas pictures are packed into shared pages, by drawing small scenes and comparing
 * single pixels. Each test paints textures, shows them through images and then looks at the drawn
 * picture, the batches of the canvas mesh or the page count. A batch tells whether a texture went
 * into a page: if it did, the batch's picture is not the texture itself.
 */
#include "engine/ui/CanvasAtlas.h"

#include "engine/render/RenderQuality.h"
#include "tests/support/CanvasTest.h"

namespace {
using CanvasPages = CanvasTest;

// The art is 25 to 72 texels wide but shown at 9 pixels, so it shrinks up to eightfold. Neighbours
// have different colours, and the samples at 0, 4 and 8 include the outermost pixels, where a
// neighbour on the page would bleed in first.
TEST_F(CanvasPages, KeepArtCleanWhenItIsShrunk) {
    const Color colors[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    for (int index = 0; index < 60; ++index) {
        Image& image = AddImage({static_cast<float>(index % 12) * 20, static_cast<float>(index / 12) * 20, 9, 9});
        image.SetSprite(MakeSprite(Paint(25 + index % 48, 72, colors[index % 3])));
    }
    const Picture picture = Show();
    EXPECT_EQ(canvas.Mesh().Batches.size(), 1u);
    for (int index = 0; index < 60; ++index)
        for (int edge : {0, 4, 8})
            EXPECT_EQ(picture.At(index % 12 * 20 + edge, index / 12 * 20 + edge), Color32(colors[index % 3])) << index;
}

TEST_F(CanvasPages, GiveShrunkArtNoFringe) {
    AddImage({0, 0, 320, 180});
    Sprite& art = MakeSprite(Paint(70, 70, {1, 0, 0}, 13, {0, 0, 0, 0})); // its transparent texels are black
    for (int size : {9, 14, 20, 35})
        AddImage({static_cast<float>(size) * 6, 20.3f, static_cast<float>(size), 40}).SetSprite(art);
    const Picture picture = Show();
    // On white, red keeps R at 255 however the two mix. Only the black of the transparent texels
    // can lower it.
    const auto darkest =
        std::min_element(picture.Pixels.begin(), picture.Pixels.end(), [](Color32 a, Color32 b) { return a.R < b.R; });
    EXPECT_GE(darkest->R, 253) << "red on white holds no dark";
}

TEST_F(CanvasPages, ShowRepaintedTextures) {
    Texture& texture = Paint(20, 20, {1, 0, 0});
    AddImage({10, 10, 50, 50}).SetSprite(MakeSprite(texture));
    EXPECT_EQ(Show().At(30, 30), Red);
    for (int time = 0; time < 8; ++time) {
        // Blue comes first, so each colour differs from the one shown before and a stale copy
        // cannot pass.
        const Color32 color = time % 2 ? Green : Blue;
        std::fill(texture.Pixels().begin(), texture.Pixels().end(), color);
        texture.Changed();
        EXPECT_EQ(Show().At(30, 30), color) << time;
    }
}

TEST_F(CanvasPages, AreFilledAgainAfterALostContext) {
    AddImage({10, 10, 50, 50}).SetSprite(MakeSprite(Paint(20, 20, {1, 0, 0})));
    AddImage({100, 10, 50, 50}, {0, 1, 0});
    const Picture before = Show();
    ASSERT_EQ(before.At(30, 30), Red);
    renderer->ContextLost();
    EXPECT_EQ(Show().Pixels, before.Pixels);
    RenderQuality::Current().HalfFloats = !RenderQuality::Current().HalfFloats; // makes everything else anew
    const CanvasMesh* mesh = &canvas.Mesh();
    EXPECT_EQ(Draw({&mesh, 1}).Pixels, before.Pixels);
}

TEST_F(CanvasPages, DropPicturesThatAreNoLongerShown) {
    Image& image = AddImage({10, 10, 50, 50});
    Image& steady = AddImage({100, 10, 50, 50});
    steady.SetSprite(MakeSprite(Paint(300, 300, {0, 0, 1})));
    int most = 0;
    for (int index = 0; index < 200; ++index) { // about 36 of them fit on a page
        image.SetSprite(MakeSprite(Paint(300, 300, index % 2 ? Color(1, 0, 0) : Color(0, 1, 0))));
        Canvas::RebuildAll();
        // At about 36 to a page, 200 pictures that are never dropped would need six pages. The
        // peak is taken after each rebuild, because a final count could hide it.
        most = std::max(most, CanvasAtlas::PageCount());
    }
    EXPECT_LE(most, 2);
    const Picture picture = Show();
    EXPECT_EQ(picture.At(30, 30), Red);
    EXPECT_EQ(picture.At(120, 30), Blue);
}

TEST_F(CanvasPages, LeaveSpecialTexturesSeparate) {
    const struct {
        const char* Name;
        int Width;
        TextureSettings Settings;
        bool Own;
    } cases[] = {{"usual", 100, {}, false},
                 {"large", 1500, {}, true},
                 {"repeating", 100, {.Repeat = true}, true},
                 {"with hard pixels", 100, {.Smooth = false}, true}};
    for (const auto& [name, width, settings, own] : cases) {
        Texture& texture = Paint(width, 50, {1, 0, 0}, 0, {}, settings);
        Image& image = AddImage({10, 10, 50, 50});
        image.SetTexture(texture);
        EXPECT_EQ(Show().At(30, 30), Red) << name;
        EXPECT_EQ(canvas.Mesh().Batches[0].Picture == &texture, own) << name;
        // Otherwise the next case could find this image's batch at index 0.
        image.Object().Destroy();
    }
}
} // namespace
