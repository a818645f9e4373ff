/*
 * Tests the smaller parts of the menu one by one: which event is featured, how event chips and
 * buttons appear, how prices and live texts are kept current, how captions replace each other, and
 * how mode pictures are cropped and loaded. The widget tests share a stage and place their widgets
 * straight on its page, without a menu. The picture tests write small PNG files into a game folder
 * of their own, and the choice of an event needs no scene at all.
 */
#include "engine/base/Clock.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/CanvasGroup.h"
#include "game/menu/LaunchCaption.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/menu/UiEventButton.h"
#include "game/menu/UiEventChip.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
// Takes minutes but stores seconds, so 120 becomes 7200. The spot is marked valid, unlike a
// default EventSpot, which stands for no event.
EventSpot Spot(const char* name, std::int64_t minutes, bool live = false, bool ready = false) {
    return {.IconArt = name, .Live = live, .Ready = ready, .Countdown = 60 * minutes, .Valid = true};
}

struct MenuWidgets : testing::Test {
    UiStage stage;
    // The path must lead to an existing child with a Label, as the pointers are not checked.
    static std::string TextOf(const Component& widget, std::string_view path) {
        return widget.Object().Find(path)->Get<Label>()->Text();
    }
};
} // namespace

TEST(EventSpotlight, FeaturesTheMostImportantEvent) {
    const EventSpot none, tournament = Spot("Crown", 120), bolt = Spot("Bolt", 180), gift = Spot("Gift", 300);
    const struct {
        EventSpot Tournament, DoubleXp, Daily;
        const char* Featured;
    } Cases[] = {
        {tournament, bolt, gift, "Crown"},
        {tournament, bolt, Spot("Gift", 40), "Gift"},
        {Spot("Crown", 20), bolt, Spot("Gift", 40), "Crown"},
        {Spot("Crown", 180), bolt, gift, "Bolt"},
        {none, bolt, gift, "Bolt"},
        {tournament, Spot("Bolt", 2000, true), Spot("Gift", 300, true, true), "Bolt"},
        {Spot("Crown", 10, true), Spot("Bolt", 2000, true), Spot("Gift", 300, true, true), "Crown"},
        {tournament, bolt, Spot("Gift", 300, true, true), "Gift"},
    };
    for (const auto& [cup, doubleXp, daily, featured] : Cases)
        EXPECT_EQ(EventSpotlight::Choose(cup, doubleXp, daily).IconArt, featured);
}

// The schedule of events may arrive long after the page was built.
TEST_F(MenuWidgets, EventsAppearWhenThereIsOne) {
    EventSpot spot;
    int taps = 0;
    // Captures spot by reference, so the assignment further down reaches the widgets without their
    // being created again.
    const auto source = [&] { return spot; };
    UiEventChip& chip = UiEventChip::Create("Chip", UiStage::Page(), source, {.Size = {200, 40}});
    std::vector<UiEventButton*> buttons;
    for (const auto layout : {UiEventButton::Layout::Tile, UiEventButton::Layout::Wide}) {
        UiEventButton& button = UiEventButton::Create(
            "Event", UiStage::Page(), layout,
            {.Position = {300.0f * static_cast<float>(buttons.size() + 1), 0}, .Size = {200, 190}});
        button.Source = source;
        button.Button().Clicked = [&] { ++taps; };
        buttons.push_back(&button);
    }
    // A widget without an event stays in the scene with an alpha of 0, so its visibility is read
    // from its CanvasGroup.
    const auto seen = [](const Component& widget) { return widget.Object().Get<CanvasGroup>()->Alpha() > 0; };
    stage.Run(1);
    EXPECT_FALSE(seen(chip));
    for (const UiEventButton* button : buttons) {
        EXPECT_FALSE(seen(*button));
        // A hidden button must not take taps either, which the count of 0 confirms below.
        stage.Tap(button->Object());
    }
    EXPECT_EQ(taps, 0);

    spot = Spot("Crown", 61);
    stage.Run(0.5f);
    EXPECT_TRUE(seen(chip));
    // 61 minutes are 3660 seconds, shown as one hour, one minute and no seconds. The source
    // doesn't count down by itself, so the text is exact even after half a second.
    EXPECT_EQ(TextOf(chip, "Text"), "01:01:00");
    for (const UiEventButton* button : buttons) {
        EXPECT_TRUE(seen(*button));
        stage.Tap(button->Object());
    }
    EXPECT_EQ(taps, 2);
}

