/*
 * Arranges the menu's widgets on a sample page and photographs that page, the home screen, the
 * mode page, the seats and the launch captions at two screen sizes. For the pages and screens it
 * also limits the draw calls and texture changes, so that a widget that breaks batching is
 * noticed. A separate test opens the same sample page in the different languages and searches it
 * for layout faults. Both ways share OpenSamplePage, so a widget added to the sample is
 * photographed and audited alike.
 */
#include "game/menu/LaunchCaption.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/UiEventButton.h"
#include "game/menu/UiEventChip.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"
#include "tests/game/support/UiStage.h"

#include <fmt/format.h>

// The menu's widgets, arranged as on real pages. Pictures are saved for a check by eye when QUORBEL_PICTURES names a
// folder.
namespace {

// A place measured from the upper left corner; x goes right and y goes down.
UiPlace At(float x, float y, Vec2 size) { return Ui::At(Ui::TopLeft, {x, -y}, size); }

// The countdown is fixed at 7954 seconds, which is 2 hours, 12 minutes and 34 seconds, so that
// pictures from different runs can be compared.
EventSpot Spot(const char* art, const UiArt::PillStyle& style, bool live, bool ready = false) {
    return {art, "event.daily", live, ready, 2 * 3600 + 754, style, true};
}

// Places are measured from the card's upper left corner and chosen by hand so that nothing
// overlaps. The card is 750 wide: the widest row ends at 390 + 290 = 680.
void AddTiles(RectTransform& card) {
    MenuPage::Heading(Ui::Face(card), "gallery.section.buttons", UiIcon::Bag, {16, -10}, 500);
    MenuUi::Tile("Wide", card, {"gallery.shop", UiArt::Orange, {}, "Shop"}, At(30, 90, {300, 100}));
    MenuUi::Tile("Tall", card, {"gallery.friends", UiArt::Blue, {}, "Friends"}, At(350, 110, {150, 150}));
    MenuUi::Tile("Plain", card, {"gallery.shop", UiArt::Purple, UiIcon::Trophy}, At(520, 110, {130, 150}));
    MenuUi::PriceButton("Damla", card, Price::Damla(1250), UiArt::Green, At(30, 216, {150, 54}));
    MenuUi::PriceButton("Kristal", card, Price::Kristal(85), UiArt::Orange, At(190, 216, {140, 54}));
    // An empty price makes the button offer its item for free.
    MenuUi::PriceButton("Free", card, {}, UiArt::Gold, At(30, 282, {150, 54}));
    // The three chips show the same event while it is awaited, while it is live, and with the
    // status alone, which needs less width.
    UiEventChip::Create("Time", card, [] { return Spot("Gift", UiArt::Pink, false); }, At(200, 290, {150, 38}));
    UiEventChip::Create("Live", card, [] { return Spot("Gift", UiArt::Pink, true); }, At(360, 290, {210, 38}));
    UiEventChip::Create(
        "Status", card, [] { return Spot("Gift", UiArt::Pink, true, true); }, At(580, 290, {100, 38}),
        UiEventChip::Shows::Status);
    // The button is created without an event and asks Source for it later, so Source can be set
    // after Create.
    UiEventButton::Create("Event", card, UiEventButton::Layout::Tile, At(30, 356, {150, 190})).Source = [] {
        return Spot("Gift", UiArt::Pink, true, true);
    };
    UiEventButton::Create("Cup", card, UiEventButton::Layout::Tile, At(210, 356, {150, 190})).Source = [] {
        return Spot("Crown", UiArt::Purple, false);
    };
    UiEventButton::Create("Join", card, UiEventButton::Layout::Wide, At(390, 390, {290, 84})).Source = [] {
        return Spot("Crown", UiArt::Purple, true);
    };
}

void AddRows(RectTransform& card) {
    // Style is a reference in a constexpr table, so the styles named here must be objects with
    // static storage. The names mix short, long and accented ones to try the label's width.
    constexpr struct {
        const char *Name, *Class, *Color;
        int Level;
        const UiArt::PillStyle& Style;
    } Rows[] = {{"Bob", "lava", "orange", 5, UiArt::Blue},   {"Frida the Third", "pearl", "pink", 2, UiArt::Blue},
                {"Zoë", "galaxy", "purple", 3, UiArt::Gold}, {"X", "ink", "blue", 1, UiArt::Blue},
                {"Kivvy", "gold", "yellow", 4, UiArt::Blue}, {"Little Lamprey", "water", "blue", 1, UiArt::Blue}};
    // Step is the distance from one row's top to the next, which leaves a gap of 108 - 98 = 10.
    constexpr float Height = 98, Step = 108;
    RectTransform& face = Ui::Face(card);
    MenuPage::Heading(face, "gallery.friends", UiIcon::Users, {16, -10}, 400);
    MenuUi::ChipParts count =
        MenuUi::Chip("Count", face, {UiIcon::Users, {}, UiArt::Dark, 26}, Ui::At(Ui::TopRight, {-16, -6}, {150, 50}));
    count.Text.SetText("6/40");
    const auto [view, content] = MenuUi::ScrollList("List", face, Ui::At(Ui::Bottom, {0, 0}, {640, 614}));
    // Counts downwards from the top of the content, hence the minus sign where a row is placed.
    float y = 14;
    for (const auto& row : Rows) {
        RectTransform& root =
            MenuUi::Panel(row.Name, content, MenuUi::TileOf(row.Style), Ui::At(Ui::Top, {0, -y}, {620, Height}));
        NorbleAvatar::Create("Avatar", root, {row.Class, row.Color, false, row.Level},
                             {.Anchor = Ui::Left, .Position = {62, 4}, .Size = Vec2(76)});
        Ui::CreateLabel("Name", root, row.Name, {UiTheme::PillLook(), 30, Ui::LeftOnCapitals, 0.6f},
                        Ui::At(Ui::Left, {116, 18}, {260, 40}));
        MenuUi::Chip("Level", root, {UiIcon::Star, {}, UiArt::Dark, 20},
                     {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {114, -16}, .Size = {100, 34}})
            .Text.SetText(std::to_string(row.Level));
        Ui::CreateButton("Invite", root, {"event.join", UiArt::Green}, Ui::At(Ui::Right, {-24, 4}, {170, 58}));
        y += Step;
    }
    // The content can be sized only after the loop, when y is known. Six rows give 14 + 6 * 108 =
    // 662, which is 48 more than the 614 of the view, so the list really has something to scroll.
    content.SetSizeDelta({640, y});
}

class SamplePage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "SamplePage";
    std::string_view TitleKey() const override { return "gallery.friends"; }

private:
    // The two cards hang on opposite sides of the frame and take 700 + 750 = 1450 of its width. In
    // a narrower frame they would overlap.
    void Build(RectTransform& frame, Vec2 size) override {
        AddRows(MenuUi::Panel("People", frame, UiArt::CardStyle, Ui::At(Ui::Left, {0, 0}, {700, size.y})));
        RectTransform& card =
            MenuUi::Panel("Things", frame, MenuUi::CardOf(UiArt::Purple), Ui::At(Ui::Right, {0, 0}, {750, size.y}));
        AddTiles(card);
        MenuUi::CornerRibbon(card, "event.ready", UiArt::Red);
        RectTransform& window = MenuUi::PictureWindow("Window", card, 24, 50, {0.1f, 0.2f, 0.55f},
                                                      Ui::At(Ui::BottomLeft, {40, 40}, {200, 120}));
        const ModeDef& mode = ModeCatalog::Selected();
        // The image starts without a sprite and gets its texture afterwards. The crop is computed
        // from the window's own proportions, so the thumbnail fills it without being stretched.
        Ui::CreateFillImage("Shot", window, nullptr, Color::White)
            .SetTexture(ModeArt::Thumbnail(mode), ModeArt::CropFor(mode, window.Size().x / window.Size().y));
        NorbleAvatar::Create("Loose", card, {"chrome", "blue"}, Ui::At(Ui::Bottom, {0, 40}, Vec2(130)), false);
    }
};

