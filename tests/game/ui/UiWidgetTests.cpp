/*
 * Exercises the small building blocks of the UI one at a time: labels, badges, tabs, switches,
 * input fields, bars, safe areas, floating icons and mascots. Most tests create a widget on the
 * page of a simulated stage, change it by code or by touch, let frames pass and then read sizes,
 * texts or callbacks. Frames matter, because several widgets lay themselves out or animate over
 * time and show the result only afterwards. Language, screen size, command line and quality are
 * set globally here, so a test that loops over them has to set them anew in each round.
 */
#include "engine/app/Display.h"
#include "engine/base/CommandLine.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Resources.h"
#include "engine/ui/Canvas.h"
#include "game/diagnostics/Performance.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToggle.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"
#include "tests/game/support/MatchRecorder.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <set>

namespace {
struct WidgetTest : testing::Test {
    UiStage stage;
    // The path must lead to an object with a Label. Neither is checked, so a wrong path crashes
    // instead of failing politely.
    static std::string TextOf(const SceneObject& object, std::string_view path) {
        return object.Find(path)->Get<Label>()->Text();
    }
};
} // namespace

TEST_F(WidgetTest, LabelsFollowTheLanguageAndDoNotReadMarkupInNames) {
    Label& bound = Ui::CreateLocLabel("Bound", UiStage::Page(), "common.cancel", {UiTheme::BodyOnDark(), 24}, {});
    // The tag stands for a name that a player might choose. It has to appear as plain characters,
    // not as a size.
    Label& named = Ui::CreateLabel("Named", UiStage::Page(), "<size=900%>Bob", {UiTheme::BodyOnDark(), 24}, {});
    int changes = 0;
    LocalizedText::Of(bound).Changed.Add([&](Label&) { ++changes; });
    bound.Object().SetActive(false); // hidden labels are translated, too
    Loc::SetLanguage("ar", false);
    EXPECT_EQ(bound.Text(), Loc::Get("common.cancel"));
    EXPECT_TRUE(bound.Style().RightToLeft);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(named.Layout().Shown(), "<size=900%>Bob");
    // Cuts the tie to the language, so the next switch no longer reaches this label and the count
    // stays at 1.
    LocalizedText::Of(bound).Clear();
    Loc::SetLanguage("de", false);
    EXPECT_EQ(changes, 1);
}

TEST_F(WidgetTest, LooksThatDifferOnlyInColorShareAMaterial) {
    const TextLook title = UiTheme::TitleLook();
    // Addresses are compared, because sharing means the very same material and not an equal one. A
    // different face colour keeps it, while the heading's look needs another.
    EXPECT_EQ(&UiFonts::MaterialFor(title), &UiFonts::MaterialFor(title.WithFace({1, 0, 0})));
    EXPECT_NE(&UiFonts::MaterialFor(title), &UiFonts::MaterialFor(UiTheme::HeadingOnCard()));
    EXPECT_EQ(&UiFonts::MaterialFor(UiTheme::BodyOnLight()), &UiFonts::Get(UiFont::Body).OwnMaterial());
}

TEST_F(WidgetTest, BadgesShowCountsOrADotAndGrow) {
    UiButton& button = Ui::CreateIconButton("Button", UiStage::Page(), UiIcon::Gear, UiArt::Blue, 90, {});
    UiBadge& badge = UiBadge::Attach(button.Root());
    EXPECT_EQ(button.Badge, &badge);
    // A new badge stays hidden until it is given something to show.
    EXPECT_FALSE(badge.Object().IsActive());
    const struct {
        int Count;
        float Width;
        const char* Text;
    } counts[] = {{9, 40, "9"}, {10, 54.4f, "10"}, {99, 54.4f, "99"}, {100, 70, "99+"}};
    for (const auto& [count, width, text] : counts) {
        badge.SetCount(count);
        EXPECT_FLOAT_EQ(badge.Width(), width);
        EXPECT_EQ(TextOf(badge.Object(), "Count"), text);
    }
    badge.ShowDot(true);
    badge.SetCount(1); // replaces the dot, which also counts as 1
    EXPECT_EQ(TextOf(badge.Object(), "Count"), "1");
    EXPECT_FLOAT_EQ(badge.Width(), 40);
    badge.ShowDot(true);
    // A mark also takes the place of the dot and has the width of a single digit.
    badge.SetMark("!");
    EXPECT_FLOAT_EQ(badge.Width(), 40);
    // A negative count hides the badge.
    badge.SetCount(-5);
    EXPECT_FALSE(badge.Object().IsActive());
}

