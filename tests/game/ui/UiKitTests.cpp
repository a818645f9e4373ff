/*
 * Checks the kit art and the code that picks, scales and names its sprites. A request for shape,
 * colour, state and size becomes a sprite cut from a texture, and the sprite's name records that
 * choice. Many tests therefore compare names, and TryParse reads them back. Expected numbers
 * depend on the built art, so a change to the pictures can require new numbers here.
 */
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/PillStyle.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/art/UiIcons.h"
#include "tests/game/GameFolder.h"
#include "tests/support/BuiltResources.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
// Resetting the statics after each test keeps sprites and reports of missing art from carrying
// over into the next.
struct UiKitTest : testing::Test {
    UiKitTest() { Resources::SetFolder(BuiltResources); }
    ~UiKitTest() override { Statics::ResetAll(); }

    // Turns null into "none", so a missing sprite fails the comparison instead of crashing the
    // test.
    static std::string NameOf(const Sprite* sprite) { return sprite ? sprite->Name() : "none"; }
};

// The rectangle of all pixels with at least this alpha.
Rect ArtIn(const Texture& texture, int alpha = 150) {
    // Both corners start at the wrong ends, so the first matching pixel sets them. If none matches
    // they stay crossed, and the edges are of no use.
    Int2 low(texture.Width(), texture.Height()), high(0);
    for (int y = 0; y < texture.Height(); ++y)
        for (int x = 0; x < texture.Width(); ++x)
            if (texture.Pixels()[static_cast<std::size_t>(y * texture.Width() + x)].A >= alpha) {
                low = glm::min(low, Int2(x, y));
                // The high corner is exclusive: a single pixel at (3, 5) gives 3 to 4 and 5 to 6,
                // so its width is 1.
                high = glm::max(high, Int2(x + 1, y + 1));
            }
    return Rect::FromCorners(low, high);
}
} // namespace

TEST_F(UiKitTest, EveryPieceExistsAndFillsItsFrame) {
    const Log::Recorder log;
    int pieces = 0;
    // Relies on Fill being the last shape. One added behind it would not be visited.
    for (int number = 0; number <= static_cast<int>(KitShape::Fill); ++number) {
        const auto shape = static_cast<KitShape>(number);
        const KitSpec& spec = KitPieces::SpecOf(shape);
        for (const std::string_view color : KitPieces::ColorsOf(shape))
            for (const bool pressed : {false, true}) {
                if (pressed && !KitPieces::CanSink(shape)) continue;
                ++pieces;
                const Sprite* sprite = UiKit::Get(shape, color, pressed, 3);
                ASSERT_TRUE(sprite) << KitPieces::TextureName(shape, color, pressed);
                const Texture& texture = *sprite->Image();
                // Dark art counts from a lower alpha, so that its fainter pixels are still part of
                // the measured area.
                const Rect art = ArtIn(texture, color == "Dark" ? 60 : 150);
                // A pressed piece keeps its low y edge, and its high edge comes in by 0.7 of the
                // lip: a lip of 20 would take 14 pixels.
                const float sunk = pressed ? 0.7f * spec.Lip : 0;
                EXPECT_EQ(texture.Height(), spec.ArtHeight + 2 * KitPieces::Margin) << sprite->Name();
                EXPECT_GT(texture.Width(), spec.Border.Left + spec.Border.Right) << sprite->Name();
                EXPECT_NEAR(art.X, KitPieces::Margin, 1) << sprite->Name();
                EXPECT_NEAR(art.XMax(), texture.Width() - KitPieces::Margin, 1) << sprite->Name();
                EXPECT_NEAR(art.Y, KitPieces::Margin, 2) << sprite->Name();
                EXPECT_NEAR(art.YMax(), texture.Height() - KitPieces::Margin - sunk, 1) << sprite->Name();
            }
    }
    // Counts each colour of each shape, and once more where the shape can sink. New art changes
    // this number.
    EXPECT_EQ(pieces, 118);
    EXPECT_EQ(log.All(), "");
}

