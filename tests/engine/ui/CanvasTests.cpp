/*
 * Tests what a canvas builds and draws: when its mesh is made anew, how images merge into batches,
 * and how groups, clip areas and masks change the result. Images are placed at known rectangles,
 * so the colour of a pixel follows from the geometry, while the version and the batches of the
 * mesh show what a rebuild did. Pixels count from the lower left corner. Several tests go on
 * changing one scene, so their steps depend on the order.
 */
#include "engine/app/Display.h"
#include "engine/base/HeapCounter.h"
#include "engine/ui/CanvasAtlas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Label.h"
#include "tests/support/CanvasTest.h"

#include <random>

namespace {
using Canvases = CanvasTest;

TEST_F(Canvases, RedrawOnlyChangesAndTakeNoMemory) {
    std::vector<Image*> images;
    Sprite& art = MakeSprite(Paint(30, 30, Color::White, 5, {1, 0, 0}), {10, 10, 10, 10});
    for (int index = 0; index < 300; ++index) {
        const auto column = static_cast<float>(index % 20), row = static_cast<float>(index / 20);
        images.push_back(&AddImage({column * 16, row * 12, 14, 10}));
        images.back()->SetSprite(art);
        images.back()->SetSliced(true, 5);
        Label& label = Place(images.back()->Rect(), {0, 0, 14, 10}).Object().Add<Label>();
        label.SetText(std::to_string(index));
        label.Restyle([](TextStyle& style) { style.Size = 6; });
    }
    Canvas& other = Canvas::Create("Other", nullptr, 1);
    Canvas::RebuildAll();
    // The rebuilds before and after this call settle the scene before version and heap are read.
    // What the first build allocates must not count against the later frames.
    Glyphs::Finish();
    Canvas::RebuildAll();
    EXPECT_LE(canvas.Mesh().Batches.size(), 3u);

    const std::uint32_t version = canvas.Mesh().Version, otherVersion = other.Mesh().Version;
    const std::int64_t heap = HeapCounter::Total();
    // Without a working counter, the comparison at the end would be one of two zeros and prove
    // nothing.
    ASSERT_GT(heap, 0) << "somebody counts";
    for (int frame = 0; frame < 3; ++frame) Canvas::RebuildAll();
    EXPECT_EQ(canvas.Mesh().Version, version) << "nothing changed";
    // Two images change in each frame, but one rebuild takes up both, so ten frames raise the
    // version by 10, not 20.
    for (int frame = 0; frame < 10; ++frame) {
        images[5]->Rect().SetPosition({90, 5.0f + static_cast<float>(frame)});
        images[7]->SetTint({1, 1, 1, 0.1f * static_cast<float>(frame + 1)});
        Canvas::RebuildAll();
    }
    EXPECT_EQ(HeapCounter::Total(), heap);
    EXPECT_EQ(canvas.Mesh().Version, version + 10);
    EXPECT_EQ(other.Mesh().Version, otherVersion);
}

TEST_F(Canvases, MergeDrawCallsWithoutChangingWhatLiesOnTop) {
    // Repeating textures are not packed into shared pages, so these images cannot all share one draw call.
    const Color colors[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 1}};
    Texture* own[] = {&Paint(8, 8, Color::White, 0, {}, {.Repeat = true}),
                      &Paint(8, 8, Color::White, 0, {}, {.Repeat = true})};
    std::mt19937 random(7);
    // The standard fixes the sequence of this generator but not the results of its distributions,
    // so plain remainders give the same rectangles on every platform.
    const auto number = [&](int end) { return static_cast<float>(random() % static_cast<unsigned>(end)); };
    std::vector<std::pair<Rect, Color32>> expected;
    for (int index = 0; index < 120; ++index) {
        const Rect at{number(300), number(170), 5 + number(60), 5 + number(40)};
        const Color color = colors[index % 4];
        Image& image = AddImage(at, color);
        if (index % 3 < 2) image.SetTexture(*own[index % 3]);
        expected.emplace_back(at, color);
    }
    const Picture picture = Show();
    for (int y = 0; y < picture.Height; y += 3) {
        for (int x = 0; x < picture.Width; x += 3) {
            // Later images lie on top, so the last rectangle that contains the pixel's centre
            // decides. The half pixel keeps the point off the edges, which are whole numbers.
            Color32 top = Black;
            for (const auto& [at, color] : expected)
                if (at.Contains(Vec2(x, y) + 0.5f)) top = color;
            ASSERT_EQ(picture.At(x, y), top) << x << ", " << y;
        }
    }
    // Images that follow each other never share a texture setting, so without merging there would
    // be 120 batches.
    EXPECT_LT(canvas.Mesh().Batches.size(), 60u) << "of 120 images";
}

TEST_F(Canvases, NoticeChangesWithoutNotification) {
    // Has no rectangle, so the canvas is not notified when it moves.
    SceneObject& holder = SceneObject::Create("Holder", &canvas.Object());
    RectTransform& rect = RectTransform::Create("Rect", &holder);
    rect.SetSizeDelta({20, 20});
    rect.Object().Add<Image>();
    EXPECT_EQ(Show().At(160, 90), White);
    holder.SetPosition({100, 0, 0});
    EXPECT_EQ(Show().At(160, 90), Black);
    EXPECT_EQ(Show().At(260, 90), White);
    Display::SetSize(640, 360);
    EXPECT_TRUE(canvas.Rebuild());
    // Twice the screen doubles everything: the centre of the image moves to 320 + 2 * 100 = 520,
    // and half its doubled width, 20, leads to 500. In height, 180 - 20 = 160.
    EXPECT_EQ(canvas.Mesh().Vertices[0].Position, Vec2(500, 160));
    EXPECT_FALSE(canvas.Rebuild());
}