TEST_F(WidgetTest, TabsFillTheirBarInEveryLanguageAndChangePages) {
    MatchRecorder told;
    UiTabs& tabs = UiTabs::Create("Tabs", UiStage::Page(),
                                  {{"gallery.tab.buttons", UiIcon::Play},
                                   {"gallery.tab.controls", UiIcon::Gear},
                                   {"gallery.tab.feedback", UiIcon::Star},
                                   {"gallery.section.progress"}},
                                  {.Size = {600, 60}});
    std::vector<int> chosen;
    // Added before the languages change, so the list checked below also proves that a new layout
    // is not reported as a choice.
    tabs.Changed.Add([&](int tab) { chosen.push_back(tab); });
    for (const LanguageInfo& language : Loc::Languages()) {
        SCOPED_TRACE(language.Code);
        Loc::SetLanguage(language.Code, false);
        float sum = 0;
        for (int tab = 0; tab < tabs.Count(); ++tab) {
            sum += tabs.TabRoot(tab).Size().x;
            const Label& label = *tabs.TabRoot(tab).Object().Find("Label")->Get<Label>();
            EXPECT_LE(label.InkBounds().Width, label.Rect().Size().x + 1);
        }
        // The tabs share 592 of the bar's 600 units, however long their labels are in a language.
        EXPECT_NEAR(sum, 592, 0.1f);
    }
    RectTransform &first = Ui::CreateRect("First", UiStage::Page(), {}),
                  &last = Ui::CreateRect("Last", UiStage::Page(), {});
    tabs.SetPage(0, first);
    tabs.SetPage(3, last);
    // The first tab is already chosen. Tapping it reports nothing and plays no sound, which is why
    // only 3 is recorded and one sound is heard.
    stage.Tap(tabs.TabRoot(0).Object());
    stage.Tap(tabs.TabRoot(3).Object());
    EXPECT_TRUE(first.Object().IsActive() && last.Object().IsActive()) << "one slides in while the other leaves";
    stage.Run(0.5f);
    EXPECT_FALSE(first.Object().IsActive());
    EXPECT_EQ(chosen, std::vector<int>{3});
    EXPECT_EQ(told.Heard(SfxId::TabSwitch), 1);

    const float before = tabs.TabRoot(1).Size().x;
    tabs.AddInlineBadge(1).SetCount(12);
    // The badge takes its room when the bar is laid out again, so the width is read after a frame.
    stage.Frame();
    EXPECT_GT(tabs.TabRoot(1).Size().x, before);
}

TEST_F(WidgetTest, TabsUseTheFullWidthAgainWithoutABadge) {
    UiTabs& tabs = UiTabs::Create("Tabs", UiStage::Page(), {{"gallery.tab.buttons"}, {"gallery.section.progress"}},
                                  {.Size = {240, 60}});
    const RectTransform& label = *tabs.TabRoot(1).Object().Find("Label")->Get<RectTransform>();
    const float width = label.Size().x;
    UiBadge& badge = tabs.AddInlineBadge(0);
    // The bar is narrow and its width is fixed, so a wide badge on the first tab takes room from
    // the label of the second.
    badge.SetCount(100);
    stage.Frame();
    EXPECT_LT(label.Size().x, width);
    // A count of 0 hides the badge, and its room must go back to the labels.
    badge.SetCount(0);
    stage.Frame();
    EXPECT_NEAR(label.Size().x, width, 0.1f);
}

TEST_F(WidgetTest, SwitchesReportOnlyChangesByThePlayer) {
    // Switching on adds 1 and switching off adds 10, so the sum tells both kinds apart. The two
    // taps start from on and give 10 + 1 = 11. The two fingers then switch it off once, which
    // makes 21.
    int told = 0;
    UiToggle& toggle = UiToggle::CreateRow("Row", UiStage::Page(), UiIcon::Music, "settings.music", false,
                                           {.Size = {500, 0}}, [&](bool on) { told += on ? 1 : 10; });
    toggle.SetValue(true);
    EXPECT_EQ(told, 0);
    stage.Tap(toggle.Object());
    stage.Tap(toggle.Object());
    EXPECT_EQ(told, 11);
    stage.Press(toggle.Object(), 1); // two fingers at once switch it only once
    stage.Press(toggle.Object(), 2);
    stage.Lift(1);
    stage.Lift(2);
    EXPECT_EQ(told, 21);
    toggle.SetValue(true);
    EXPECT_TRUE(toggle.Value());
}

