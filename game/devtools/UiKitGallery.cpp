/*
 * Builds a popup with three tabbed pages that show the game's widgets side by side: buttons,
 * controls and feedback. Open creates the popup, lets one Build function fill each page, and hands
 * the pages to the tabs. The small helpers above place widgets by coordinates from the page's top
 * left corner, so a row that grows means moving whatever lies below it. The widgets react to
 * clicks, but with demo values and toasts. One shared reference remembers the popup, so that a
 * second one is not opened over it.
 */
#include "game/devtools/UiKitGallery.h"

#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/menu/EventSpotlight.h"
#include "game/menu/MenuUi.h"
#include "game/menu/UiEventButton.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "game/ui/UiToggle.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

namespace {
// The card leaves 34 units on each side of a centred page: (1280 - 1212) / 2.
constexpr Vec2 CardSize{1280, 730}, PageSize{1212, 516};
constexpr float PageTop = 90; // distance from the top of the popup's body

// Set by Open and tested by IsOpen; ResetStatics clears it.
Ref<UiPopup> open;
// Registers the reset, so that the reference does not outlast a restart of the game's static
// state.
const Statics::Entry reset{&UiKitGallery::ResetStatics};

// A position measured from the page's top left corner, right and down.
UiPlace At(float x, float y, Vec2 size = Vec2(0.0f)) { return Ui::At(Ui::TopLeft, {x, -y}, size); }

// Every page gets this same place below the tabs, where only the chosen one is meant to show. The
// offset is negative because Y grows upwards.
RectTransform& AddPage(RectTransform& body, const char* name) {
    return Ui::CreateRect(name, body, Ui::At(Ui::Top, {0, -PageTop}, PageSize));
}

void Caption(RectTransform& page, std::string_view key, float x, float y, float width = 560) {
    // Names the object after the last part of the key: "gallery.section.icons" gives "icons". For
    // a key without a dot, rfind returns npos, adding one wraps to 0, and the whole key is used.
    Ui::CreateLocLabel(std::string(key.substr(key.rfind('.') + 1)), page, key,
                       {UiTheme::HeadingOnCard(), 26, Ui::LeftOnCapitals}, At(x, y, {width, 34}))
        .SetTint(Color::White.WithAlpha(0.92f));
}

UiButton& Button(RectTransform& page, std::string_view key, const UiArt::PillStyle& style, UiButtonSize size,
                 float width, float x, float y, UiIcon icon = UiIcon::None) {
    // Only the width is free here; the size class goes through ButtonArea to make the full area.
    // AddWidths and AddFreeSizes skip this helper because they set both sides themselves.
    return Ui::CreateButton("Button", page, {key, style, icon}, At(x, y, Ui::ButtonArea(size, width)));
}

void ToastButton(RectTransform& page, float x, float y, std::string_view kind, ToastKind toast) {
    UiButton& button = Button(page, "gallery.btn." + std::string(kind), UiToasts::BadgeStyle(toast),
                              UiButtonSize::Medium, 226, x, y, UiToasts::IconOf(toast));
    // The closure owns its key as a string, because it runs long after this function and its view
    // of the word are gone.
    button.Clicked = [key = "gallery.toast." + std::string(kind), toast] { UiToasts::ShowKey(key, toast); };
}

void AddWidths(RectTransform& page, float y) {
    constexpr float Height = 54, Gap = 16;
    constexpr struct {
        // A reference in a constexpr table can only refer to an object with static storage, so a
        // style built on the spot would not compile here.
        const UiArt::PillStyle& Style;
        float Width;
        const char* Key;
        UiIcon Icon;
    } Row[] = {{UiArt::Green, 100, "shop.buy", UiIcon::None},
               {UiArt::Gold, 170, "challenges.claim", UiIcon::Gift},
               {UiArt::Blue, 290, "gallery.play", UiIcon::None},
               {UiArt::Pink, 420, "gallery.claim", UiIcon::None}};
    float x = 0;
    int index = 0;
    for (const auto& wide : Row) {
        Ui::CreateButton("Wide" + std::to_string(index++), page, {wide.Key, wide.Style, wide.Icon},
                         At(x, y, {wide.Width, Height}));
        x += wide.Width + Gap;
    }
    // The locked button takes the rest of the row. The four widths make 980 and their gaps 64, so
    // it starts at 1044 and is 168 wide. If the row grows, it still keeps at least 120.
    Ui::CreateButton("WideGrey", page, {"gallery.locked", UiArt::Purple, UiIcon::Lock},
                     At(x, y, {std::max(PageSize.x - x, 120.0f), Height}))
        .SetInteractable(false);
}

void AddFreeSizes(RectTransform& page, float y) {
    constexpr struct {
        const char* Name;
        const UiArt::PillStyle& Style;
        UiIcon Icon;
        Vec2 Size;
        const char* Key;
    } Row[] = {{"Hero", UiArt::Green, UiIcon::Play, {352, 96}, "menu.play"},
               {"Tall", UiArt::Red, UiIcon::Close, {240, 70}, "gallery.delete"},
               {"Tiny", UiArt::Teal, UiIcon::Info, {150, 40}, "gallery.info"},
               {"White", UiArt::White, UiIcon::None, {200, 50}, "common.cancel"},
               {"Glass", UiArt::Glass, UiIcon::Gear, {200, 50}, "settings.title"}};
    float x = 0;
    for (const auto& free : Row) {
        // Centres each button on the height of the first one: Tiny starts (96 - 40) / 2 = 28 below
        // the top of the row. The first entry therefore has to be the tallest, or a taller one
        // would rise above y.
        const float middle = y + (Row[0].Size.y - free.Size.y) / 2;
        Ui::CreateButton(free.Name, page, {free.Key, free.Style, free.Icon}, At(x, middle, free.Size));
        x += free.Size.x + UiTheme::Gap;
    }
}

void AddIcons(RectTransform& page, float y) {
    constexpr struct {
        UiIcon Icon;
        const UiArt::PillStyle& Style;
    } Row[] = {{UiIcon::Gear, UiArt::Purple},   {UiIcon::Close, UiArt::Red},      {UiIcon::Back, UiArt::White},
               {UiIcon::Plus, UiArt::Green},    {UiIcon::Globe, UiArt::Blue},     {UiIcon::Info, UiArt::Teal},
               {UiIcon::Music, UiArt::Orange},  {UiIcon::Speaker, UiArt::Purple}, {UiIcon::Vibrate, UiArt::Gold},
               {UiIcon::Palette, UiArt::White}, {UiIcon::Star, UiArt::Gold},      {UiIcon::Check, UiArt::Green}};
    int index = 0;
    for (const auto& round : Row) {
        // Twelve icons of 72 at steps of 98 leave gaps of 26. The last one starts at 1078 and ends
        // at 1150, so a thirteenth would pass the page's width of 1212.
        UiButton& button = Ui::CreateIconButton("Icon" + std::to_string(index), page, round.Icon, round.Style, 72,
                                                At(98 * static_cast<float>(index), y));
        // The two counts show a badge with one digit and one with two.
        if (index == 0) UiBadge::Attach(button.Root()).SetCount(3);
        if (index == 4) UiBadge::Attach(button.Root()).SetCount(12);
        ++index;
    }
}

// The columns follow from the widths: large buttons are 285 wide with gaps of 22, medium ones 226
// with gaps of 20. The second row of widths starts at 316, as the first ends at 252 + 54 = 306.
void BuildButtons(RectTransform& page) {
    Caption(page, "gallery.section.buttons", 0, 0);
    Button(page, "gallery.play", UiArt::Green, UiButtonSize::Large, 285, 0, 46, UiIcon::Play).SparkleOnClick = true;
    Button(page, "gallery.shop", UiArt::Purple, UiButtonSize::Large, 285, 307, 46);
    Button(page, "gallery.claim", UiArt::Gold, UiButtonSize::Large, 285, 614, 46, UiIcon::Star);
    Button(page, "gallery.friends", UiArt::Blue, UiButtonSize::Large, 285, 921, 46);
    Button(page, "gallery.delete", UiArt::Red, UiButtonSize::Medium, 226, 0, 132, UiIcon::Close);
    Button(page, "gallery.info", UiArt::Teal, UiButtonSize::Medium, 226, 246, 132, UiIcon::Info);
    Button(page, "common.cancel", UiArt::White, UiButtonSize::Medium, 226, 492, 132);
    Button(page, "gallery.orange", UiArt::Orange, UiButtonSize::Medium, 226, 738, 132);
    Button(page, "gallery.locked", UiArt::Purple, UiButtonSize::Medium, 226, 984, 132).SetInteractable(false);
    Caption(page, "gallery.section.widths", 0, 208);
    AddWidths(page, 252);
    AddFreeSizes(page, 316);
    Caption(page, "gallery.section.icons", 0, 422);
    AddIcons(page, 466);
}

void AddPurse(RectTransform& page, float x, float y, Currency currency) {
    constexpr float Width = 220, Overhang = 22; // Overhang: how far the icon sticks out on the left
    // The pill is moved right by the overhang, so that the icon, and not the pill, lines up with
    // x.
    CurrencyPill& pill = CurrencyPill::Create(currency == Currency::Kristal ? "Kristal" : "Damla", page, currency,
                                              At(x + Overhang, y + 6, {Width, 0}));
    // The plus only shows a toast, so nothing in the player's purse changes.
    pill.PlusButton->Clicked = [] { UiToasts::ShowKey("gallery.toast.shop"); };
}

// The next value of a demo progress bar: one step further, or back to the start when it is full.
float Further(float value, float step, float start) { return value >= 0.99f ? start : std::min(value + step, 1.0f); }

// The three bars differ in height, style and text; the last has no format of its own. The button
// below them moves all three at once.
void AddBars(RectTransform& page, float x, float width) {
    UiProgressBar& xp = UiProgressBar::Create("Xp", page, UiArt::Purple, true, At(x, 50, {width, 46}));
    // The bar works from 0 to 1 and the text scales it up: 0.7 is shown as 350 of 500.
    xp.SetFormat([](float shown) { return Loc::Format("gallery.xp", {RoundToInt(shown * 500), 500}); });
    xp.SetValue(0.7f, true);
    UiProgressBar& loading = UiProgressBar::Create("Loading", page, UiArt::Green, true, At(x, 120, {width, 40}));
    loading.SetFormat([](float shown) { return Loc::Format("gallery.loading", {RoundToInt(shown * 100)}); });
    loading.SetValue(0.42f, true);
    UiProgressBar& gold = UiProgressBar::Create("Gold", page, UiArt::Gold, true, At(x, 190, {width, 30}));
    gold.SetValue(0.9f, true);
    Button(page, "gallery.fill", UiArt::Blue, UiButtonSize::Small, 220, x, 260, UiIcon::Plus).Clicked =
        [&xp, &loading, &gold] { // the bars live on the same page as the button
            // Steps from 0.7 to 0.95, then to 1 because a full step would pass the end, then back
            // to 0.1. Anything from 0.99 counts as full, which absorbs rounding errors.
            xp.SetValue(Further(xp.Value(), 0.25f, 0.1f));
            loading.SetValue(Further(loading.Value(), 0.2f, 0));
            // A random value lets this bar fall as well as rise.
            gold.SetValue(Random::Value());
        };
}

void BuildControls(RectTransform& page) {
    // Two equal columns: (1212 - 24) / 2 = 594 wide, the right one starting at 618.
    constexpr float Gap = 24, Width = (PageSize.x - Gap) / 2, Right = Width + Gap;
    Caption(page, "gallery.section.toggles", 0, 0);
    UiToggle::CreateRow("Music", page, UiIcon::Music, "settings.music", true, At(0, 46, {Width, 0}));
    UiToggle::CreateRow("Haptics", page, UiIcon::Vibrate, "settings.haptics", false, At(0, 140, {Width, 0}));
    Caption(page, "gallery.section.currency", 0, 250);
    AddPurse(page, 0, 296, Currency::Damla);
    // The first purse ends at 22 + 220 = 242, so the second one at 300 stays clear of it and
    // inside the left column.
    AddPurse(page, 300, 296, Currency::Kristal);
    Caption(page, "gallery.section.progress", Right, 0);
    AddBars(page, Right, Width);
    Caption(page, "gallery.section.tabs", Right, 336);
    // No pages are attached to these tabs, so choosing one changes nothing else on the page.
    UiTabs::Create("DemoTabs", page, {{"gallery.tab.daily"}, {"gallery.tab.weekly"}, {"gallery.tab.season"}},
                   At(Right, 382, {Width, 58}));
}

void AskAndTell(RectTransform& page, float y) {
    // The question opens on top of the gallery. Its toast hangs on the yes answer alone; the alert
    // next to it has no answer to handle.
    Button(page, "gallery.confirm", UiArt::Purple, UiButtonSize::Medium, 360, 0, y).Clicked = [] {
        UiPopups::Confirm("gallery.confirm.title", "gallery.confirm.message", {}, "gallery.confirm.yes",
                          [] { UiToasts::ShowKey("gallery.bought", ToastKind::Success); });
    };
    Button(page, "gallery.alert", UiArt::Teal, UiButtonSize::Medium, 360, 376, y).Clicked = [] {
        UiPopups::Alert("gallery.alert.title", "gallery.alert.message");
    };
    Button(page, "settings.title", UiArt::White, UiButtonSize::Medium, 360, 752, y, UiIcon::Gear).Clicked = [] {
        SettingsPopup::Open();
    };
}

// Adds a row of tiles like those in the main menu.
void AddTiles(RectTransform& page, float y) {
    constexpr struct {
        const char* Art;
        const char* Key;
        const UiArt::PillStyle& Style;
        int Badge;
        // Entries that name no color get red; only Friends overrides it.
        const char* BadgeColor = "Red";
    } Row[] = {{"Shop", "menu.shop", UiArt::Orange, 0},
               {"Norble", "menu.norbles", UiArt::Purple, 2},
               {"Wardrobe", "menu.wardrobe", UiArt::Red, 0},
               {"Events", "menu.events", UiArt::Teal, 0},
               {"Friends", "menu.social", UiArt::Blue, 3, "Green"},
               {"Leaderboard", "menu.champions", UiArt::Gold, 0},
               {"Quests", "menu.progress", UiArt::Mint, 14}};
    int index = 0;
    for (const auto& tile : Row) {
        // Seven tiles at steps of 124 end at 744 + 118 = 862, just before the gear that
        // BuildFeedback puts at 878.
        UiButton& button = MenuUi::Tile("Tile" + std::to_string(index), page, {tile.Key, tile.Style, {}, tile.Art},
                                        At(124 * static_cast<float>(index), y, {118, 92}));
        UiBadge& badge = UiBadge::AttachCorner(button.Root());
        badge.SetColor(tile.BadgeColor);
        // Every tile gets a badge and passes its count on, zero included.
        badge.SetCount(tile.Badge);
        ++index;
    }
}

void AddEvent(const char* name, RectTransform& page, float x, float y, EventSpotlight::Source source) {
    UiEventButton& event = UiEventButton::Create(name, page, UiEventButton::Layout::Tile, At(x, y, {96, 122}));
    // The source has to be in place before the refresh, so that the first refresh can already use
    // it.
    event.Source = std::move(source);
    event.Refresh(true);
}

void BuildFeedback(RectTransform& page) {
    Caption(page, "gallery.section.toasts", 0, 0);
    ToastButton(page, 0, 46, "info", ToastKind::Info);
    ToastButton(page, 246, 46, "success", ToastKind::Success);
    ToastButton(page, 492, 46, "warning", ToastKind::Warning);
    ToastButton(page, 738, 46, "error", ToastKind::Error);
    ToastButton(page, 984, 46, "reward", ToastKind::Reward);
    Caption(page, "gallery.section.popups", 0, 134);
    AskAndTell(page, 176);
    Ui::CreateLocLabel("Typography", page, "gallery.typography",
                       {.Look = UiTheme::BodyOnDark(), .Lies = Ui::LeftFromTop, .Wraps = true}, At(0, 276, {1196, 64}));
    Caption(page, "gallery.section.jelly", 0, 354);
    AddTiles(page, 440);
    Ui::CreateArtButton("Gear3D", page, "Settings", 72, At(878, 450));
    // Both tiles ask the game's own event functions, so their content is not fixed here.
    AddEvent("Event", page, 968, 410, &EventSpotlight::Daily);
    AddEvent("Event2", page, 1094, 410, &EventSpotlight::DoubleXp);
}
} // namespace