TEST_F(UiKitTest, CutsArtAtTheScaleOfItsSize) {
    // For a pill the scale is 204 divided by the height, here about 3.0909. A height of 2 would
    // give 102, so the limit of 32 / 3 applies instead.
    EXPECT_FLOAT_EQ(UiKit::ScaleFor(KitShape::Pill, {400, 66}), 204 / 66.0f);
    EXPECT_FLOAT_EQ(UiKit::ScaleFor(KitShape::Pill, {200, 2}), 32 / 3.0f);
    EXPECT_NEAR(UiKit::ScaleFor(KitShape::Bean, {60, 60}), 4.0079f, 1e-4f);
    EXPECT_NEAR(UiKit::ScaleFor(KitShape::Plate, {300, 200}), 3.7143f, 1e-4f);

    const Sprite& pill = *UiKit::Get(KitShape::Pill, "Green", true, 204 / 66.0f);
    // P stands for pressed and N for not pressed. After @ comes the scale in thousandths, rounded,
    // so 3.0909 becomes 3091, and after p the padding in units.
    EXPECT_EQ(pill.Name(), "Kit_Pill_Green_P@3091p9");
    // About 96 - 27.82 = 68.18 pixels are cut away. Borders are measured from the new edge, so
    // they shrink by the same amount.
    const float cut = 96 - 9 * 204 / 66.0f; // leaves a margin of 9 units
    EXPECT_FLOAT_EQ(pill.Area().X, cut);
    EXPECT_FLOAT_EQ(pill.Border().Bottom, 197 - cut);
    EXPECT_FLOAT_EQ(pill.PixelsPerUnit(), 100 * (204 / 66.0f) / 1.5f);
    // 3.0911 also rounds to 3091, so the very same sprite comes back instead of a second cut.
    EXPECT_EQ(UiKit::Get(KitShape::Pill, "Green", true, 3.0911f), &pill);

    // Unusual requests fall back instead of failing. A badge has no pressed art, so it gives N.
    // The scale stops where padding times scale reaches 96: 96 / 9 = 10.667 and 96 / 20 = 4.8. A
    // scale of 0 rises to 0.5, and a colour that the shape lacks is replaced by another.
    EXPECT_EQ(NameOf(UiKit::Get(KitShape::Badge, "Red", true, 99)), "Kit_Badge_Red_N@10667p9");
    EXPECT_EQ(NameOf(UiKit::Get(KitShape::Badge, "Red", false, 99, 20)), "Kit_Badge_Red_N@4800p20");
    EXPECT_EQ(NameOf(UiKit::Get(KitShape::Plate, "Teal", false, 0)), "Kit_Plate_Navy_N@500p9");
    EXPECT_EQ(NameOf(UiKit::Get(KitShape::Fill, "Navy", false, 2)), "Kit_Fill_Green_N@2000p9");
    // A radius of 20 is half of 40, so the ends are fully round and the pill is chosen; a radius
    // of 10 gives the bean.
    EXPECT_EQ(NameOf(UiKit::Well(40, 20, true)), "Kit_WellPill_Light_N@3000p0");
    EXPECT_EQ(NameOf(UiKit::Well(40, 10, false)), "Kit_WellBean_Dark_N@7200p0");
}

TEST_F(UiKitTest, ReportsMissingArtOnce) {
    const GameFolder empty;
    const Log::Recorder log;
    EXPECT_EQ(UiKit::Get(KitShape::Pill, "Red", false, 2), nullptr);
    // A different scale needs the same missing texture, so it must not add a second report.
    EXPECT_EQ(UiKit::Get(KitShape::Pill, "Red", false, 3), nullptr);
    EXPECT_EQ(log.Count("[Quorbel] UI5 jöle kiti yok: Resources/Quorbel/Ui5Kit/Kit_Pill_Red_N"), 1);
    EXPECT_NE(UiArt::InsetDark(40, 20), nullptr); // without art, the shape is painted
}

TEST_F(UiKitTest, FindsThePieceForARoundedBox) {
    // The radius alone does not decide: 26 on a 52 square is a full circle and still gives a bean,
    // while 99 on a height of 66 is more than half and gives a pill.
    const struct {
        Vec2 Size;
        float Radius;
        const UiArt::PillStyle& Style;
        const char* Piece;
    } cases[] = {{{52, 52}, 26, UiArt::Gold, "Kit_Bean_Gold_N@3885p9"},
                 {{400, 66}, 33, UiArt::Glass, "Kit_Field_Navy_N@2636p9"},
                 {{400, 66}, 99, UiArt::Green, "Kit_Pill_Jade_N@3091p9"}, // large areas use a calmer colour
                 {{300, 200}, 20, UiArt::Red, "Kit_Plate_Red_N@3714p9"},
                 {{100, 60}, 10, UiArt::Teal, "Kit_Bean_Cyan_N@4008p9"}};
    for (const auto& [size, radius, style, piece] : cases) EXPECT_EQ(NameOf(UiArt::Pill(size, radius, style)), piece);
}

TEST_F(UiKitTest, KnowsTheColorOfEveryStyle) {
    UiArt::PillStyle own;
    // These styles are not among the named ones, so the answer has to come from the colours
    // themselves. A dark, half clear bottom is enough to turn grey into Ink.
    own.Top = own.Bottom = {0.5f, 0.5f, 0.5f};
    EXPECT_EQ(UiKit::ColorOf(own), "Grey");
    own.Bottom = {0.1f, 0.1f, 0.2f, 0.5f};
    EXPECT_EQ(UiKit::ColorOf(own), "Ink");
    own.Top = own.Bottom = {0.97f, 0.95f, 0.93f};
    EXPECT_EQ(UiKit::ColorOf(own), "White");
    EXPECT_EQ(UiKit::ColorOf(UiArt::Darker(UiArt::Orange, 0.1f)), "Orange");
    EXPECT_EQ(UiKit::ColorOf(UiArt::Mint), "Jade");
    EXPECT_EQ(UiKit::ColorOf(UiArt::CtaGreen), "Green");

    // Green becomes the calmer Jade on large areas, here at a width of 401 or a height of 61, and
    // stays Green at 100 by 50. Red keeps its name even at 900 by 900.
    EXPECT_EQ(UiKit::Tone("Green", {401, 50}, true), "Jade");
    EXPECT_EQ(UiKit::Tone("Green", {100, 50}, false), "Green");
    EXPECT_EQ(UiKit::Tone("Green", {100, 61}, false), "Jade");
    EXPECT_EQ(UiKit::Tone("Red", {900, 900}, true), "Red");
}

