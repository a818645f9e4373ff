#include "engine/render/CanvasMesh.h"
#include "tests/support/Screen.h"

namespace {
// Draws rectangles of a canvas in a picture of 100 x 100 pixels.
struct CanvasDrawing : ScreenTest {
    CanvasDrawing() : ScreenTest(100, 100) {}

    CanvasMesh Canvas;

    void Add(Rect area, CanvasVertex look, CanvasBatch batch = {}) {
        const auto first = static_cast<std::uint32_t>(Canvas.Vertices.size());
        for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
            look.Position = area.Min() + corner * area.Size();
            look.Uv = corner;
            Canvas.Vertices.push_back(look);
        }
        batch.FirstIndex = static_cast<std::uint32_t>(Canvas.Indices.size());
        batch.IndexCount = 6;
        for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) Canvas.Indices.push_back(first + corner);
        Canvas.Batches.push_back(batch);
        ++Canvas.Version;
    }
    Picture Draw(int times = 1) {
        const CanvasMesh* canvases[] = {&Canvas};
        return ScreenTest::Draw(canvases, times);
    }
};

const Color32 White;
} // namespace

TEST_F(CanvasDrawing, KeepsItsColorsToTheLastBit) {
    for (int number = 0; number < 10; ++number)
        Add({number * 10.0f, 20, 10, 60}, {.Tint = Color32(static_cast<std::uint8_t>(number * 28), 77, 200)});
    const Picture picture = Draw();
    for (int number = 0; number < 10; ++number)
        EXPECT_TRUE(Near(picture.At(number * 10 + 5, 50), Color32(static_cast<std::uint8_t>(number * 28), 77, 200), 0));
    EXPECT_TRUE(Near(picture.At(50, 19), Color32(0, 0, 0), 0)); // y counts from the bottom; the rectangles begin at 20
    EXPECT_TRUE(Near(picture.At(50, 20), Color32(140, 77, 200), 0));
    EXPECT_TRUE(Near(picture.At(50, 80), Color32(0, 0, 0), 0));
}

TEST_F(CanvasDrawing, UpdatesOnlyWhenItsVersionChanges) {
    Add({0, 0, 100, 100}, {.Tint = Color32(9, 9, 9)});
    Draw();
    for (CanvasVertex& vertex : Canvas.Vertices) vertex.Tint = White;
    EXPECT_TRUE(Near(Draw().At(50, 50), Color32(9, 9, 9), 0));
    ++Canvas.Version;
    EXPECT_TRUE(Near(Draw().At(50, 50), White, 0));
}

TEST_F(CanvasDrawing, DrawsShapesFromDistanceFields) {
    // A distance field: values rise by 1/100 per pixel from left to right, and the shape's edge is at 0.5.
    const Texture& distances = Paint(
        100, 1,
        [](int x, int) { return Color32(255, 255, 255, static_cast<std::uint8_t>(RoundToInt((x + 0.5f) * 2.55f))); },
        {.IsData = true});
    const Color32 tint(40, 200, 100);
    Add({0, 50, 100, 50}, {.Tint = tint, .Edge = 0.5f}, {.Picture = &const_cast<Texture&>(distances)});
    Add({0, 0, 100, 50}, {.Tint = tint, .Edge = 0.5f, .Softness = 0.2f}, {.Picture = &const_cast<Texture&>(distances)});
    const Picture picture = Draw();
    // A sharp edge takes a single pixel.
    EXPECT_TRUE(Near(picture.At(48, 75), Color32(0, 0, 0), 2));
    EXPECT_TRUE(Near(picture.At(52, 75), tint, 2));
    // A soft edge is half transparent in its middle and fades over 20 pixels to both sides.
    EXPECT_TRUE(Near(picture.At(29, 25), Color32(0, 0, 0), 3));
    EXPECT_NEAR(picture.At(40, 25).G, 50, 6);
    EXPECT_NEAR(picture.At(50, 25).G, 100, 6);
    EXPECT_TRUE(Near(picture.At(71, 25), tint, 3));
}

TEST_F(CanvasDrawing, ClipsWithSoftEdges) {
    Canvas.Clips = {{.Area = {20, 20, 60, 60}}, {.Area = {20, 20, 60, 60}, .Softness = {20, 0}}};
    Add({0, 50, 100, 50}, {}, {.Clip = 0});
    Add({0, 0, 100, 50}, {}, {.Clip = 1});
    const Picture picture = Draw(), doubled = Draw(2);
    EXPECT_TRUE(Near(picture.At(19, 60), Color32(0, 0, 0), 0));
    EXPECT_TRUE(Near(picture.At(20, 60), White, 0));
    EXPECT_TRUE(Near(picture.At(79, 60), White, 0));
    EXPECT_TRUE(Near(picture.At(80, 60), Color32(0, 0, 0), 0));
    EXPECT_NEAR(picture.At(30, 40).G, 134, 3); // 10.5 pixels into the soft edge of 20 pixels
    EXPECT_TRUE(Near(picture.At(50, 40), White, 0));
    EXPECT_TRUE(Near(picture.At(50, 20), White, 0)); // the upper and lower edges are sharp
    EXPECT_NEAR(doubled.At(60, 80).G, 130, 3);
}

TEST_F(CanvasDrawing, MasksWithANineSlicedPicture) {
    // The mask is 8 x 8 pixels, opaque except for the two left columns. It is drawn 60 pixels wide, with edges of 10.
    Texture& mask = Paint(8, 8, [](int x, int) { return Color32(255, 255, 255, x < 2 ? 0 : 255); }, {.Smooth = false});
    CanvasClip clip{.Area = {0, 0, 100, 100}, .Mask = &mask};
    clip.ToMask = glm::mat3x2(Vec2(1, 0), Vec2(0, 1), Vec2(-20, -20)); // the mask's lower left corner is at (20, 20)
    const float places[] = {0, 10, 50, 60}, texels[] = {0, 0.25f, 0.75f, 1};
    for (int cut = 0; cut < 4; ++cut) {
        clip.Cuts[cut] = Vec2(places[cut]);
        clip.Texels[cut] = Vec2(texels[cut]);
    }
    Canvas.Clips = {clip};
    Add({0, 0, 100, 100}, {}, {.Clip = 0});
    const Spot shown = Find(Draw(), [](Color32 pixel) { return pixel.G > 128; });
    EXPECT_EQ(shown.Pixels, 50 * 60); // the transparent columns belong to the edge, so they are 10 pixels wide, not 15
    EXPECT_EQ(shown.Center, Vec2(55, 50));
}

TEST_F(CanvasDrawing, SkipsImagesWhoseTextureIsGone) {
    Paint(1, 1, [](int, int) { return White; });
    Add({0, 0, 100, 100}, {}, {.Picture = textures[0].get()});
    EXPECT_TRUE(Near(Draw().At(50, 50), White, 0));
    textures.clear();
    EXPECT_TRUE(Near(Draw().At(50, 50), Color32(0, 0, 0), 0));
}