TEST_F(Canvases, FadeWithTheGroupsAbove) {
    RectTransform& outer = Place(canvas.Rect(), {0, 0, 200, 100});
    CanvasGroup& group = outer.Object().Add<CanvasGroup>();
    Image& image = AddImage(outer, {10, 10, 50, 50});
    // This group sits on the image's own object and still counts. Alphas multiply: with 0.5 above
    // it, 0.25 remains, and 255 * 0.25 is about 64.
    image.Object().Add<CanvasGroup>().SetAlpha(0.5f);
    EXPECT_NEAR(Show().At(30, 30).R, 128, 1);
    group.SetAlpha(0.5f);
    EXPECT_NEAR(Show().At(30, 30).R, 64, 1);
    EXPECT_FLOAT_EQ(image.InheritedAlpha(), 0.25f);
    EXPECT_TRUE(image.IsVisible());
    group.SetAlpha(0);
    EXPECT_EQ(Show().At(30, 30), Black);
    EXPECT_FALSE(image.IsVisible());
    group.SetEnabled(false);
    EXPECT_NEAR(Show().At(30, 30).R, 128, 1);
}

TEST_F(Canvases, ClipWhatLiesBelowAClipArea) {
    RectTransform& page = Place(canvas.Rect(), {20, 20, 100, 100});
    page.Object().Add<ClipArea>();
    RectTransform& list = Place(page, {50, -30, 100, 100}); // reaches from (70, -10) to (170, 90)
    ClipArea& soft = list.Object().Add<ClipArea>();
    // The page spans (20, 20) to (120, 120), so both areas together leave x from 70 to 120 and y
    // from 20 to 90. The probes lie 2 pixels to either side of these edges.
    Image& image = AddImage(list, {-200, -200, 600, 600});
    Picture picture = Show();
    EXPECT_EQ(picture.At(72, 22), White);
    EXPECT_EQ(picture.At(68, 50), Black) << "cut by the list";
    EXPECT_EQ(picture.At(118, 88), White);
    EXPECT_EQ(picture.At(122, 50), Black) << "cut by the page";
    EXPECT_EQ(picture.At(90, 18), Black);

    EXPECT_TRUE(IsWithinClips(image.Object(), {72, 22}));
    EXPECT_FALSE(IsWithinClips(image.Object(), {68, 50}));
    EXPECT_FALSE(IsWithinClips(image.Object(), {122, 50}));
    EXPECT_TRUE(IsWithinClips(page.Object(), {5, 5})) << "an area does not clip its own object";

    soft.SetSoftness({0, 20});
    picture = Show();
    // The list ends at y = 90 and fades over the 20 units below. The centre of pixel 80 is 9.5
    // away from that edge, so nearly half of the white remains.
    EXPECT_NEAR(picture.At(90, 80).R, 128, 8);
    EXPECT_EQ(picture.At(90, 60), White);

    image.Rect().SetPosition({900, 0});
    EXPECT_FALSE(image.IsVisible());
    EXPECT_EQ(canvas.Graphics().size(), 1u);
    Show();
    EXPECT_TRUE(canvas.Mesh().Batches.empty()) << "what is clipped away costs nothing";
}

TEST_F(Canvases, MaskWithAPictureAndItsEdges) {
    // The mask is a frame: its border of 10 pixels is opaque, its middle transparent.
    Sprite& frame = MakeSprite(Paint(30, 30, Color::Clear, 10, Color::White), {10, 10, 10, 10});
    Image& mask = AddImage({20, 20, 100, 100}, {0, 0, 1});
    mask.SetSprite(frame);
    mask.SetSliced(true);
    PictureMask& masking = mask.Object().Add<PictureMask>();
    // Covers the lower half and reaches far beyond both sides.
    Image& inside = AddImage(mask.Rect(), {-50, 0, 300, 50}, {1, 0, 0});
    // With the mask at (20, 20), the red image spans y from 20 to 70. So (25, 100) lies on the
    // frame but above the red.
    Picture picture = Show();
    EXPECT_EQ(picture.At(25, 40), Red);
    EXPECT_EQ(picture.At(70, 25), Red);
    EXPECT_EQ(picture.At(25, 100), Blue) << "the picture itself";
    EXPECT_EQ(picture.At(70, 60), Black) << "its transparent middle";
    EXPECT_EQ(picture.At(15, 40), Black);
    EXPECT_EQ(picture.At(125, 40), Black);
    masking.SetShowsPicture(false);
    EXPECT_EQ(Show().At(25, 100), Black);

    mask.Rect().SetRotation(45);
    picture = Show();
    // A point 65 below the centre (70, 70) is 46 along both axes of the turned frame, within its
    // border from 40 to 50. The point (25, 25) is 64 along one axis, beyond the half width of 50.
    EXPECT_EQ(picture.At(70, 5), Red) << "the lower corner of the turned frame";
    EXPECT_EQ(picture.At(25, 25), Black) << "in the rectangle around it, not in the frame";
    mask.Rect().SetRotation(0);

    RectTransform& page = Place(canvas.Rect(), {0, 0, 60, 180});
    page.Object().Add<ClipArea>();
    mask.Object().SetParent(&page.Object());
    picture = Show();
    EXPECT_EQ(picture.At(25, 40), Red);
    EXPECT_EQ(picture.At(70, 25), Black) << "a mask inside a clip area";
    mask.SetSprite(nullptr);
    EXPECT_EQ(Show().At(25, 40), Black) << "a missing mask hides everything";
    EXPECT_TRUE(inside.IsActive());
}
} // namespace
