/*
 * Checks how an image turns its settings into pixels: sliced edges, missing art, partial fills,
 * parts of a texture and materials of its own. A test may change one image several times and
 * sample the drawn picture after each step, so a setting stays in force until a later step
 * replaces it. Where pixels would be too coarse, the layout or the mesh is read directly.
 */
#include "tests/support/CanvasTest.h"

namespace {
struct Images : CanvasTest {
    static Color32 At(const Picture& picture, Vec2 pixel) {
        return picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }
};

TEST_F(Images, EdgesKeepTheirWidthAndShrinkTogetherWhenThereIsNoRoom) {
    // A border of 20 pixels, at 200 pixels per unit and a density of 0.5, is 20 units wide.
    Sprite& sprite = MakeSprite(Paint(60, 60, Color::White, 20, {1, 0, 0}), {20, 20, 20, 20}, 200);
    const struct {
        float Width, Edge;
    } cases[] = {{100, 20}, {40, 20}, {30, 15}, {4, 2}};
    // Places holds four cuts per axis; the first and the last pair enclose the edges. Two edges of
    // 20 need 40, so at a width of 30 both shrink by 30 / 40 to 15. The height of 100 has room and
    // keeps its 20.
    for (const auto& [width, edge] : cases) {
        Image& image = AddImage({10, 10, width, 100});
        image.SetSprite(sprite);
        image.SetSliced(true, 0.5f);
        const Image::Layout layout = image.LayOut();
        EXPECT_NEAR(layout.Places[1].x - layout.Places[0].x, edge, 0.01f) << width;
        EXPECT_NEAR(layout.Places[3].x - layout.Places[2].x, edge, 0.01f) << width;
        EXPECT_NEAR(layout.Places[1].y - layout.Places[0].y, 20, 0.01f) << width;
        image.Object().Destroy();
    }

    Image& image = AddImage({10, 10, 100, 100});
    image.SetSprite(sprite);
    image.SetSliced(true, 0.5f);
    const Picture whole = Show();
    EXPECT_EQ(whole.At(28, 60), Red);
    EXPECT_EQ(whole.At(32, 60), White);
    EXPECT_EQ(whole.At(87, 60), White);
    EXPECT_EQ(whole.At(92, 60), Red);
    image.SetFillsCenter(false);
    EXPECT_EQ(Show().At(60, 60), Black);
    image.SetFillsCenter(true);
    // Unsliced, the 20 border texels of 60 cover x from 10 to about 43. Pixel 38 is red now,
    // though it lay in the white middle of the sliced image.
    image.SetSliced(false);
    EXPECT_EQ(Show().At(38, 60), Red) << "stretched: a third of the width";
}

TEST_F(Images, MiddleStaysCleanWhenSqueezed) {
    // The middle of this art, 400 texels, has only a fifth of a pixel. Sampled at that scale, it would mix in the
    // neighbouring pictures on its page.
    Image& image = AddImage({10.4f, 10, 40.2f, 50});
    image.SetSprite(MakeSprite(Paint(440, 60, Color::White), {20, 20, 20, 20}));
    image.SetSliced(true);
    const Picture picture = Show();
    // The left edge ends at 10.4 + 20 = 30.4 and the right one starts at 50.6 - 20 = 30.6, so the
    // centre of pixel 30, at 30.5, falls into the tiny middle.
    for (int x = 12; x < 50; ++x) EXPECT_EQ(picture.At(x, 30), White) << x;
}

TEST_F(Images, WithoutArtIsPlainButMissingArtShowsNothing) {
    Image& image = AddImage({10, 10, 50, 50}, {0, 0, 1});
    EXPECT_EQ(Show().At(30, 30), Blue);
    // Setting a null sprite is not the same as having none: it counts as missing art and hides the
    // image until a sprite is set or SetPlain is called.
    image.SetSprite(nullptr);
    EXPECT_EQ(Show().At(30, 30), Black);
    image.SetSprite(MakeSprite(Paint(8, 8, Color::White)));
    EXPECT_EQ(Show().At(30, 30), Blue);
    textures.clear();
    EXPECT_EQ(Show().At(30, 30), Black) << "its texture is gone";
    image.SetPlain();
    EXPECT_EQ(Show().At(30, 30), Blue);
}

TEST_F(Images, CanBeFilledPartly) {
    // The probes surround the image's centre, (60, 60). Seen from there, upperRight is about 24
    // degrees clockwise from the top, so a sixth of a turn, 60 degrees, lights it. At 336 degrees,
    // upperLeft stays dark even after 50 minutes, which are 300 degrees.
    const Vec2 left(15, 60), right(105, 60), bottom(60, 15), top(60, 105);
    const Vec2 upperRight(80, 105), upperLeft(40, 105), lowerRight(80, 15);
    const struct {
        const char* Name;
        bool Sweeps;
        Side From;
        bool Clockwise;
        float Amount;
        std::vector<Vec2> Lit, Dark;
    } cases[] = {
        {"bar from the left", false, Side::Left, true, 0.3f, {left}, {right}},
        {"bar from the right", false, Side::Right, true, 0.3f, {right}, {left}},
        {"bar from below", false, Side::Bottom, true, 0.3f, {bottom}, {top}},
        {"bar from above", false, Side::Top, true, 0.3f, {top}, {bottom}},
        {"empty", false, Side::Left, true, 0, {}, {left, right}},
        {"clock hand after 10 minutes", true, Side::Top, true, 1 / 6.0f, {upperRight}, {upperLeft, lowerRight, left}},
        {"the other way round", true, Side::Top, false, 1 / 6.0f, {upperLeft}, {upperRight, lowerRight, right}},
        {"50 minutes", true, Side::Top, true, 5 / 6.0f, {upperRight, lowerRight, left, right}, {upperLeft}},
        {"from the right, a third", true, Side::Right, false, 1 / 3.0f, {top, upperRight}, {left, lowerRight}},
        {"all", true, Side::Bottom, true, 1, {left, right, top, bottom}, {}},
    };
    // All cases share this image, so each also has to replace the fill of the case before.
    Image& image = AddImage({10, 10, 100, 100});
    for (const auto& fill : cases) {
        if (fill.Sweeps)
            image.SetSweep(fill.From, fill.Clockwise);
        else
            image.SetBar(fill.From);
        image.SetFillAmount(fill.Amount);
        const Picture picture = Show();
        for (const Vec2 pixel : fill.Lit)
            EXPECT_EQ(At(picture, pixel), White) << fill.Name << " at " << pixel.x << ", " << pixel.y;
        for (const Vec2 pixel : fill.Dark)
            EXPECT_EQ(At(picture, pixel), Black) << fill.Name << " at " << pixel.x << ", " << pixel.y;
    }
}

TEST_F(Images, ShowPartOfATextureAndKeepItsShape) {
    Texture& halves = Paint(40, 20, {1, 0, 0});
    for (int y = 0; y < 20; ++y)
        for (int x = 20; x < 40; ++x) halves.Pixels()[static_cast<std::size_t>(y * 40 + x)] = Blue;
    halves.Changed();
    Image& image = AddImage({10, 10, 100, 100});
    // The rectangle is x, y, width and height in fractions of the texture, here its blue right
    // half. The whole texture would be red at this pixel.
    image.SetTexture(halves, {0.5f, 0, 0.5f, 1});
    EXPECT_EQ(Show().At(15, 15), Blue);
    image.SetTexture(halves);
    image.SetKeepsAspect(true);
    const Picture wide = Show();
    // A shape of 2 to 1 in a square of 100 leaves a strip 50 high, from y = 35 to 85, so the
    // probes at 30 and 90 lie outside.
    EXPECT_EQ(wide.At(30, 60), Red);
    EXPECT_EQ(wide.At(90, 60), Blue);
    EXPECT_EQ(wide.At(60, 30), Black) << "twice as wide as high";
    EXPECT_EQ(wide.At(60, 90), Black);
}

TEST_F(Images, GiveTheirOwnMaterialTheWholeTexture) {
    Material own("Own", Shader::Find("Engine/Ui"));
    Texture& texture = Paint(20, 20, {1, 0, 0});
    Image& image = AddImage({10, 10, 50, 50});
    image.SetTexture(texture);
    image.SetLook(own);
    AddImage({100, 10, 50, 50});
    EXPECT_EQ(Show().At(30, 30), Red);
    ASSERT_EQ(canvas.Mesh().Batches.size(), 2u);
    // A small texture like this would otherwise come from a shared page. With its own material,
    // the image keeps the texture itself, and its coordinates run from 0 to 1.
    EXPECT_EQ(canvas.Mesh().Batches[0].Picture, &texture);
    EXPECT_EQ(canvas.Mesh().Batches[0].Look, &own);
    EXPECT_EQ(canvas.Mesh().Vertices[0].Uv, Vec2(0, 0));
    EXPECT_EQ(canvas.Mesh().Vertices[2].Uv, Vec2(1, 1));
}
} // namespace
