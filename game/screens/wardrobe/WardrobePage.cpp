/*
 * Builds the wardrobe screen and keeps three things in step: the tabs with their item cards, the
 * details panel and the outfit previewed on the lobby hero. The vector of slot pages, kept in tab
 * order, is the shared state, and the selection of the open page decides what the hero shows.
 * Clicks, tab changes and rolls first change a selection, then refresh the cards and details and
 * send a new preview to the lobby. Cards are costly, so a page gets them when its tab is first
 * needed, or from the per-frame update once the screen has appeared.
 */
#include "game/screens/wardrobe/WardrobePage.h"

#include "engine/base/Random.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/progress/DailyRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr Vec2 PanelSize{940, 712}, ListSize{904, 400}, CardSize{162, 186};
constexpr int Columns = 5;
constexpr float Gap = 13;
constexpr Color Shade{0.08f, 0.03f, 0.24f, 0.55f};
// This table and Names below are indexed by the numeric value of CosmeticSlot, so their order must
// follow the enum.
constexpr const char* NoteKeys[] = {"wardrobe.note.hat", "wardrobe.note.accessory", "wardrobe.note.eyes",
                                    "wardrobe.note.mouth", "wardrobe.note.skin"};
constexpr const char* Names[] = {"Slot_Hat", "Slot_Accessory", "Slot_Eyes", "Slot_Mouth", "Slot_Skin"};

// Returns a card's centre, measured from the top left of the content with y pointing down as
// negative. A full row is 5 * 162 + 4 * 13 = 862 wide, which leaves a margin of 21 on both sides
// of the 904 wide list. Index 7 is column 2, row 1: x = 21 + 81 + 2 * 175 = 452, y = -12 - 93 -
// 199 = -304.
Vec2 CardPlace(int index) {
    constexpr float Row = Columns * CardSize.x + (Columns - 1) * Gap;
    const auto column = static_cast<float>(index % Columns), row = static_cast<float>(index / Columns);
    return {(ListSize.x - Row) / 2 + CardSize.x / 2 + (CardSize.x + Gap) * column,
            -12 - CardSize.y / 2 - (CardSize.y + Gap) * row};
}

// Slots that must hold something return false before the dice are thrown. A hat is left out in 15%
// of rolls, the other optional slots in 45%.
bool LeavesEmpty(CosmeticSlot slot) {
    return CosmeticCatalog::CanBeEmpty(slot) && Random::Chance(slot == CosmeticSlot::Hat ? 0.15f : 0.45f);
}
} // namespace

Task<> WardrobePage::Prepare(const MainMenu&) {
    co_await UiKit::Prepare(KitShape::Pill, "Cyan");
    for (const CosmeticDef& item : CosmeticCatalog::All()) {
        if (!item.IsModel()) continue;
        co_await ImageFile::Prepare(item.Icon);
        CosmeticCatalog::Icon(&item);
    }
    co_await NextFrame();
    // Uses the same size that Fill gives the cards; another size here would not prepare the rim
    // they need.
    CosmeticCard::Rim(CardSize);
    std::vector<UiIcon> icons{UiIcon::Dice, UiIcon::Forward, UiIcon::Close, UiIcon::Check, UiIcon::Lock};
    for (const CosmeticSlot slot : CosmeticCatalog::Slots) icons.push_back(CosmeticCatalog::SlotIcon(slot));
    co_await UiIcons::Prepare(std::move(icons));
}

