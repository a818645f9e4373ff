/*
 * Shows the achievements as cards in a two-column scrolling list, with totals above it and a hint
 * or a claim-all button below. Build makes the header, the list and the footer once, while Rebuild
 * destroys the cards and creates them anew in sorted order. A change in the data only sets dirty,
 * and Update rebuilds in the first frame in which busy is false. A claim sets busy, so the cards
 * stay in place while the rewards fly. The end of the celebration clears busy and sets dirty.
 */
#include "game/screens/progress/AchievementsView.h"

#include "engine/ui/ScrollView.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>
#include <tuple>

namespace {
constexpr float CardHeight = 134, Gap = 14, FooterHeight = 66; // sizes of the list's parts, in layout units
constexpr float RewardWidth = 172;                             // width of a card's right column, which shows the reward
// Tiers count from 0. A claim that reaches this one sets off confetti in the lobby.
constexpr int BestTier = 2;

// Returns the achievement's sort order: claimable ones first, completed ones last.
int Order(const AchievementDef& def) {
    // Tested before completeness, so a waiting reward puts the achievement first in any case. A
    // negative tier means that there is nothing to claim.
    if (Achievements::ClaimableTier(def) >= 0) return 0;
    return Achievements::IsComplete(def) ? 2 : 1;
}

// Progress returns the ratio and also writes the value and the target, which sorting doesn't need.
float ProgressOf(const AchievementDef& def) {
    int value = 0, target = 0;
    return Achievements::Progress(def, value, target);
}

// The progress is negated so that the higher one comes first within a group: the keys (0, -0.2),
// (1, -0.9), (1, -0.4) and (2, -1) stay in that order. The pointers lead into the table behind
// Achievements::All, and the cards keep them, so that table must outlive the cards.
std::vector<const AchievementDef*> Sorted() {
    std::vector<const AchievementDef*> sorted;
    for (const AchievementDef& def : Achievements::All()) sorted.push_back(&def);
    // Achievements with equal progress keep the table's order, so that they don't change places after every claim.
    std::ranges::sort(sorted, {},
                      [](const AchievementDef* def) { return std::tuple(Order(*def), -ProgressOf(*def), def); });
    return sorted;
}

// Achievements in progress get a sunken background. Claimable and completed ones get a raised card.
RectTransform& AddPlate(RectTransform& root, const AchievementDef& def) {
    constexpr float WellMargin = 14;
    const Vec2 size = root.Size();
    const bool isComplete = Achievements::IsComplete(def);
    if (isComplete || Achievements::ClaimableTier(def) >= 0)
        return Ui::Face(
            ProgressionUi::Plate("Panel", root, isComplete ? UiArt::Purple : UiArt::Navy, 30, {.Size = size}), 6);
    // The face is a plain rect, smaller than the sunken plate by 14 on each side: a card 134 high
    // leaves 106.
    return Ui::CreateRect("Face", Ui::CreateInset("Panel", root, true, 30, {.Size = size}).Rect(),
                          {.Size = size - 2 * WellMargin});
}

// Completeness is tested first here, unlike in Order, so gold wins over jade.
const UiArt::PillStyle& FillOf(const AchievementDef& def) {
    if (Achievements::IsComplete(def)) return UiArt::Gold;
    return Achievements::ClaimableTier(def) >= 0 ? UiArt::Jade : UiArt::Blue;
}

// Adds the achievement's icon, with a star for each tier. The stars of claimed tiers are golden.
void AddEmblem(RectTransform& face, const AchievementDef& def, float size) {
    constexpr float StarStep = 21, StarSize = 20;
    constexpr Color Won{1, 0.86f, 0.3f}, Open{1, 1, 1, 0.28f};
    Image& disc = Ui::CreateDisc("Disc", face, def.Style,
                                 {.Anchor = Ui::TopLeft, .Position = {size / 2, -size / 2}, .Size = Vec2(size)});
    Ui::CreateIcon("Icon", disc.Rect(), def.Icon,
                   {.Position = {0, UiKit::FaceLift(KitShape::Bean, Vec2(size))}, .Size = Vec2(0.46f * size)});
    // The offset of tier - 1 centres a row of three stars under the disc: with a size of 64 they
    // stand at x = 11, 32 and 53. Another number of tiers needs another offset.
    const int claimed = Achievements::ClaimedTiers(def);
    for (int tier = 0; tier < def.TierCount(); ++tier)
        Ui::CreateImage(fmt::format("Star{}", tier), face, UiArt::Star(), tier < claimed ? Won : Open,
                        {.Anchor = Ui::BottomLeft,
                         .Pivot = Ui::Bottom,
                         .Position = {size / 2 + static_cast<float>(tier - 1) * StarStep, 0},
                         .Size = Vec2(StarSize)});
}
} // namespace

