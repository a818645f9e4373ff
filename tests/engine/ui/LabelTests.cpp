/*
 * Draws labels into pictures and checks the pixels, sizes and draw calls that result. A test
 * places a label with Write, changes its material, gradient or style, and calls ShowAll for a
 * picture. Extent then finds the rectangle of the pixels in one colour, and ExpectAround compares
 * it with the ink bounds that the label itself reports. Tests of batching read the canvas mesh
 * instead, and the test of preferred sizes draws nothing.
 */
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "tests/support/CanvasTest.h"

namespace {
struct Labels : CanvasTest {
    Material look{"Look", nullptr};

    // The rectangle is relative to the whole canvas. Labels keep their default material until a
    // test passes another to SetLook.
    Label& Write(Rect at, std::string_view text, float size) {
        Label& label = Place(canvas.Rect(), at).Object().Add<Label>();
        label.SetText(text);
        label.SetStyle({.Face = Font::Get(FontRole::Display),
                        .Size = size,
                        .Align = TextAlign::Center,
                        .Anchor = TextAnchor::Capline});
        return label;
    }
    // Tests may call this after SetLook, as the outline test does: the label must show values that
    // its material gets later.
    void Set(const char* property, auto value) { look.Set(PropertyId(property), value); }
    Picture ShowAll() {
        // Rebuilding comes first because it makes the labels ask for their letters. Finish then
        // completes those letters, so that the picture does not depend on how fast they are
        // painted.
        Canvas::RebuildAll();
        Glyphs::Finish();
        return Show();
    }
    // The rectangle around all pixels that pass a check.
    static Rect Extent(const Picture& picture, const std::function<bool(Color32)>& passes) {
        // Starts inside out, so the first passing pixel sets both corners. If none passes, the
        // corners stay far from any real ink and comparisons with it fail.
        Vec2 low(1e9f), high(-1e9f);
        for (int y = 0; y < picture.Height; ++y)
            for (int x = 0; x < picture.Width; ++x)
                if (passes(picture.At(x, y))) {
                    low = glm::min(low, Vec2(x, y));
                    // Adds 1 because a pixel covers a whole unit: a single pixel at 5 gives a
                    // width of 1 and not 0.
                    high = glm::max(high, Vec2(x + 1, y + 1));
                }
        return Rect::FromCorners(low, high);
    }
    // Positive distances mean that the shown pixels reach beyond the ink. With ink from 100 to 200
    // and 9 on both sides, they span 91 to 209, give or take a pixel.
    static void ExpectAround(const Rect& shown, const Rect& ink, float left, float below, float right, float above) {
        EXPECT_NEAR(ink.X - shown.X, left, 1);
        EXPECT_NEAR(ink.Y - shown.Y, below, 1);
        EXPECT_NEAR(shown.XMax() - ink.XMax(), right, 1);
        EXPECT_NEAR(shown.YMax() - ink.YMax(), above, 1);
    }
};

TEST_F(Labels, OutlineAndShadowHaveTheSizeInTheirMaterial) {
    Label& label = Write({40, 10, 240, 160}, "H", 150);
    label.SetLook(look);
    Set("_FaceDilate", 0.25f);
    Set("_OutlineWidth", 0.25f);
    Set("_OutlineColor", Color(1, 0, 0));
    Set("_UnderlayColor", Color(0, 0, 1));
    Set("_UnderlayOffsetX", 0.0f);
    Set("_UnderlayOffsetY", -0.4f);
    Set("_UnderlayDilate", 0.25f);
    look.SetKeyword("OUTLINE_ON", true);
    look.SetKeyword("UNDERLAY_ON", true);

    const Picture picture = ShowAll();
    const Rect ink = label.Rect().ScreenRect(label.InkBounds());
    // Both scale with the font size: the outline reaches 0.06 * 150 = 9 pixels and the shadow
    // drops by 0.048 * 150 = 7.2.
    const float reach = 0.06f * 150, drop = 0.048f * 150;
    // Only the white face has green, as the outline is red and the shadow blue. Red therefore
    // finds face and outline together, and blue without red finds the shadow alone.
    ExpectAround(Extent(picture, [](Color32 c) { return c.G > 128; }), ink, 0, 0, 0, 0);
    ExpectAround(Extent(picture, [](Color32 c) { return c.R > 128; }), ink, reach, reach, reach, reach);
    const Rect shadow = Extent(picture, [](Color32 c) { return c.B > 128 && c.R < 64; });
    // The shadow is as wide as the outlined letter and also shifted down, so it ends 9 + 7.2 =
    // 16.2 pixels below the ink.
    EXPECT_NEAR(ink.Y - shadow.Y, reach + drop, 1);
}

TEST_F(Labels, HideTheOutlineBehindFadingLetters) {
    Label& label = Write({40, 10, 240, 160}, "I", 150);
    label.SetLook(look);
    Set("_FaceDilate", 0.25f);
    Set("_OutlineWidth", 0.25f);
    Set("_OutlineColor", Color(1, 0, 0));
    look.SetKeyword("OUTLINE_ON", true);
    label.Object().Add<CanvasGroup>().SetAlpha(0.5f);
    const Picture picture = ShowAll();
    const Vec2 middle = label.Rect().ScreenRect(label.InkBounds()).Center();
    // White at half alpha over black gives 0.5 * 255 = 127.5, rounded to 128. Red shining through
    // from behind the face would raise the red channel above the other two.
    EXPECT_EQ(picture.At(static_cast<int>(middle.x), static_cast<int>(middle.y)), Color32(128, 128, 128));
}

TEST_F(Labels, GradientRunsDownTheCapitals) {
    Label& label = Write({40, 10, 240, 160}, "I", 150);
    label.SetGradient(TextGradient{{1, 0, 0}, {1, 0, 0}, {0, 0, 1}, {0, 0, 1}});
    const Picture picture = ShowAll();
    const Rect ink = label.Rect().ScreenRect(label.InkBounds());
    // The share counts from the bottom of the ink, so 0.95 is close to the top, where the first
    // two colours of the gradient belong.
    const auto at = [&](float share) {
        return picture.At(static_cast<int>(ink.Center().x), static_cast<int>(ink.Y + ink.Height * share));
    };
    EXPECT_GT(at(0.95f).R, 230);
    EXPECT_NEAR(at(0.5f).R, 128, 8);
    EXPECT_NEAR(at(0.5f).B, 128, 8);
    EXPECT_GT(at(0.05f).B, 230);
}

TEST_F(Labels, ShareADrawCallWithOtherLabelsAndImages) {
    Material other("Other", look);
    other.Set(PropertyId("_FaceDilate"), 0.2f);
    AddImage({0, 0, 320, 180}, {0, 0, 1}).SetSprite(MakeSprite(Paint(40, 40, Color::White)));
    Write({0, 0, 160, 90}, "One", 40).SetLook(look);
    Write({20, 10, 160, 90}, "Two", 30).SetLook(other);
    // Keeps its default material, so the one batch has to hold three different looks as well as an
    // image with a sprite. The labels overlap the image and partly each other.
    Write({100, 60, 160, 90}, "Three", 20);
    ShowAll();
    EXPECT_EQ(canvas.Mesh().Batches.size(), 1u);
}

TEST_F(Labels, OnlyLargeLettersNeedMoreWork) {
    Label& label = Write({0, 0, 320, 180}, "O", 100);
    const auto isDear = [this] {
        ShowAll();
        return canvas.Mesh().Batches.at(0).HasLargeFields;
    };
    EXPECT_FALSE(isDear());
    // The font size stays 100, but the letter now covers 1.5 times as much, like one of size 150.
    // The size on the screen decides, not the one in the style.
    label.Rect().SetScale(1.5f);
    EXPECT_TRUE(isDear());
}

TEST_F(Labels, AppearOnceTheirLettersArePainted) {
    Write({0, 0, 320, 180}, "\u03A9", 150); // a letter that is not painted in advance
    Canvas::RebuildAll();
    Glyphs::Finish();
    EXPECT_GT(Extent(Show(), [](Color32 c) { return c.R > 128; }).Width, 40);
    // A further rebuild must leave the version alone when nothing has changed, or the mesh would
    // be renewed for nothing.
    const std::uint32_t version = canvas.Mesh().Version;
    Canvas::RebuildAll();
    EXPECT_EQ(canvas.Mesh().Version, version);
}

TEST_F(Labels, KnowTheirPreferredSizeAtOnce) {
    Label& label = Write({40, 10, 240, 100}, "Play", 40);
    label.Rect().SetPivot({1, 0});
    const Vec2 bare = label.PreferredSize();
    label.SetMargins({10, 5, 30, 0});
    // Margins add to the text: 10 + 30 = 40 in width and 5 + 0 = 5 in height.
    EXPECT_EQ(label.PreferredSize(), bare + Vec2(40, 5));
    EXPECT_GT(label.PreferredSize("Play again").x, label.PreferredSize().x + 20);
    label.Restyle([](TextStyle& style) { style.Align = TextAlign::Right; });
    EXPECT_NEAR(label.InkBounds().XMax(), -30, 3) << "from its pivot in the lower right corner";
    label.Restyle([](TextStyle& style) { style.AutoSize = true, style.MinSize = 8, style.MaxSize = 200; });
    // The margins leave 200 x 95 for the word, so it can grow beyond its former size of 40. At a
    // width of 70 only 30 remain, which forces it below 30.
    EXPECT_GT(label.ShownSize(), 60);
    label.Rect().SetSize({70, 100});
    EXPECT_LT(label.ShownSize(), 30);
}
} // namespace