void WardrobePage::Build(RectTransform& frame, Vec2) {
    Image& shade = Ui::CreateImage("Shade", Root(), MenuUi::HorizontalFade(0, 1), Shade, {});
    shade.Rect().SetAnchors({1, 0}, {1, 1});
    shade.Rect().SetOffsets({-1250, 0}, {0, 0});
    // The shade is a child of the root, like the page's content, so it has to go behind its
    // siblings to avoid darkening them.
    shade.Object().MoveToBack();
    UiCoverScreen::Add(shade.Rect(), CoverEdges::Right | CoverEdges::Bottom | CoverEdges::Top);

    panel = MenuUi::Panel("Panel", frame, UiArt::CardStyle, Ui::At(Ui::Right, {0, 0}, PanelSize));
    std::vector<UiTabs::Entry> entries;
    for (const CosmeticSlot slot : CosmeticCatalog::Slots)
        entries.push_back({CosmeticCatalog::SlotKey(slot), CosmeticCatalog::SlotIcon(slot)});
    tabs = UiTabs::Create("Tabs", *panel, entries, Ui::At(Ui::Top, {0, -26}, {880, 62}));
    // The cards' callbacks keep references to these elements, so they must not move.
    pages.reserve(entries.size());
    // The size before the push is the index of the new page, so page i belongs to tab i. Current()
    // and ShowSlot() depend on this.
    for (const CosmeticSlot slot : CosmeticCatalog::Slots) BuildSlot(slot, static_cast<int>(pages.size()));
    tabs->Changed.Add(this, [this](int) { OnTab(); });
    BuildInfo();

    diceButton = Ui::CreateButton(
        "Random", Root(), {"wardrobe.random", UiArt::Teal, UiIcon::Dice},
        {.Anchor = Ui::BottomLeft, .Position = {300, 120}, .Size = Ui::ButtonArea(UiButtonSize::Small, 240)});
    diceButton->Clicked = [this] { RollOutfit(); };
    hint = MenuUi::Chip("Hint", Root(), {UiIcon::Forward, "wardrobe.drag_hint", UiArt::Dark, 22},
                        {.Anchor = Ui::BottomLeft, .Pivot = Ui::Bottom, .Position = {300, 24}, .Size = {320, 44}})
               .Root;

    PlayerCosmetics::Changed.Add(this, [this] { RefreshAll(); });
    PlayerWallet::Changed.Add(this, [this](Currency, int, int) { RefreshInfo(); });
    // Setting the day here keeps the first Update from taking it for a change of day. The
    // selection and the first tab's cards must exist before RefreshAll marks the selected card.
    day = DailyRewards::Today();
    SelectEquipped();
    Fill(pages.front());
    RefreshAll();
    PreviewCurrent(false);
}

void WardrobePage::BuildSlot(CosmeticSlot slot, int index) {
    const auto name = static_cast<std::size_t>(slot);
    RectTransform& root = Ui::CreateRect(Names[name], *panel, Ui::At(Ui::Top, {0, -92}, {904, 440}));
    const MenuUi::ChipParts counter =
        MenuUi::Chip("Counter", root, {CosmeticCatalog::SlotIcon(slot), {}, UiArt::Dark, 19},
                     {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-20, -18}, .Size = {130, 32}});
    Ui::CreateLocLabel("Title", root, NoteKeys[name], {UiTheme::HeadingOnCard(), 22, Ui::LeftOfCenter, 0.6f},
                       {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {24, -18}, .Size = {640, 30}})
        .SetTint(Color::White.WithAlpha(0.85f));
    const MenuUi::ScrollParts list = MenuUi::ScrollList("List", root, Ui::At(Ui::Top, {0, -37}, ListSize));
    tabs->SetPage(index, root);
    pages.push_back({.Slot = slot,
                     .Content = list.Content,
                     .Scroll = list.View,
                     .Counter = counter.Text,
                     .Badge = tabs->AddInlineBadge(index)});
}

// Creates a page's cards once; later calls return at once, so callers needn't check whether the
// tab was opened before.
void WardrobePage::Fill(SlotPage& page) {
    if (!page.Cards.empty()) return;
    std::vector<const CosmeticDef*> items = CosmeticCatalog::OfSlot(page.Slot);
    // The null item becomes the first card and stands for wearing nothing in this slot.
    if (CosmeticCatalog::CanBeEmpty(page.Slot)) items.insert(items.begin(), nullptr);
    // Rounds up to whole rows: 11 cards give (11 + 4) / 5 = 3 rows, and so a content height of 3 *
    // 199 + 24 = 621.
    const int count = static_cast<int>(items.size()), rows = (count + Columns - 1) / Columns;
    page.Content->SetSize({ListSize.x, (CardSize.y + Gap) * static_cast<float>(rows) + 24});
    for (int index = 0; index < count; ++index) {
        const CosmeticDef* item = items[static_cast<std::size_t>(index)];
        CosmeticCard& card = CosmeticCard::Create(*page.Content, page.Slot, item, CardSize, CardPlace(index));
        card.Button->Clicked = [this, &page, item] { Select(page, item); };
        page.Cards.emplace_back(card);
    }
}