AchievementsView& AchievementsView::Build(RectTransform& root, ProgressionPage& page) {
    constexpr float HeaderHeight = 70;
    AchievementsView& view = root.Object().Add<AchievementsView>();
    view.page = page;
    RectTransform& face =
        Ui::Face(MenuUi::Panel("Achievements", root, UiArt::CardStyle, Ui::At(Ui::BottomLeft, {0, 0}, root.Size())), 6);
    const Vec2 room = face.Size();
    // Leaves 16 units beside the columns and one Gap between them: a face 1000 wide gives cards of
    // (1000 - 16 - 14) / 2 = 485.
    view.cardWidth = (room.x - 16 - Gap) / 2;
    view.BuildHeader(face);
    view.content =
        MenuUi::ScrollList("List", face,
                           Ui::At(Ui::Top, {0, -HeaderHeight}, {room.x - 16, room.y - HeaderHeight - FooterHeight - 6}))
            .Content;
    view.BuildFooter(face);
    // Only marks the list. Several changes in one frame then cost a single rebuild, and a card
    // isn't destroyed while its own button is still handling the click that caused the change.
    Achievements::Changed.Add(&view, [&view] { view.dirty = true; });
    PlayerLevel::Changed.Add(&view, [&view](int, int) { view.dirty = true; });
    // Must come last: it needs cardWidth and content, and it fills labels that BuildHeader and
    // BuildFooter create.
    view.Rebuild();
    return view;
}

void AchievementsView::BuildHeader(RectTransform& face) {
    // The chips start without text. RefreshHeader binds their texts, here and after each rebuild.
    pointsLabel =
        MenuUi::Chip("Points", face, {UiIcon::Medal, {}, UiArt::Gold, 26}, Ui::At(Ui::TopLeft, {8, -4}, {360, 56}))
            .Text;
    const MenuUi::ChipParts tiers =
        MenuUi::Chip("Tiers", face, {UiIcon::Star, {}, UiArt::Dark, 24}, Ui::At(Ui::TopLeft, {388, -4}, {260, 56}));
    Ui::ShowArt(*tiers.Icon, UiArt::Star(), 28);
    tiersLabel = tiers.Text;
    const MenuUi::ChipParts level =
        MenuUi::Chip("Level", face, {UiIcon::User, {}, UiArt::Purple, 24}, Ui::At(Ui::TopRight, {-8, -4}, {260, 56}));
    levelLabel = level.Text;
}

