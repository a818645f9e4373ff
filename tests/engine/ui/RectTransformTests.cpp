/*
 * Checks where rectangles end up on the screen after changes to anchors, pivots, sizes, parents
 * and the display. Most tests build a small tree below one canvas, change something above or in a
 * rectangle and at once compare the results with values worked out by hand, in a picture of 1600 x
 * 900 unless the test sets another size. The last two tests turn to the canvas itself: how its
 * units scale, and which canvases and graphics are listed in which order.
 */
#include "engine/app/Display.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

#include <gtest/gtest.h>

namespace {
struct RectTransforms : testing::Test {
    // Some tests change the size of the display, while others count on 1600 x 900, so shared state
    // must not outlive a test.
    ~RectTransforms() override { Statics::ResetAll(); }

    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);

    static void ExpectNear(Vec2 a, Vec2 b) {
        EXPECT_NEAR(a.x, b.x, 0.01f);
        EXPECT_NEAR(a.y, b.y, 0.01f);
    }
};

TEST_F(RectTransforms, HaveTheirPlaceAndSizeRightAfterCreation) {
    RectTransform& page = RectTransform::Create("Page", canvas.Rect());
    EXPECT_EQ(page.Size(), Vec2(0));
    ExpectNear(page.ToScreen(Vec2(0)), {800, 450});

    page.SetAnchors({0, 0}, {1, 1});
    page.SetOffsets({-4, -4}, {4, 4});
    // Stretched over the canvas, with offsets of 4 beyond each edge: 1600 + 8 by 900 + 8.
    EXPECT_EQ(page.Size(), Vec2(1608, 908));

    RectTransform& button = RectTransform::Create("Button", page);
    button.SetAnchor({1, 0});
    button.SetPivot({1, 0});
    button.SetPosition({-40, 36});
    button.SetSizeDelta({300, 66});
    EXPECT_EQ(button.LocalRect(), (Rect{-300, 0, 300, 66}));
    // The lower right corner of the page is at (1604, -4). Moved by (-40, 36), the pivot lies at
    // (1564, 32), and the button extends 300 to the left of it.
    EXPECT_EQ(button.ScreenRect(), (Rect{1264, 32, 300, 66}));

    button.SetAnchors({0, 0}, {1, 0});
    button.SetSize({500, 66});
    EXPECT_EQ(button.Size(), Vec2(500, 66));
    // The anchors now span the 1608 of the page, so the size delta holds the difference: 500 -
    // 1608 = -1108. In height they coincide, and the delta is the size itself.
    EXPECT_EQ(button.SizeDelta(), Vec2(-1108, 66));
}

TEST_F(RectTransforms, FollowEverythingAboveThem) {
    RectTransform& card = RectTransform::Create("Card", canvas.Rect());
    card.SetSizeDelta({200, 100});
    RectTransform& corner = RectTransform::Create("Corner", card);
    corner.SetAnchor({1, 1});
    ExpectNear(corner.ToScreen(Vec2(0)), {900, 500});

    card.SetRotation(90);
    // The corner is (100, 50) away from the centre of the card at (800, 450). A quarter turn to
    // the left makes that (-50, 100), and the scale of 2 below makes it (-100, 200).
    ExpectNear(corner.ToScreen(Vec2(0)), {750, 550});
    card.SetScale(2);
    ExpectNear(corner.ToScreen(Vec2(0)), {700, 650});
    ExpectNear(corner.FromScreen({700, 650}), {0, 0});
    ExpectNear(card.Convert({100, 50}, corner), {0, 0});
    card.SetSizeDelta({100, 100});
    // The corner is now (50, 50) from the centre, which becomes (-100, 100) after turning and
    // scaling.
    ExpectNear(corner.ToScreen(Vec2(0)), {700, 550});

    Display::SetSize(800, 450);
    // Half the display halves everything: the centre is at (400, 225) and the distance is (-50,
    // 50).
    ExpectNear(corner.ToScreen(Vec2(0)), {350, 275});

    card.SetScale(0);
    // This pixel is the centre of the card and would be hit at any other scale. A scale of 0
    // cannot be inverted, so the result must lie outside the rectangle.
    EXPECT_FALSE(card.LocalRect().Contains(card.FromScreen({400, 225}))) << "nothing is hit when scaled away";
}