TEST_F(UiKitTest, ReadsShapeAndColorFromItsSpriteNames) {
    const Sprite* piece = UiKit::Get(KitShape::WellBean, "Light", false, 2.5f, 0);
    const std::optional<UiKit::Cut> cut = UiKit::TryParse(piece);
    ASSERT_TRUE(cut);
    EXPECT_EQ(cut->Shape, KitShape::WellBean);
    // An exact comparison works, because 2.5 is stored as 2500 thousandths and nothing is lost to
    // rounding.
    EXPECT_EQ(cut->Scale, 2.5f);
    EXPECT_EQ(cut->Padding, 0);
    EXPECT_EQ(UiKit::ColorOfSprite(piece), "Light");
    // Each name breaks one part of the pattern: nothing at all, only the prefix, an unknown shape,
    // no cut, no number after p, or another prefix.
    for (const char* name : {"", "Kit_", "Kit_Star_Red_N@1000p9", "Kit_Pill_Green_N", "Kit_Pill_Green_N@1p", "Ui_star"})
        EXPECT_FALSE(UiKit::TryParse(std::make_unique<Sprite>(name, nullptr, Rect()).get())) << name;
    EXPECT_FALSE(UiKit::TryParse(nullptr));
}

TEST_F(UiKitTest, HasAContentAreaInsideItsFace) {
    const UiKit::FaceWindow window = UiKit::Window(KitShape::Pill, {300, 80});
    // The area counts from the middle of the box. The left edge is at -150, so the inset there is
    // 5.49. The top, at -21.96 + 56.47 = 34.51, has the same inset, while the bottom leaves 18.04.
    // The radius is half the height, so the ends stay round.
    EXPECT_NEAR(window.Area.X, -144.51f, 0.01f);
    EXPECT_NEAR(window.Area.Y, -21.96f, 0.01f);
    EXPECT_NEAR(window.Area.Height, 56.47f, 0.01f);
    EXPECT_NEAR(window.CornerRadius, 28.24f, 0.01f);
}

TEST_F(UiKitTest, LiesBehindTheContentOfAPanel) {
    RectTransform& panel = RectTransform::Create("Panel", Canvas::Create("Canvas", nullptr, 0).Rect());
    panel.SetSizeDelta({300, 200});
    RectTransform::Create("Title", panel);
    const Image& kit = UiKit::AddStatic(panel, "Navy", {300, 200}, KitShape::Plate);
    // The title was there first, yet the kit image becomes child 0, because earlier children are
    // drawn behind later ones.
    EXPECT_EQ(&panel.Object().Child(0), &kit.Object());
    // The image is larger than the panel by the padding of 9 on each side: 300 + 18 and 200 + 18.
    EXPECT_EQ(kit.Rect().Size(), Vec2(318, 218));
    UiKit::SetStatic(panel, "Gold", {300, 200});
    EXPECT_EQ(UiKit::ColorOfSprite(kit.Art()), "Gold");
    // Has no effect, because this object has no kit art.
    UiKit::SetStatic(*panel.Object().Find("Title")->Get<RectTransform>(), "Gold", {300, 200});
}

// These margins make columns of icons line up along the edge of the screen.
TEST_F(UiKitTest, IconsKeepTheirSideMargins) {
    const std::pair<const char*, float> margins[] = {{"Events", 0.113f}, {"Friends", 0.014f}, {"Quests", 0.012f},
                                                     {"Shop", 0.104f},   {"Norble", 0.041f},  {"Wardrobe", 0.027f}};
    for (const auto& [name, margin] : margins) {
        const Sprite* icon = UiIconArt::Get(name);
        ASSERT_TRUE(icon) << name;
        EXPECT_EQ(icon->Name(), std::string("Icon_") + name);
        const Rect art = ArtIn(*icon->Image());
        const auto width = static_cast<float>(icon->Image()->Width());
        // Margins are shares of the picture's width, the same left and right, so the test holds at
        // other resolutions. At a width of 1000, 0.113 would be 113 pixels, give or take 5.
        EXPECT_NEAR(art.X / width, margin, 0.005f) << name;
        EXPECT_NEAR(1 - art.XMax() / width, margin, 0.005f) << name;
    }
    for (const char* name :
         {"Settings", "Damla", "Kristal", "Leaderboard", "Gift", "Crown", "Bolt", "Ticket", "Room", "Menu", "Info"})
        EXPECT_TRUE(UiIconArt::Get(name)) << name;
    EXPECT_FALSE(UiIcons::IsColored(UiIcon::Play)); // a plain symbol, which buttons tint
}