void AchievementsView::BuildFooter(RectTransform& face) {
    const float width = face.Size().x - 16;
    RectTransform& footer = Ui::CreateRect("Footer", face, Ui::At(Ui::Bottom, {0, 0}, {width, FooterHeight}));
    hint = Ui::CreateLocLabel("Hint", footer, "achievements.hint",
                              {.Look = UiTheme::BodyOnDark(), .Size = 20, .Lies = Ui::Centered, .Least = 0.7f},
                              {.Size = {width - 20, 30}});
    hint->SetTint(Color::White.WithAlpha(0.75f));
    claimAll = Ui::CreateButton("ClaimAll", footer, {"achievements.claim_all", UiArt::Jade, UiIcon::Gift},
                                Ui::At(Ui::Right, {-34, 0}, Ui::ButtonArea(UiButtonSize::Medium, 330)));
    claimAll->Clicked = [this] { ClaimAll(); };
    claimAllBadge = UiBadge::AttachCorner(claimAll->Root());
    // Takes the hint's place when something can be claimed. The 420 units taken off the width keep
    // it clear of the claim-all button on the right.
    readyLabel = Ui::CreateLabel("Ready", footer, {},
                                 {.Look = UiTheme::PillLook(), .Size = 22, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
                                 Ui::At(Ui::Left, {18, 0}, {width - 420, 34}));
}

void AchievementsView::Rebuild() {
    for (const Card& card : cards) card.Root->Object().Destroy();
    cards.clear();
    // The size is read before the new card is added, so it equals the index that the card is about
    // to get.
    for (const AchievementDef* def : Sorted()) cards.push_back(BuildCard(*def, cards.size()));
    // Rounds up, so that a single last card gets its own line: 7 cards make 4 lines, and the
    // content becomes 4 * 148 + 12 = 604 high.
    const auto lines = static_cast<float>((cards.size() + 1) / 2);
    content->SetSizeDelta({content->SizeDelta().x, lines * (CardHeight + Gap) + 12});
    RefreshHeader();
    // Starts the entrance animation again for the new cards.
    clock = 0;
    dirty = false;
    if (page) page->RefreshBadges();
}

AchievementsView::Card AchievementsView::BuildCard(const AchievementDef& def, std::size_t index) {
    // The column gives -0.5 or 0.5, so cards 485 wide are centred 249.5 to the left and right of
    // the content's middle.
    const float x = (static_cast<float>(index % 2) - 0.5f) * (cardWidth + Gap);
    // Measures down to the card's centre: -73 for the first line, -221 for the second.
    const float y = -static_cast<float>(index / 2) * (CardHeight + Gap) - 6 - CardHeight / 2;
    const Vec2 size{cardWidth, CardHeight};
    RectTransform& root =
        Ui::CreateRect("Ach_" + def.Id, *content, {.Anchor = Ui::Top, .Position = {x, y}, .Size = size});
    RectTransform& face = AddPlate(root, def);
    // Keeps 26 units free below the disc for the stars, which are 20 high. A sunken face of 106
    // would allow 80, so the cap of 64 applies.
    const float emblem = std::min(face.Size().y - 26, 64.0f);
    AddEmblem(face, def, emblem);
    AddTexts(face, def, emblem + 14);
    AddReward(face, def, index);
    Card card{.Def = &def, .Root = root, .Claimable = Achievements::ClaimableTier(def) >= 0};
    // The spring already rests at 1, so this push makes the card bounce while it appears.
    if (card.Claimable) card.Pop.Velocity = 5;
    return card;
}

void AchievementsView::AddTexts(RectTransform& face, const AchievementDef& def, float x) {
    // The texts get the space between the emblem and the reward column: a face 457 wide with x =
    // 78 leaves 457 - 78 - 172 - 10 = 197.
    const float width = face.Size().x - x - RewardWidth - 10;
    int value = 0, target = 0;
    // Also fills in target, which the description and the bar's text below need.
    const float ratio = Achievements::Progress(def, value, target);
    Ui::CreateLocLabel("Name", face, def.NameKey(),
                       {.Look = UiTheme::PillLook(), .Size = 24, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
                       Ui::At(Ui::TopLeft, {x, 0}, {width, 30}));
    Label& about = Ui::CreateLabel("Desc", face, {},
                                   {.Look = UiTheme::BodyOnDark(), .Size = 20, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
                                   Ui::At(Ui::TopLeft, {x, -30}, {width, 26}));
    LocalizedText::Bind(about, def.DescKey(), {target});
    UiProgressBar& bar =
        UiProgressBar::Create("Bar", face, FillOf(def), true, Ui::At(Ui::BottomLeft, {x, 0}, {width, 24}));
    Ui::SetFontSize(*bar.Label(), 16, 0.6f);
    // Turns the shown ratio back into a count: 0.5 with a target of 30 reads "15 / 30". The target
    // is captured by value, because the bar keeps this function after AddTexts has returned.
    bar.SetFormat([target](float shown) {
        return PlayerWallet::Format(RoundToInt(static_cast<float>(target) * shown)) + " / "
               + PlayerWallet::Format(target);
    });
    bar.SetValue(ratio, true);
}

void AchievementsView::AddReward(RectTransform& face, const AchievementDef& def, std::size_t index) {
    if (Achievements::ClaimableTier(def) >= 0) {
        // The card isn't in the list yet, and the list may move its cards as it grows, so the
        // callback keeps the index and looks the card up when clicked. The index stays right until
        // Rebuild, which destroys this button too.
        Ui::CreateButton("Claim", face, {"achievements.claim", UiArt::CtaGreen, UiIcon::Gift},
                         Ui::At(Ui::Right, {0, 0}, Ui::ButtonArea(UiButtonSize::Small, RewardWidth)))
            .Clicked = [this, index] { Claim(cards[index]); };
    } else if (Achievements::IsComplete(def)) {
        MenuUi::Chip("Done", face, {UiIcon::Check, "achievements.done", UiArt::Gold, 20},
                     Ui::At(Ui::Right, {0, 0}, {RewardWidth, 46}));
    } else {
        // The cap keeps the tier within the achievement's own tiers, even if the current one lies
        // past the last.
        const std::array<RewardDef, 3> rewards =
            Achievements::RewardsOf(std::min(Achievements::CurrentTier(def), def.TierCount() - 1));
        // Only the first two of the three rewards get a chip. Their centres lie 36 apart, which
        // leaves 4 units between chips 32 high.
        for (const int chip : {0, 1})
            ProgressionUi::Chip(fmt::format("Chip{}", chip), face, rewards[static_cast<std::size_t>(chip)], 18,
                                Ui::At(Ui::Right, {0, chip == 0 ? 18 : -18}, {RewardWidth - 36, 32}));
    }
}

void AchievementsView::RefreshHeader() {
    LocalizedText::Bind(*pointsLabel, "achievements.points", {Achievements::TotalPoints()});
    LocalizedText::Bind(*tiersLabel, "achievements.tiers",
                        {Achievements::TotalClaimedTiers(), Achievements::TotalTiers()});
    LocalizedText::Bind(*levelLabel, "profile.level", {PlayerLevel::Level()});
    // This count switches the whole footer: 0 shows the hint, and 1 or more shows the button and
    // the ready text. Exactly 1 has its own text for the singular.
    const int ready = Achievements::ReadyTierCount();
    claimAll->SetVisible(ready > 0);
    claimAllBadge->SetCount(ready);
    hint->Object().SetActive(ready == 0);
    readyLabel->Object().SetActive(ready > 0);
    LocalizedText::Bind(*readyLabel, ready == 1 ? "achievements.ready_one" : "achievements.ready_count", {ready});
}

void AchievementsView::Celebrate(const RewardDef::Granted& granted, int bestTier, const RectTransform& from) {
    // Set before the celebration starts, so that its callback has the last word, however early it
    // comes.
    busy = true;
    MainMenu& menu = page->Menu();
    if (LobbyStage* lobby = menu.Lobby(); lobby && bestTier == BestTier) lobby->Confetti();
    // The view may be gone when the rewards land, so the callback holds a Ref and tests it.
    // Setting dirty then brings the claimed cards to their new places.
    ProgressionUi::Celebrate(&menu, granted, ProgressionUi::FlightPoint(menu, from), [view = Ref(*this)] {
        if (!view) return;
        view->busy = false;
        view->dirty = true;
    });
}

void AchievementsView::Claim(Card& card) {
    // While rewards are flying, the claim isn't even tried, and -1 takes the same way out as a
    // refused one.
    const int tier = busy ? -1 : Achievements::Claim(*card.Def);
    if (tier < 0) return;
    card.Pop.Velocity += 6;
    UiToasts::ShowKey("achievements.claimed", ToastKind::Reward,
                      {LocKey{card.Def->NameKey()}, LocKey{fmt::format("achievements.tier.{}", tier)}});
    // The claimed tier is the index into the reward tables, so tier 0 reads their first entries.
    const auto place = static_cast<std::size_t>(tier);
    Celebrate({.Damla = Achievements::DamlaPerTier[place],
               .Kristal = Achievements::KristalPerTier[place],
               .Xp = Achievements::XpPerTier[place]},
              tier, *card.Root);
}

void AchievementsView::ClaimAll() {
    if (busy) return;
    const Achievements::ClaimAllResult result = Achievements::ClaimAll();
    if (result.Tiers == 0) return;
    claimAll->Pop(5);
    if (result.Tiers == 1)
        UiToasts::ShowKey("achievements.claimed_all_one", ToastKind::Reward);
    else
        UiToasts::ShowKey("achievements.claimed_all", ToastKind::Reward, {result.Tiers});
    // All claimed tiers share one flight with the summed rewards. It starts at the button, as no
    // single card stands for them.
    Celebrate({.Damla = result.Damla, .Kristal = result.Kristal, .Xp = result.Xp}, result.BestTier, claimAll->Root());
}

// Relies on the flags stored when the cards were built. A true result means that a marked card was
// found: while busy, Claim leaves without claiming, and the result is still true.
bool AchievementsView::ClaimFirstReady() {
    const auto ready = std::ranges::find(cards, true, &Card::Claimable);
    if (ready == cards.end()) return false;
    Claim(*ready);
    return true;
}

void AchievementsView::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    if (dirty && !busy) return Rebuild();
    float delay = 0;
    for (Card& card : cards) {
        // Each card starts 0.03 s after the one before it and takes 0.3 s: the fifth starts at
        // 0.12 s and has finished by 0.42 s.
        const float grown = UiAnim::EaseOutBack((clock - delay) / 0.3f, 1.5f);
        // The spring multiplies the entrance scale, so a claim's push still shows after the card
        // has grown.
        card.Root->SetScale(grown * card.Pop.Step(1, 360, 12, dt));
        delay += 0.03f;
    }
}