TEST_F(RectTransforms, WorkBelowObjectsWithoutARectangle) {
    RectTransform& card = RectTransform::Create("Card", canvas.Rect());
    card.SetSizeDelta({200, 100});
    SceneObject& holder = SceneObject::Create("Holder", &card.Object());
    holder.SetPosition({10, 20, 5});
    holder.SetScale(2);
    RectTransform& icon = RectTransform::Create("Icon", &holder);
    icon.SetSizeDelta({30, 30});
    icon.SetAnchors({0, 0}, {1, 1}); // has no effect, because the parent has no rectangle
    EXPECT_EQ(icon.ParentRect(), nullptr);
    EXPECT_EQ(icon.Root(), &canvas);
    // The holder moves the centre to (810, 470) and doubles the size to 60, so the left edge is at
    // 810 - 30 = 780 and the lower one at 470 - 30 = 440.
    EXPECT_EQ(icon.ScreenRect(), (Rect{780, 440, 60, 60}));

    holder.SetPosition({0, 0, 0});
    EXPECT_EQ(icon.ScreenRect().X, 770);
    holder.Add<RectTransform>().SetSizeDelta({50, 50});
    // The anchors set earlier take effect now: the 50 of the new parent plus the size delta of 30
    // give 80.
    EXPECT_EQ(icon.Size(), Vec2(80, 80)) << "now there is something to hang between";
}

TEST_F(RectTransforms, MoveWithTheirObjectToAnotherParent) {
    RectTransform& left = RectTransform::Create("Left", canvas.Rect());
    left.SetPosition({-100, 0});
    RectTransform& right = RectTransform::Create("Right", canvas.Rect());
    right.SetPosition({100, 0});
    RectTransform& inner = RectTransform::Create("Inner", RectTransform::Create("Middle", left));
    ExpectNear(inner.ToScreen(Vec2(0)), {700, 450});
    // Moves "Middle", the parent of the inner rectangle. It keeps its position relative to the
    // parent and not its place on the screen, so all below it jumps from 700 to 900.
    inner.ParentRect()->Object().SetParent(&right.Object());
    ExpectNear(inner.ToScreen(Vec2(0)), {900, 450});
    inner.Object().SetParent(nullptr);
    EXPECT_EQ(inner.Root(), nullptr);
}

TEST_F(RectTransforms, CanvasUnitsScaleWithThePicture) {
    const struct {
        int Width, Height;
        // The weight blends the scales of width and height as powers. For 2400 x 1080 they are 1.5
        // and 1.2, so 1.5^0.4 * 1.2^0.6 is about 1.312, and 2400 / 1.312 is about 1829. Weight 0
        // follows the width alone, weight 1 the height alone.
        float Weight, Units;
    } cases[] = {{1600, 900, 0.6f, 1600},     {3200, 1800, 0.6f, 1600}, {2400, 1080, 0.6f, 1829.2f},
                 {2048, 1536, 0.6f, 1346.4f}, {2048, 1536, 0, 1600},    {2048, 1536, 1, 1200}};
    for (const auto& [width, height, weight, units] : cases) {
        Display::SetSize(width, height);
        canvas.SetScaling({1600, 900}, weight);
        EXPECT_NEAR(canvas.Rect().Size().x, units, 0.5f) << width << " x " << height;
        ExpectNear(canvas.Rect().ToScreen(canvas.Rect().LocalRect().Max()), {width, height});
    }
}

TEST_F(RectTransforms, CanvasesAreListedFromTheLowestAndKnowWhatTheyDraw) {
    Canvas& above = Canvas::Create("Above", nullptr, 100);
    Canvas& below = Canvas::Create("Below", nullptr, -1);
    Canvas& nested = Canvas::Create("Nested", &canvas.Object(), 500);
    // The nested canvas is missing despite its order of 500, because it belongs to the canvas
    // above it.
    EXPECT_EQ(Canvas::All(), (std::vector<Canvas*>{&below, &canvas, &above}));

    const auto add = [](const char* name, RectTransform& parent) -> Graphic& {
        return RectTransform::Create(name, parent).Object().Add<HitArea>();
    };
    Graphic& first = add("First", canvas.Rect());
    Graphic& inside = add("Inside", nested.Rect());
    Graphic& child = add("Child", first.Rect());
    EXPECT_EQ(inside.Rect().Root(), &canvas);
    // Graphics follow the order of the tree, with parents before their children. "Nested" was
    // created before "First", so what it contains comes first.
    EXPECT_EQ(canvas.Graphics(), (std::vector<Graphic*>{&inside, &first, &child}));
    first.Object().MoveToBack();
    EXPECT_EQ(canvas.Graphics(), (std::vector<Graphic*>{&first, &child, &inside}));
    first.SetEnabled(false);
    // Disabling a graphic removes only itself; its child is still drawn. Moving it, in contrast,
    // took the child along.
    EXPECT_EQ(canvas.Graphics(), (std::vector<Graphic*>{&child, &inside}));
    inside.Object().Destroy();
    EXPECT_EQ(canvas.Graphics(), (std::vector<Graphic*>{&child}));

    above.Object().SetActive(false);
    below.Object().Destroy();
    EXPECT_EQ(Canvas::All(), (std::vector<Canvas*>{&canvas}));
}
} // namespace
