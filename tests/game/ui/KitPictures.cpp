/*
 * Lays out the pieces of the game's interface on three sheets: controls and panels, icons, and
 * jelly bodies in their colours. Each test sets up a UiStage, fills its page over a plain
 * background and steps frames so that motion can settle. Show then rebuilds the canvases, draws
 * their meshes and, on request, writes the picture to disk. The Add functions share no layout
 * state: their coordinates are set by hand to fit side by side on one page, so a block that moves
 * or grows can cover its neighbour.
 */
#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiIcons.h"
#include "game/ui/UiJellyBody.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToggle.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/Screen.h"

#include <cstdlib>
#include <fmt/format.h>

namespace {
// Sheets of everything that screens are made of. For eyes: QUORBEL_PICTURES names a folder.
struct KitPictures : ScreenTest, testing::WithParamInterface<Int2> {
    KitPictures() : ScreenTest(GetParam().x, GetParam().y) {}

    // Anchor and pivot are both the top left corner, and y is negated because the interface counts
    // upwards. So callers give x to the right and y down, as on paper.
    static UiPlace At(float x, float y, Vec2 size) { return {{0, 1}, {0, 1}, {x, -y}, size}; }

    Picture Show(std::string_view what) {
        // One pass is not enough: the first rebuild can ask for glyphs that Finish then completes,
        // and the second builds the meshes with them.
        for (int pass = 0; pass < 2; ++pass) {
            Canvas::RebuildAll();
            Glyphs::Finish();
        }
        // These pointers lead into the canvases, so no canvas may go away before Draw has run.
        std::vector<const CanvasMesh*> meshes;
        for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
        Picture picture = Draw(meshes);
        // Without the variable the sheet is still laid out and drawn, but no file appears. With
        // it, the size in the name keeps the runs apart, as in kit_1600x900.png and
        // kit_1280x590.png.
        if (const char* folder = std::getenv("QUORBEL_PICTURES")) {
            ImageFile::Save(fmt::format("{}/{}_{}x{}.png", folder, what, picture.Width, picture.Height), picture).Detach();
            // The save was detached, so this waits for it; otherwise the test could end before the
            // file is written.
            ImageFile::FinishSaving();
        }
        return picture;
    }
};

void AddButtons(RectTransform& page) {
    using namespace UiArt;
    const auto at = KitPictures::At;
    const auto pair = [&](const char* label, const UiArt::PillStyle& style, float x, float y, Vec2 size, float down, Vec2 shift, UiIcon icon = UiIcon::None, KitShape shape = KitShape::Pill) {
        // Makes the button twice, at rest and held. Only the held copy moves, by down and shift:
        // "Play again" rests at y 164 and is held at 164 + 84 = 248, while PLAY rests at x 30 and
        // is held beside it at 30 + 404 = 434.
        for (const bool held : {false, true}) {
            UiButton& button = Ui::CreateFreeButton(label, page, label, 20, style, at(x + (held ? shift.x : 0), y + (held ? down : 0) + (held ? shift.y : 0), size), icon);
            button.Jelly->SetShape(shape);
            button.Jelly->SetHeld(held);
        }
    };
    // The two tall buttons put their held copies to the right. The row below uses down instead,
    // which ends at 248 + 66 = 314 and leaves room for the small buttons at 338.
    pair("PLAY", Gold, 30, 24, {380, 116}, 0, {404, 0}, UiIcon::None, KitShape::Hero);
    pair("JOIN", Blue, 838, 24, {354, 116}, 0, {378, 0}, UiIcon::None, KitShape::Hero);
    pair("Play again", Green, 30, 164, {284, 66}, 84, {}, UiIcon::Play);
    pair("Menu", White, 334, 164, {204, 66}, 84, {}, UiIcon::Home);
    pair("Private", Purple, 558, 164, {214, 66}, 84, {});
    pair("Invite", Pink, 792, 164, {206, 66}, 84, {}, UiIcon::Plus);
    pair("Leave", Red, 1018, 164, {170, 66}, 84, {});
    pair("Hatch", Orange, 1210, 164, {170, 66}, 84, {});
    pair("Equip", Teal, 1400, 164, {170, 66}, 84, {});
    float x = 30;
    // The labels mix Latin, Cyrillic, Japanese and Arabic letters, so the sheet also shows text of
    // different scripts on a button. std::exchange hands out the old x and moves on: 30, 190, 350
    // and so forth.
    for (const auto& [label, style] : std::initializer_list<std::pair<const char*, const PillStyle&>>{{"Değiştir", Jade}, {"Играть", Grey}, {"あそぶ", Navy}, {"العب", Ink}, {"다시!", Pink}})
        Ui::CreateFreeButton("Small", page, label, 20, style, at(std::exchange(x, x + 160), 338, {146, 54}));
    x = 30;
    for (const auto& [label, style] : std::initializer_list<std::pair<const char*, const PillStyle&>>{{"Free", Green}, {"Buy", Gold}, {"Wear", Teal}, {"Add", Blue}, {"Open", Purple}, {"Mute", Red}})
        Ui::CreateFreeButton("Tiny", page, label, 20, style, at(std::exchange(x, x + 133), 412, {118, 44}));
    const std::pair<UiIcon, const PillStyle&> round[] = {{UiIcon::Pause, Purple}, {UiIcon::Forward, Blue}, {UiIcon::Plus, Green}, {UiIcon::Close, Red}, {UiIcon::Check, Gold}};
    x = 30;
    for (const auto& [icon, style] : round) {
        // The side is passed as its own argument, so the place leaves its size empty. The step of
        // 91 is less than the side of 100, so the boxes of neighbours overlap a little.
        Ui::CreateIconButton("Round", page, icon, style, 100, at(x, 478, {}));
        Ui::CreateIconButton("Round", page, icon, style, 100, at(x, 574, {})).Jelly->SetHeld(true);
        x += 91;
    }
    // A row of shrinking buttons with sides 70, 59, 48, 37 and 26. Each counts as 0.78 of its
    // side, both for the step to the next and for centring in a band 54 high: side 26 takes 20.28,
    // so it starts (54 - 20.28) / 2 = 16.86 below 478.
    float side = 70, left = 496;
    for (const auto& [icon, style] : round) {
        Ui::CreateIconButton("Round", page, icon, style, side, at(left, 478 + (54 - 0.78f * side) / 2, {}));
        left += 0.78f * side + 14;
        side -= 11;
    }
}

void AddBadgesAndBars(RectTransform& page) {
    float x = 506;
    for (const auto& [mark, color] : std::initializer_list<std::pair<int, const char*>>{{3, "Red"}, {12, "Red"}, {100, "Red"}, {1, "Gold"}, {5, "Green"}}) {
        // The holder is a single unit wide and high with its pivot in the middle, so it only marks
        // the point around which the badge is placed.
        RectTransform& holder = Ui::CreateRect("Holder", page, {{0, 1}, {0.5f, 0.5f}, {x, -574}, {1, 1}});
        UiBadge& badge = UiBadge::AttachInline(holder);
        badge.SetColor(color);
        badge.SetCount(mark);
        // Has to follow SetCount, so that the mark replaces the number 1.
        if (mark == 1) badge.SetMark("!");
        x += 62;
    }
    int index = 0;
    for (const UiArt::PillStyle& style : {UiArt::Green, UiArt::Gold, UiArt::Pink, UiArt::Teal, UiArt::Purple, UiArt::Orange}) {
        // Three bars to a row. Index 4 falls in column 1 of row 1, at x 486 + 106 = 592 and y 606
        // + 28 = 634, with a value of 0.8.
        UiProgressBar& bar = UiProgressBar::Create("Bar", page, style, true, KitPictures::At(486 + static_cast<float>(index % 3) * 106, 606 + static_cast<float>(index / 3) * 28, {98, 20}));
        bar.SetValue(0.4f + 0.1f * static_cast<float>(index), true);
        ++index;
    }
}

void AddPlates(RectTransform& page) {
    const auto at = KitPictures::At;
    // Everything below takes the card as parent, so its positions count from the card and not from
    // the page.
    RectTransform& card = Ui::CreatePanel("Settings", page, UiArt::CardStyle, at(852, 338, {718, 322})).Root;
    Ui::CreateLabel("Title", card, "Settings", UiTheme::TitleLook(), 40, {{0.5f, 1}, {0.5f, 0.5f}, {0, -50}, {400, 50}});
    for (int row = 0; row < 2; ++row) {
        // The rows start at 78 and 148, and the second ends at 210. The Done button reaches 30 +
        // 66 = 96 up from the bottom of a card 322 high, so it starts at 226 and leaves a gap of
        // 16.
        const float top = 78 + 70 * static_cast<float>(row);
        RectTransform& well = Ui::CreateInset("Row", card, false, 20, at(40, top, {638, 62})).Rect();
        Ui::CreateLabel("Name", well, row ? "Vibration" : "Music", UiTheme::BodyOnLight(), 25, {{0, 0.5f}, {0, 0.5f}, {30, 0}, {300, 40}}, Ui::LeftOfCenter);
        // True for Music and false for Vibration, so that both states of the switch are on the
        // sheet.
        UiToggle::Create("Switch", well, row == 0, {{1, 0.5f}, {1, 0.5f}, {-18, 0}, UiToggle::Size});
    }
    Ui::CreateFreeButton("Done", card, "Done", 34, UiArt::Green, {{0.5f, 0}, {0.5f, 0}, {0, 30}, {306, 66}});

    float x = 512;
    const std::tuple<const UiArt::PillStyle&, const char*, const char*> cards[] = {{UiArt::White, "Friends", "Join"}, {UiArt::Purple, "Kristal", "500"}, {UiArt::Pink, "Wardrobe", "1,200"}, {UiArt::Orange, "Leaderboard", "Ranks"}};
    // Plates are 170 wide and 188 apart, so the gap is 18 and the last one ends at 1076 + 170 =
    // 1246, before the currency fields at 1380.
    for (const auto& [style, art, label] : cards) {
        RectTransform& plate = Ui::CreatePanel("Plate", page, style, at(x, 690, {170, 180})).Root;
        Ui::CreateImage("Art", plate, UiIconArt::Get(art), Color::White, {{0.5f, 0.5f}, {0.5f, 0.5f}, {0, 22}, {90, 90}});
        Ui::CreateFreeButton("Buy", plate, label, 22, UiArt::Gold, {{0.5f, 0}, {0.5f, 0}, {0, 24}, {120, 44}});
        x += 188;
    }
}

void AddTilesAndFields(RectTransform& page) {
    const auto at = KitPictures::At;
    const std::tuple<const UiArt::PillStyle&, const char*, const char*, float> tiles[] = {{UiArt::Purple, "Gift", "Daily", 1.0f}, {UiArt::Blue, "Quests", "Quests", 0.4f}};
    float x = 30;
    for (const auto& [style, art, label, value] : tiles) {
        // The button's own label stays empty, because the tile places its text, bar and picture
        // itself.
        UiButton& tile = Ui::CreateFreeButton("Tile", page, "", 24, style, at(x, 740, {214, 112}));
        tile.Jelly->SetShape(KitShape::Bean);
        // Children go into Content rather than the button, since Content is the part that moves
        // when the button sinks.
        RectTransform& content = *tile.Content;
        Ui::CreateLabel("Label", content, label, UiTheme::PunchLook(), 24, {{1, 1}, {0.5f, 0.5f}, {-58, -34}, {96, 30}});
        // Stands 8 units above the lip, whose height depends on the shape. That is why SetShape
        // has to come first.
        UiProgressBar::Create("Bar", content, UiArt::Gold, true, {{0.5f, 0}, {0.5f, 0}, {0, tile.Jelly->LipUnits() + 8}, {188, 30}}).SetValue(value, true);
        Ui::CreateImage("Art", content, UiIconArt::Get(art), Color::White, {{0, 1}, {0.5f, 0.5f}, {56, 4}, {110, 110}});
        x += 236;
    }
    for (int row = 0; row < 3; ++row) {
        const char* art[] = {"Damla", "Kristal", "Crown"};
        const char* amount[] = {"12,480", "240", "36"};
        const float width = 196;
        RectTransform& field = Ui::CreateRect("Currency", page, at(1380, 690 + 62 * static_cast<float>(row), {width, 54}));
        UiKit::AddStatic(field, "Navy", {width, 54}, KitShape::Field);
        // The face of a field is not centred in its box. Each child adds this lift to its y, or it
        // would sit off the middle of the face.
        const float lift = UiKit::FaceLift(KitShape::Field, {width, 54});
        // The pivot is the centre, so an icon 52 wide at x 12 sticks out of the field by 14 on the
        // left.
        Ui::CreateImage("Icon", field, UiIconArt::Get(art[row]), Color::White, {{0, 0.5f}, {0.5f, 0.5f}, {12, lift + 2}, {52, 52}});
        Ui::CreateLabel("Amount", field, amount[row], UiTheme::PunchLook(), 30, {{0.5f, 0.5f}, {0.5f, 0.5f}, {0, lift}, {120, 40}});
        Ui::CreateIconButton("More", field, UiIcon::Plus, UiArt::Green, 46, {{1, 0.5f}, {1, 0.5f}, {-6, lift}, {}});
    }
}

TEST_P(KitPictures, ShowEveryPiece) {
    UiStage stage(GetParam());
    RectTransform& page = UiStage::Page();
    // Created first, so that it lies behind the pieces added later.
    Ui::Stretch(Ui::CreatePlain("Sky", page, {0.35f, 0.78f, 0.9f}, {}).Rect());
    AddButtons(page);
    AddBadgesAndBars(page);
    AddPlates(page);
    AddTilesAndFields(page);
    // Held buttons sink over several frames, so a picture taken at once would show them on their
    // way.
    stage.Run(1.5f);
    Show("kit");
}

TEST_P(KitPictures, ShowIconsAtEverySize) {
    UiStage stage(GetParam());
    RectTransform& page = UiStage::Page();
    Ui::Stretch(Ui::CreatePlain("Sky", page, {0.35f, 0.78f, 0.9f}, {}).Rect());
    float x = 20;
    for (const char* art : {"Crown", "Bolt", "Damla", "Kristal", "Gift", "Ticket", "Room", "Settings", "Leaderboard", "Events", "Friends", "Quests", "Shop", "Norble", "Wardrobe", "Menu", "Info"}) {
        float y = 20;
        // Each column goes down through the sizes and ends at 322 + 28 = 350, clear of the large
        // icons at 400. Columns are 92 apart for a largest icon of 90; the seventeenth ends at
        // 1582, so one more would leave a page 1600 wide.
        for (const float size : {90.0f, 64.0f, 52.0f, 40.0f, 28.0f}) {
            Ui::CreateImage("Icon", page, UiIconArt::Get(art), Color::White, KitPictures::At(x, y, Vec2(size)));
            y += size + 14;
        }
        x += 92;
    }
    x = 20;
    for (const char* art : {"Crown", "Bolt", "Norble", "Friends", "Gift", "Wardrobe"}) {
        Ui::CreateImage("Icon", page, UiIconArt::Get(art), Color::White, KitPictures::At(x, 400, Vec2(240)));
        x += 250;
    }
    stage.Run(0.1f);
    Show("icons");
}

TEST_P(KitPictures, ShowCapsulesAndBubblesInEveryColor) {
    UiStage stage(GetParam());
    RectTransform& page = UiStage::Page();
    Ui::Stretch(Ui::CreatePlain("Sky", page, {0.35f, 0.78f, 0.9f}, {}).Rect());
    int index = 0;
    for (const auto& [name, reference] : JellyPieces::Colors()) {
        const UiArt::PillStyle style{.Top = reference, .Bottom = name == "Glass" ? reference.WithAlpha(0.9f) : reference};
        for (const bool held : {false, true}) {
            // Six colours to a row, with the held pair 200 below the resting one. Index 7 when
            // held lands at x 20 + 262 = 282 and y 30 + 400 + 200 = 630.
            const float x = 20 + 262 * static_cast<float>(index % 6), y = 30 + 400 * static_cast<float>(index / 6) + (held ? 200 : 0);
            RectTransform& capsule = Ui::CreateRect("Capsule", page, KitPictures::At(x, y, {240, 84}));
            UiJellyBody::Create(capsule, style, {240, 84}, UiJellyBody::Kind::Capsule).SetHeld(held);
            // The bubble starts 8 below the capsule and ends at y + 192, just inside the 200 that
            // a pair may take.
            RectTransform& bubble = Ui::CreateRect("Bubble", page, KitPictures::At(x + 20, y + 92, Vec2(100)));
            UiJellyBody::Create(bubble, style, Vec2(100), true).SetHeld(held);
        }
        ++index;
    }
    stage.Run(1);
    Show("jelly");
}

// GoogleTest accepts only letters, digits and underscores in these names and wants them unique, so
// the sizes are joined with an x.
INSTANTIATE_TEST_SUITE_P(Sizes, KitPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
} // namespace