TEST_F(MenuWidgets, PricesAndLiveTextsFollowTheLanguage) {
    UiButton& button =
        MenuUi::PriceButton("Buy", UiStage::Page(), Price::Damla(1500), UiArt::Green, {.Size = {200, 60}});
    EXPECT_EQ(button.Label->Text(), "1,500");
    Loc::SetLanguage("de", false);
    // No frame runs in between: a price is rewritten as soon as the language changes. The live
    // text below is asked for again as time passes and therefore needs stage.Run.
    EXPECT_EQ(button.Label->Text(), "1.500");
    MenuUi::SetPrice(button, {});
    EXPECT_EQ(button.Label->Text(), Loc::Get("shop.free"));

    int players = 3;
    Label& text = Ui::CreateLabel("Players", UiStage::Page(), {}, {UiTheme::PillLook(), 24}, {});
    MenuUi::LiveText(text, [&] { return std::to_string(players); });
    players = 4;
    stage.Run(0.3f);
    EXPECT_EQ(text.Text(), "4");
}

TEST_F(MenuWidgets, ANewCaptionReplacesTheOldOne) {
    LaunchCaption::Show("event.daily", "event.soon", CaptionPlace::Top);
    LaunchCaption::Show("event.daily", "event.ready", CaptionPlace::LowerLeft);
    const SceneObject& layer = UiRoot::ToastLayer().Object();
    // Stops the test here if the count is wrong, because Child(0) is used next. No frame has run,
    // so the old caption must be gone at once.
    ASSERT_EQ(layer.ChildCount(), 1);
    EXPECT_EQ(layer.Child(0).Find("Pill/Subline")->Get<Label>()->Text(), Loc::Get("event.ready"));
    LaunchCaption::Hide();
    EXPECT_EQ(layer.ChildCount(), 0);
}

TEST(ModeArt, CropsItsPictureToTheMiddle) {
    const GameFolder game;
    const auto png = ImageFile::EncodePng({.Width = 512, .Height = 256, .Pixels = std::vector<Color32>(512 * 256)});
    // The length is passed along because PNG data contains zero bytes, at which a plain C string
    // would end.
    game.Ship("Wide.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    const ModeDef mode{.Thumbnail = "Wide"}, missing{.Thumbnail = "Missing", .ThumbnailCrop = {0.1f, 0.2f, 0.3f, 0.4f}};
    // The picture is 2 : 1. For 1.5 : 1 it keeps 1.5 / 2 = 0.75 of its width, with 0.125 cut off
    // at either side. For 3 : 1 it keeps 2 / 3 of its height, with 1 / 6 cut off above and below.
    EXPECT_EQ(ModeArt::CropFor(mode, 1.5f), Rect(0.125f, 0, 0.75f, 1));
    const Rect broad = ModeArt::CropFor(mode, 3);
    EXPECT_FLOAT_EQ(broad.Height, 2 / 3.0f);
    EXPECT_FLOAT_EQ(broad.Y, 1 / 6.0f);
    // Without a picture there is no size to compute from, so the crop given in the mode's
    // definition is used.
    EXPECT_EQ(ModeArt::CropFor(missing, 2), missing.ThumbnailCrop);
}

TEST(ModeArt, ReadsEachPictureOnce) {
    const GameFolder game;
    const auto png = ImageFile::EncodePng({.Width = 4, .Height = 4, .Pixels = std::vector<Color32>(16)});
    game.Ship("Known.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    const ModeDef mode{.Thumbnail = "Known"};
    ASSERT_TRUE(ModeArt::Thumbnail(mode));
    // Thumbnail has already loaded the picture, so Prepare has nothing to wait for and is done at
    // once.
    EXPECT_TRUE(ModeArt::Prepare(mode).Done());
}