TEST_F(WidgetTest, FieldsAcceptOnlyValidCharacters) {
    const struct {
        EditedText::Filter Filter;
        const char *Typed, *Kept;
    } fields[] = {{UiInput::CodeFilter(), "ab-7é _!", "AB-7"},
                  {UiInput::NameFilter(), "Zoë_1. !/ش e\u0301", "Zoë_1. ش e\u0301"}};
    for (const auto& [filter, typed, kept] : fields) {
        InputField& field = UiInput::Create("Field", UiStage::Page(), "Name", {.Size = {400, 60}}, {.Filter = filter});
        stage.Tap(field.Object());
        stage.Type(typed);
        EXPECT_EQ(field.Text(), kept);
        // Both fields take the same place, so the first has to go before the next one is tapped.
        field.Object().Destroy();
    }
}

TEST_F(WidgetTest, BarsFillSmoothly) {
    UiProgressBar& bar = UiProgressBar::Create("Bar", UiStage::Page(), UiArt::Green, true, {.Size = {300, 40}});
    const RectTransform& fill = *bar.Object().Find("FillArea/Fill")->Get<RectTransform>();
    EXPECT_FALSE(fill.Object().IsActive());
    // Values above 1 count as 1: the fill ends at 288 of the bar's 300 units and not beyond its
    // frame.
    bar.SetValue(1.7f);
    stage.Run(0.1f);
    // After a tenth of a second the fill is on its way, neither at its start nor at its end.
    EXPECT_GT(fill.Size().x, 100);
    EXPECT_LT(fill.Size().x, 200);
    stage.Run(2);
    EXPECT_NEAR(fill.Size().x, 288, 0.5f);
}

TEST_F(WidgetTest, NarrowScreensAreWideEnoughForMenus) {
    const struct {
        Int2 Screen;
        // The wide screen gets a weight of 0.6. The screen closer to a square gets a lower one,
        // which leaves its canvas 1500 units wide.
        float Width, Weight;
    } screens[] = {{{2400, 1080}, 1829, 0.6f}, {{2048, 1536}, 1500, 0.224f}};
    for (const auto& [screen, width, weight] : screens) {
        Display::SetSize(screen.x, screen.y);
        Canvas& canvas = UiRoot::CreateCanvas("Menu", nullptr, UiRoot::MenuOrder);
        // Applied by hand, so the size can be read without waiting for a frame.
        canvas.Object().Add<UiMinCanvasWidth>().Apply();
        EXPECT_NEAR(canvas.Rect().Size().x, width, 1);
        EXPECT_NEAR(canvas.MatchWeight(), weight, 0.001f);
    }
}

TEST_F(WidgetTest, BackdropsReachUnderTheNotch) {
    // Only the first option is complete. With three values, or with a word among them, the whole
    // option is ignored and the full screen counts as safe.
    for (const char* option : {"0.05,0,0.05,0.1", "0.05,0,0.05", "0.05,0,left,0.1"}) {
        SCOPED_TRACE(option);
        // Forgets what the round before has read, so that the new command line takes effect.
        UiSafeArea::ResetStatics();
        CommandLine::Set({"quorbel", "-safearea", option});
        RectTransform& safe = UiRoot::SafeArea(UiStage::Page());
        const bool cut = std::string_view(option) == "0.05,0,0.05,0.1";
        // Of 1600 x 900 pixels, 0.05 cuts 80 on the left and on the right, which leaves 1440. The
        // 0.1 cuts 90 of the height, which leaves 810.
        EXPECT_EQ(safe.ScreenRect(), cut ? Rect(80, 0, 1440, 810) : Rect(0, 0, 1600, 900));
        Image& dim = Ui::CreatePlain("Dim", safe, Color::Black, {});
        Ui::Stretch(dim.Rect());
        UiCoverScreen::Add(dim.Rect());
        // The backdrop is a child of the safe area but ignores its borders, and reaches 2 pixels
        // past the edges of the screen.
        EXPECT_NEAR(dim.Rect().ScreenRect().X, -2, 0.01f);
        EXPECT_NEAR(dim.Rect().ScreenRect().YMax(), 902, 0.01f);
        Display::SetSize(1200, 900); // the player rotates or folds the device
        stage.Frame(2);
        EXPECT_GE(dim.Rect().ScreenRect().XMax(), 1200);
        EXPECT_LE(dim.Rect().ScreenRect().XMax(), 1204);
        // The next round expects the first screen size again.
        Display::SetSize(1600, 900);
        safe.Object().Destroy();
    }
}