void OpenSamplePage() {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    menu.OpenPage<SamplePage>();
}

// The base class is built before the stage, and the sky is shown once both exist. Both get the
// same size from the test's parameter.
struct MenuPictures : ScreenPictures, testing::WithParamInterface<Int2> {
    MenuPictures() : ScreenPictures(GetParam()), stage(GetParam()) { ShowSky(); }

    // The size in the file's name keeps the runs apart: "page" becomes page_1600x900 in one and
    // page_1280x590 in the other.
    Picture Look(std::string_view name) {
        Picture picture = Photograph();
        Save(fmt::format("{}_{}x{}", name, picture.Width, picture.Height), picture);
        return picture;
    }

    UiStage stage;
};
} // namespace

TEST_P(MenuPictures, ShowAPageInFewDrawCalls) {
    OpenSamplePage();
    stage.Run(1.5f);
    Look("page");
    EXPECT_LE(renderer->Counters().DrawCalls, 50);
    EXPECT_LE(renderer->Counters().TextureChanges, 20);
}

TEST_P(MenuPictures, ShowTheHomeScreenAndTheModesInFewDrawCalls) {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    // Waits 1.5 seconds before the picture, so that a change of screen started just before the
    // call has time to finish. The name is added to the messages because three screens share these
    // limits.
    const auto look = [&](const char* name) {
        stage.Run(1.5f);
        Look(name);
        EXPECT_LE(renderer->Counters().DrawCalls, 50) << name;
        EXPECT_LE(renderer->Counters().TextureChanges, 20) << name;
    };
    look("home");
    menu.OpenPage<ModeSelectPage>();
    look("modes");
    menu.ClosePage();
    menu.PressPlay();
    look("seats");
}

TEST_P(MenuPictures, ShowLaunchCaptions) {
    for (const CaptionPlace place :
         {CaptionPlace::Top, CaptionPlace::Bottom, CaptionPlace::TopLeft, CaptionPlace::LowerLeft}) {
        // No Hide is needed between the places, because a new caption replaces the one before.
        LaunchCaption::Show("event.tournament", "toast.welcome", place);
        stage.Run(0.1f);
        Look(fmt::format("caption{}", static_cast<int>(place)));
    }
}

// Texts must fit in every language, and nothing may touch the rim of a card.
TEST(MenuAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const char* language : Languages) {
        UiStage stage({1280, 590}, language);
        OpenSamplePage();
        stage.Run(1.5f);
        // Requires more than ten cards to have been examined. Otherwise an audit of an empty page
        // would find no faults and pass.
        EXPECT_GT(ExpectNoFindings(language).Cards, 10);
    }
}

// GoogleTest accepts only letters, digits and underscores in these names, which is why the sizes
// are joined with an "x".
INSTANTIATE_TEST_SUITE_P(Sizes, MenuPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