// Creates the cards of the other tabs after the page has appeared, one tab per frame.
void WardrobePage::FillNext() {
    constexpr float AllIn = 0.8f; // seconds until the page has appeared
    if (clock < AllIn) return;
    const auto next = std::ranges::find_if(pages, [](const SlotPage& page) { return page.Cards.empty(); });
    if (next != pages.end()) Fill(*next);
}

WardrobePage::SlotPage& WardrobePage::Current() { return pages[static_cast<std::size_t>(tabs->Selected())]; }
const WardrobePage::SlotPage& WardrobePage::Current() const {
    return pages[static_cast<std::size_t>(tabs->Selected())];
}

// Starts from the worn outfit and replaces only the open tab's slot. Items selected in other tabs
// but not worn are therefore not part of the preview.
CosmeticLook WardrobePage::PreviewLook() const {
    const SlotPage& page = Current();
    return PlayerCosmetics::Look().With(page.Slot,
                                        page.Selected ? page.Selected->Id : CosmeticCatalog::DefaultId(page.Slot));
}

void WardrobePage::OnClosing() {
    if (LobbyStage* lobby = Menu().Lobby()) lobby->EndOutfitPreview();
}

void WardrobePage::ShowItem(const CosmeticDef* item) {
    if (!item) return;
    // Opening the slot first makes Current() the item's page and creates the card that Select and
    // ScrollTo look for.
    ShowSlot(item->Slot);
    Select(Current(), item);
    ScrollTo(Current(), item);
}

void WardrobePage::ShowSlot(CosmeticSlot slot) {
    const auto place = std::ranges::find(pages, slot, &SlotPage::Slot);
    if (place == pages.end()) return;
    Fill(*place);
    tabs->Select(static_cast<int>(place - pages.begin()), true);
    PreviewCurrent(false);
    RefreshAll();
}

// Selecting the same item again still makes its card pop, but the details stay still and the hero
// doesn't react.
void WardrobePage::Select(SlotPage& page, const CosmeticDef* item) {
    const bool isAnother = std::exchange(page.Selected, item) != item;
    if (item) PlayerCosmetics::MarkSeen(*item);
    for (const Ref<CosmeticCard>& card : page.Cards) {
        // Items are compared by address, so a null item matches the card for the empty slot.
        if (card->Def != item) continue;
        card->Pop.Velocity += 4;
        if (!card->Mascot) continue;
        card->Mascot->Happy(0.8f);
        card->Mascot->Hop(380);
    }
    if (isAnother) infoPop.Velocity -= 2;
    RefreshAll();
    PreviewCurrent(isAnother);
}

// Overwrites the selection of every tab, so items that were only being previewed are dropped.
void WardrobePage::SelectEquipped() {
    for (SlotPage& page : pages) page.Selected = CosmeticCatalog::Find(PlayerCosmetics::Equipped(page.Slot));
}

// Scrolls the item's card to about a third below the top of the list.
void WardrobePage::ScrollTo(const SlotPage& page, const CosmeticDef* item) {
    const auto card = std::ranges::find_if(page.Cards, [item](const auto& made) { return made->Def == item; });
    // Height of the content that doesn't fit in the list. At zero or less there is nothing to
    // scroll, and the division below would be invalid.
    const float hidden = page.Content->Size().y - ListSize.y;
    if (card == page.Cards.end() || hidden <= 0) return;
    const auto row = static_cast<float>((card - page.Cards.begin()) / Columns);
    // Position 1 is the top of the list and 0 the bottom. With 6 rows the content is 1218 high and
    // 818 is hidden; row 3 gives 597 - 120 = 477, so the position is 1 - 477 / 818, about 0.42.
    // Row 0 would give -120 and is clamped to the top.
    const float offset = Clamp((CardSize.y + Gap) * row - 0.3f * ListSize.y, 0.0f, hidden);
    page.Scroll->SetVerticalPosition(1 - offset / hidden);
}

// Updates the cards of the open tab only. Those of another tab are updated when it is opened.
void WardrobePage::RefreshAll() {
    for (const SlotPage& page : pages) {
        page.Counter->SetText(
            fmt::format("{}/{}", PlayerCosmetics::OwnedCount(page.Slot), CosmeticCatalog::OfSlot(page.Slot).size()));
        page.Badge->SetCount(PlayerCosmetics::NewCount(page.Slot));
    }
    for (const Ref<CosmeticCard>& card : Current().Cards) {
        card->Selected = card->Def == Current().Selected;
        card->Refresh();
    }
    RefreshInfo();
}

