/*
 * Fills a page with widgets from the kit, photographs it and checks the picture by its pixels.
 * Each test places its widgets by hand in a grid, lets animations settle where there are any, and
 * takes the picture through Look, which also hands it to Save. The checks are loose on purpose:
 * colours may be somewhat off, icons must merely differ enough, and the full screen has to stay
 * within a budget of draw calls. Each test runs once for each screen size listed at the end.
 */
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "tests/game/support/ScreenPictures.h"
#include "tests/game/support/UiStage.h"

#include <algorithm>
#include <fmt/format.h>

// Sheets of buttons, panels and icons in the sizes that real screens use. Pictures are saved for a check by eye when
// QUORBEL_PICTURES names a folder.
namespace {

// The base class and the stage get the same size, so places on the screen can be used as pixels of
// the picture. The plain sky lies behind the widgets, because it is created first.
struct KitPictures : ScreenPictures, testing::WithParamInterface<Int2> {
    KitPictures() : ScreenPictures(GetParam()), stage(GetParam()) {
        Ui::Stretch(Ui::CreatePlain("Sky", UiStage::Page(), {0.35f, 0.78f, 0.9f}, {}).Rect());
    }

    // A place measured from the upper left corner of the page.
    static UiPlace At(Vec2 corner, Vec2 size) { return {{0, 1}, {0, 1}, {corner.x, -corner.y}, size}; }

    Picture Look(std::string_view name) {
        Picture picture = Photograph();
        // The size is part of the name, so the runs for different screens do not overwrite each
        // other's pictures.
        Save(fmt::format("{}_{}x{}", name, picture.Width, picture.Height), picture);
        return picture;
    }
    // The centre is cut down to whole pixels and must lie within the picture.
    static Color32 MiddleOf(const Picture& picture, const RectTransform& rect) {
        const Int2 middle(rect.ScreenRect().Center());
        return picture.At(middle.x, middle.y);
    }

    UiStage stage;
};
} // namespace

TEST_P(KitPictures, ShowCapsulesAndBubblesInEveryColor) {
    struct Shown {
        RectTransform& Rect;
        Color32 Wanted;
    };
    std::vector<Shown> all;
    // The upper left corner of the cell for one colour. Cells are 262 apart, so six fit into a
    // row: the sixth starts at 1330, and the step to 1592 passes 1500 and begins the next row.
    Vec2 corner(20, 20);
    for (const auto& [name, reference] : JellyPieces::Colors()) {
        const bool isGlass = name == "Glass";
        // Both ends get the same colour, so the middle of the body can be compared with it. Only
        // glass is slightly translucent at the bottom.
        const UiArt::PillStyle style{.Top = reference, .Bottom = reference.WithAlpha(isGlass ? 0.9f : 1)};
        for (const bool held : {false, true}) {
            const auto add = [&](Vec2 at, Vec2 size, UiJellyBody::Kind kind) {
                RectTransform& rect = Ui::CreateRect("Body", UiStage::Page(), At(corner + at, size));
                UiJellyBody::Create(rect, style, size, kind).SetHeld(held);
                all.push_back({rect, Color32(reference)});
            };
            // The held body of each kind goes beside or below the one at rest. The large capsules
            // end at 148 + 84 = 232, just above the bubbles at 240, which end at 340 and so stay
            // within the 380 of a row.
            add({held ? 130 : 0, 0}, {120, 44}, UiJellyBody::Kind::Capsule);
            add({0, held ? 148 : 56}, {240, 84}, UiJellyBody::Kind::Capsule);
            add({held ? 130 : 10, 240}, {100, 100}, UiJellyBody::Kind::Bubble);
        }
        corner.x += 262;
        if (corner.x > 1500) corner = {20, corner.y + 380};
    }
    stage.Run(1);
    const Picture picture = Look("jelly");
    // The tolerance leaves room for the shading that is painted over the plain colour.
    for (const auto& [rect, wanted] : all) EXPECT_TRUE(Near(MiddleOf(picture, rect), wanted, 70));
}