TEST_F(WidgetTest, FloatingIconsBobSeparatelyAndRestInLowQuality) {
    const TemporaryFolder settings;
    std::vector<const RectTransform*> icons;
    for (int index = 0; index < 4; ++index)
        icons.push_back(
            &Ui::CreateFloatItem("Item", UiStage::Page(), {"Shop", "gallery.shop"}, {.Position = {index * 150, 0}})
                 .Icon->Rect());
    // Counts the different heights. Floats are compared exactly, so a result of 1 means that the
    // icons rest at one height and do not merely come close.
    const auto heights = [&] {
        std::set<float> all;
        for (const RectTransform* icon : icons) all.insert(icon->Position().y);
        return all.size();
    };
    stage.Run(0.5f);
    EXPECT_EQ(heights(), icons.size());
    Performance::SetSetting("low");
    stage.Run(1);
    EXPECT_EQ(heights(), 1u);
}

TEST_F(WidgetTest, MascotsHopAndLand) {
    BootMascot& mascot = BootMascot::Create("Mascot", UiStage::Page(), MascotKind::Pink, 200, {0, 0});
    const RectTransform& body = *mascot.Object().Find("Body")->Get<RectTransform>();
    float highest = 0, landed = 0;
    mascot.Landed = [&](BootMascot&, float speed) { landed = speed; };
    mascot.Hop(520);
    mascot.Hop(9000); // ignored, because it is already jumping
    for (int frame = 0; frame < 60; ++frame) {
        stage.Frame();
        highest = std::max(highest, body.Position().y);
    }
    // Under a constant pull, a start at 520 that peaks at 26 lasts about 0.2 seconds (4 x 26 /
    // 520) and lands at 520 again. Had the second hop counted, both values would be far higher.
    EXPECT_NEAR(highest, 26, 6);
    EXPECT_NEAR(landed, 520, 90);
    EXPECT_TRUE(mascot.IsGrounded());
    mascot.DropIn(0.5f, 600, 900);
    stage.Run(0.4f);
    // The first argument of DropIn is a delay of 0.5 seconds, and until it is over the mascot
    // stays invisible.
    EXPECT_EQ(mascot.Alpha(), 0);
    stage.Run(1);
    EXPECT_EQ(mascot.Alpha(), 1);
    EXPECT_GT(landed, 900);
    // The mascot is destroyed from within its own callback, so the hop must not touch it after
    // reporting the landing.
    mascot.Landed = [](BootMascot& who, float) { who.Object().Destroy(); };
    mascot.Hop(520);
    stage.Run(0.5f);
    EXPECT_EQ(UiStage::Page().Object().Find("Mascot"), nullptr);
}

TEST_F(WidgetTest, UnknownMascotsHideTheirHats) {
    const TemporaryFolder resources;
    const CosmeticDef& party = *CosmeticCatalog::OfSlot(CosmeticSlot::Hat).front();
    const std::vector<std::uint8_t> art = ImageFile::EncodePng({1, 1, {Color32()}});
    // The test brings its own picture for the hat, so it does not depend on the real art. One
    // pixel will do, because only the state of the object is checked.
    resources.Put(party.Worn + ".png", {reinterpret_cast<const char*>(art.data()), art.size()});
    Resources::SetFolder(resources.Path());
    BootMascot& mascot = BootMascot::Create("Mascot", UiStage::Page(), MascotKind::Blue, 200, {0, 0});
    mascot.SetSilhouette(true);
    // The outfit comes after the silhouette on purpose. Putting on a hat must not reveal it while
    // the silhouette is on.
    mascot.SetOutfit({.Hat = party.Id});
    const SceneObject& hat = *mascot.Object().Find("Body/Hat");
    EXPECT_FALSE(hat.IsActive());
    mascot.SetSilhouette(false);
    EXPECT_TRUE(hat.IsActive());
}