// The closing check stops late change events from starting a preview again after OnClosing has
// ended it.
void WardrobePage::PreviewCurrent(bool react) {
    if (LobbyStage* lobby = Menu().Lobby(); lobby && !IsClosing()) lobby->PreviewOutfit(PreviewLook(), react);
}

void WardrobePage::OnTab() {
    // The tab may be opened before FillNext has reached it, and RefreshAll can only update cards
    // that exist.
    Fill(Current());
    PreviewCurrent(true);
    infoPop.Velocity -= 1.5f;
    RefreshAll();
}

void WardrobePage::RollOutfit() {
    // Starts from a default look instead of the worn one, so a skipped slot doesn't keep its
    // present item.
    CosmeticLook look;
    for (const CosmeticSlot slot : CosmeticCatalog::Slots) {
        std::vector<const CosmeticDef*> owned = CosmeticCatalog::OfSlot(slot);
        std::erase_if(owned, [](const CosmeticDef* item) { return !PlayerCosmetics::Owns(item); });
        if (owned.empty() || LeavesEmpty(slot)) continue;
        look = look.With(slot, owned[static_cast<std::size_t>(Random::Range(0, static_cast<int>(owned.size())))]->Id);
    }
    // A roll is worn at once, not just previewed. This must come before SelectEquipped, which
    // reads the worn items back into the tabs.
    PlayerCosmetics::EquipLook(look);
    SelectEquipped();
    RefreshAll();
    PreviewCurrent(false);
    diceButton->Pop(1);
    UiToasts::ShowKey("wardrobe.random_toast", ToastKind::Info);
    Celebrate(false);
}

void WardrobePage::Celebrate(bool confetti) {
    Haptics::Impact(false);
    LobbyStage* lobby = Menu().Lobby();
    if (!lobby) return;
    lobby->Celebrate(1.2f);
    if (confetti) lobby->Confetti();
}

void WardrobePage::Update() {
    MenuPage::Update();
    if (IsClosing()) return;
    const float dt = UiFx::FrameTime(0.1f);
    // Advanced before ShowCards and FillNext, which both time themselves by it.
    clock += dt;
    FrameHero();
    ShowCards();
    info->SetScale(infoPop.Step(1, 320, 16, dt));
    FillNext();
    // The exchange stores the new day, so the prices are refreshed once per change and not in
    // every frame.
    if (const int today = DailyRewards::Today(); std::exchange(day, today) != today) RefreshAll();
}

// Lets the cards pop up one after the other. A card stays hidden until its turn, because its first drawing is slow.
void WardrobePage::ShowCards() {
    float begins = 0.08f; // seconds until the next card appears
    for (const Ref<CosmeticCard>& card : Current().Cards) {
        card->Appear = UiAnim::EaseOutBack((clock - begins) / 0.3f, 2);
        card->Object().SetActive(clock > begins);
        begins += 0.025f;
    }
}

// Centres the hero, the hint and the dice button in the space to the left of the panel.
void WardrobePage::FrameHero() {
    const Vec2 corner = panel->LocalRect().Min();
    // Stays 0 without a root canvas, which skips the focus area and its division by the width.
    const float wide = Root().Root() ? Root().Root()->Rect().ScreenRect().Width : 0;
    if (LobbyStage* lobby = Menu().Lobby(); lobby && wide > 0)
        lobby->SetFocusArea(0, Clamp(panel->ToScreen(corner).x / wide, 0.22f, 0.75f));
    // Adding half the root's width turns the panel's left edge from a centre-based x into a
    // distance from the left side, and half of that is the middle of the free space. With a width
    // of 1600 and an edge at -140 this gives 660 / 2 = 330. The minimum of 170 keeps the 320 wide
    // hint 10 units inside the left edge.
    const float middle = std::max(170.0f, (panel->Convert(corner, Root()).x + Root().Size().x / 2) / 2);
    hint->SetPosition({middle, hint->Position().y});
    diceButton->Root().SetPosition({middle, diceButton->Root().Position().y});
}