UiPopup& UiKitGallery::Open(int tab) {
    // A gallery that is already open is returned as it is, and the requested tab is ignored. One
    // that is closing does not count, so a new popup is built beside it.
    if (IsOpen()) return *open;
    UiPopup& popup = UiPopup::Open("UiKitGallery", "gallery.title", UiArt::CardStyle, CardSize);
    open = popup;
    UiTabs& tabs = UiTabs::Create("Tabs", popup.Body(),
                                  {{"gallery.tab.buttons", UiIcon::Play},
                                   {"gallery.tab.controls", UiIcon::Gear},
                                   {"gallery.tab.feedback", UiIcon::Star}},
                                  Ui::At(Ui::Top, {0, 0}, {720, 66}));
    // The order must match the tabs above, since pages and tabs are paired by index alone. A new
    // page needs a tab at the same position, and UiKitGallery::TabCount, which GalleryTour loops
    // over, has to agree.
    constexpr struct {
        const char* Name;
        void (*Build)(RectTransform&);
    } Pages[] = {{"Buttons", BuildButtons}, {"Controls", BuildControls}, {"Feedback", BuildFeedback}};
    int index = 0;
    for (const auto& page : Pages) {
        RectTransform& rect = AddPage(popup.Body(), page.Name);
        // All pages are built at once, not when their tab is first chosen.
        page.Build(rect);
        tabs.SetPage(index++, rect);
    }
    // Comes after the loop, because the chosen tab needs its page to be attached.
    tabs.Select(tab, true);
    return popup;
}

// Turns false as soon as closing begins, even while the popup still exists.
bool UiKitGallery::IsOpen() { return open && !open->IsClosing(); }
void UiKitGallery::ResetStatics() { open = nullptr; }