TEST_P(KitPictures, ShowSmallIconsThatDiffer) {
    const char* names[] = {"Crown",  "Bolt", "Damla",    "Kristal",     "Gift",   "Ticket",
                           "Room",   "Star", "Settings", "Leaderboard", "Events", "Friends",
                           "Quests", "Shop", "Norble",   "Wardrobe",    "Menu",   "Info"};
    // Holds the icons of size 40, in the order of the names, so that an index finds both the icon
    // and its name.
    std::vector<const RectTransform*> small;
    float x = 16;
    for (const char* name : names) {
        float y = 16;
        for (const float size : {80.0f, 64.0f, 52.0f, 40.0f, 28.0f}) {
            const Image& icon =
                Ui::CreateImage(name, UiStage::Page(), UiIconArt::Get(name), Color::White, At({x, y}, Vec2(size)));
            if (size == 40) small.push_back(&icon.Rect());
            y += size + 16;
        }
        // With 18 columns the last one starts at 16 + 17 x 87 = 1495 and ends at 1575, within a
        // page 1600 wide.
        x += 87;
    }
    x = 20;
    // A row of large icons for the eye. They are not compared.
    for (const char* name : {"Crown", "Bolt", "Norble", "Friends", "Gift", "Star"})
        Ui::CreateImage(name, UiStage::Page(), UiIconArt::Get(name), Color::White,
                        At({std::exchange(x, x + 262), 400}, Vec2(240)));

    const Picture picture = Look("icons");
    // Reads the square of an icon from the picture, with the sky around its shape. Two icons share
    // that background, so differences come from the icons themselves.
    const auto pixels = [&](const RectTransform& icon) {
        std::vector<Color32> seen;
        const Int2 corner(icon.ScreenRect().Min()), size(icon.ScreenRect().Size());
        for (int row = 0; row < size.y; ++row)
            for (int column = 0; column < size.x; ++column)
                seen.push_back(picture.At(corner.x + column, corner.y + row));
        return seen;
    };
    // Compares each pair once and no icon with itself, which makes 18 x 17 / 2 = 153 pairs.
    for (std::size_t one = 0; one < small.size(); ++one)
        for (std::size_t other = 0; other < one; ++other) {
            const std::vector<Color32> a = pixels(*small[one]), b = pixels(*small[other]);
            std::size_t different = 0;
            // Cutting to whole pixels can make two squares differ slightly in size, so the loop
            // stops at the shorter list.
            for (std::size_t pixel = 0; pixel < std::min(a.size(), b.size()); ++pixel)
                different += !Near(a[pixel], b[pixel], 60);
            // More than a fifth of the pixels must differ. In a square of 40 x 40 pixels that is
            // more than 320 of 1600.
            EXPECT_GT(different, a.size() / 5) << names[one] << " looks like " << names[other];
        }
}

// Shows more widgets at once than any real screen.
TEST_P(KitPictures, DrawAFullScreenInFewDrawCalls) {
    // The labels use several scripts, so that glyphs from different fonts take part in the count
    // of draw calls.
    const std::pair<const char*, const UiArt::PillStyle&> styles[] = {
        {"Play again", UiArt::Green}, {"Değiştir", UiArt::Jade}, {"Menu", UiArt::White},   {"Private", UiArt::Purple},
        {"Invite", UiArt::Pink},      {"Leave", UiArt::Red},     {"Hatch", UiArt::Orange}, {"Equip", UiArt::Teal},
        {"Играть", UiArt::Grey},      {"あそぶ", UiArt::Navy},   {"العب", UiArt::Ink},     {"Buy", UiArt::Gold},
        {"다시!", UiArt::Blue}};
    RectTransform& page = UiStage::Page();
    Vec2 corner(16, 16);
    for (const auto& [label, style] : styles) {
        for (const bool held : {false, true}) {
            // Each style gets a hero, a pill and a bean, at rest and held, which makes 13 x 2 x 3
            // = 78 buttons.
            const auto add = [&](std::string_view text, Vec2 at, Vec2 size, KitShape shape) {
                UiButton& button = Ui::CreateButton("Button", page, {{}, style}, At(corner + at, size));
                button.SetLabel(text);
                button.Jelly->SetShape(shape);
                button.Jelly->SetHeld(held);
            };
            add(label, {0, held ? 110 : 0}, {210, 100}, KitShape::Hero);
            add(label, {0, held ? 280 : 220}, {150, 52}, KitShape::Pill);
            add({}, {158, held ? 280 : 220}, {52, 52}, KitShape::Bean);
        }
        corner.x += 224;
        // Seven styles fit into the first row. The other six leave the last place of the second
        // row empty.
        if (corner.x > 1400) corner = {16, corner.y + 350};
    }
    // That empty place starts at 1360, and the two plates go there, one below the other. The
    // height is still that of the second row.
    corner.x = 1360;
    for (const auto& [label, style] : {styles[2], styles[9]}) {
        Ui::CreatePanel("Plate", page, style, At(corner, {210, 170}));
        corner.y += 180;
    }
    float x = 30;
    for (const UiArt::PillStyle& style :
         {UiArt::Green, UiArt::Gold, UiArt::Pink, UiArt::Teal, UiArt::Purple, UiArt::Orange}) {
        // The position also serves as a source of different values: the bars run from 30 / 1300 =
        // 0.02 to 1150 / 1300 = 0.88, and the badges from 2 to 95.
        UiProgressBar::Create("Bar", page, style, true, At({x, 720}, {150, 30})).SetValue(x / 1300, true);
        UiBadge& badge = UiBadge::AttachInline(Ui::CreateRect("Holder", page, At({x + 190, 735}, Vec2(0))));
        badge.SetCount(static_cast<int>(x) / 12);
        x += 224;
    }
    stage.Run(1.5f);
    Look("kit");
    // Read after Look, so the counters belong to the picture that was just drawn. The limits hold
    // only while widgets are drawn together in batches: the buttons alone outnumber the draw calls
    // allowed.
    EXPECT_LE(renderer->Counters().DrawCalls, 50);
    EXPECT_LE(renderer->Counters().TextureChanges, 20);
}

// The size becomes the end of each test's name, such as 1600x900. GoogleTest needs these names to
// be unique and made of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Sizes, KitPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
