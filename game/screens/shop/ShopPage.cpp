/*
 * Builds the shop page with its four tabs and keeps what they show up to date. Build makes all the
 * cards once and stores handles to them; Refresh then only changes those cards and never picks new
 * offers. Changes in the collection, wallet, cosmetics, season pass or ads lead to Refresh, and
 * Update calls it when the day changes. Refresh uses the stored handles without testing them, so
 * it must not run before Build has made every tab.
 */
#include "game/screens/shop/ShopPage.h"

#include "game/ads/AdService.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiTabs.h"

#include <algorithm>
#include <array>

namespace {
// Maps positions in the tab bar to tab ids, which have a gap at 1. The order must match the titles
// and the SetPage calls in Build: CurrencyTab has id 4 but sits at position 3.
constexpr std::array<int, 4> TabOrder{ShopPage::FeaturedTab, ShopPage::CosmeticsTab, ShopPage::EggsTab,
                                      ShopPage::CurrencyTab};
// Equal to CardSize in ShopToday.cpp. Change both together, because Prepare makes the card plates
// for this size.
constexpr Vec2 LargeCard{420, 556};
} // namespace

void ShopPage::Open(MainMenu& menu, Tab tab) {
    if (ShopPage* page = menu.OpenPage<ShopPage>(); page && tab != FeaturedTab) page->ShowTab(tab);
}

Task<> ShopPage::Prepare(const MainMenu&) {
    for (const UiArt::PillStyle& style :
         {UiArt::Red, UiArt::Green, UiArt::Blue, UiArt::Purple, UiArt::Gold, UiArt::Orange}) {
        const std::string_view color = UiKit::ColorOf(MenuUi::CardOf(style));
        co_await UiKit::Prepare(KitShape::Plate, std::string(UiKit::Tone(color, LargeCard, false)));
    }
    // The paths are copied into strings of our own before the loop below starts to wait, so
    // nothing in it refers to the egg list while the task is suspended.
    std::vector<std::string> paths;
    if (const EggDef* chest = NorbleClasses::DailyChest()) paths.push_back(chest->Art);
    for (const EggDef& egg : NorbleClasses::Eggs()) paths.push_back(egg.Art);
    for (const Pack& pack : DamlaPacks) paths.push_back("Quorbel/Shop/" + std::string(pack.Art));
    for (const std::string& path : paths) co_await ShopArt::Prepare(path);
}

void ShopPage::ShowTab(int tab) {
    // Turns an id into a position: 3 (EggsTab) is found at index 2, so Select gets 2. An id such
    // as 1 isn't in the list and changes nothing, and neither does a call before Build has created
    // the tabs.
    const auto* place = std::ranges::find(TabOrder, tab);
    if (tabs && place != TabOrder.end()) tabs->Select(static_cast<int>(place - TabOrder.begin()));
}

void ShopPage::Build(RectTransform& frame, Vec2 size) {
    constexpr float TabsHeight = 90;
    // Stays fixed while the page is open. Comparing it with today's date tells the refresh methods
    // whether the offers shown are still current.
    day = DailyRewards::Today();
    tabs = UiTabs::Create("Tabs", frame,
                          {{"shop.tab.featured", UiIcon::Star},
                           {"shop.tab.style", UiIcon::Palette},
                           {"shop.tab.eggs", UiIcon::Egg},
                           {"shop.tab.currency", UiIcon::Bag}},
                          Ui::At(Ui::Top, {0, 0}, {1120, 68}));
    const Vec2 room{size.x, size.y - TabsHeight};
    tabs->SetPage(0, BuildFeatured(frame, room));
    tabs->SetPage(1, BuildShowcase(frame, room));
    tabs->SetPage(2, BuildEggs(frame, room));
    tabs->SetPage(3, BuildCurrency(frame, room));

    // The listeners come after all the pages, since Refresh reaches into the cards of each tab.
    // The direct call at the end sets the states that building leaves open, such as which of two
    // overlapping controls is visible.
    NorbleCollection::Changed.Add(this, [this] { Refresh(); });
    PlayerWallet::Changed.Add(this, [this](Currency, int, int) { Refresh(); });
    PlayerCosmetics::Changed.Add(this, [this] { Refresh(); });
    SeasonPass::Changed.Add(this, [this] { Refresh(); });
    AdService::Changed.Add(this, [this] { Refresh(); });
    Refresh();
}

RectTransform& ShopPage::Page(RectTransform& frame, std::string name, Vec2 size) {
    return Ui::CreateRect(std::move(name), frame, Ui::At(Ui::Bottom, {0, 0}, size));
}

// Returns the centre of a card in a row that is itself centred on 0. Four cards of width 330 with
// gaps of 26 take up 1398, so the centres are -534, -178, 178 and 534.
float ShopPage::CardX(std::size_t index, std::size_t count, float width, float gap) {
    const auto all = static_cast<float>(count);
    return (width + gap) * static_cast<float>(index) + width / 2 - (all * width + (all - 1) * gap) / 2;
}

RectTransform& ShopPage::AddCountdown(RectTransform& page) {
    const MenuUi::ChipParts chip =
        MenuUi::Chip("Refresh", page, {UiIcon::Clock, {}, UiArt::Dark, 24},
                     {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-20, -16}, .Size = {330, 44}});
    MenuUi::LiveText(chip.Text, [] {
        return Loc::Format("shop.refresh", {LiveEvents::FormatCountdown(DailyRewards::UntilNext())});
    });
    return chip.Root;
}

void ShopPage::ShowPrice(UiButton& button, Price price) {
    MenuUi::SetPrice(button, price);
    // Orange only signals that the money is short. The button isn't disabled here, so its click
    // handler still runs.
    button.SetStyle(PlayerWallet::CanAfford(price) ? UiArt::Green : UiArt::Orange, 38);
}

void ShopPage::Refresh() {
    if (IsClosing()) return;
    // Set on each refresh, unlike day. Update compares against this value, so a new day causes one
    // refresh and not one in every frame.
    refreshed = DailyRewards::Today();
    // After midnight the next offers are ready as soon as the page is opened again, so the countdown disappears.
    for (const Ref<RectTransform>& countdown : countdowns) countdown->Object().SetActive(day == refreshed);
    RefreshShowcase();
    RefreshEggs();
    // The button and the waiting chip share one place on the card, so exactly one of them may be
    // visible.
    const bool isChestReady = NorbleCollection::DailyChestReady();
    chestButton->SetVisible(isChestReady);
    chestWait->Object().SetActive(!isChestReady);
    RefreshCopy();
    RefreshPacks();
    RefreshAdButton();
}

void ShopPage::Update() {
    MenuPage::Update();
    if (!IsClosing() && refreshed != DailyRewards::Today()) Refresh();
}
