/*
 * Shows the daily and the weekly challenges on two cards side by side, with a bonus panel on the
 * daily one. Build creates a fixed set of rows once, and Refresh binds each row to the state at
 * its index whenever the challenges change. A row is never rebuilt: Bind updates it, and calls
 * Dress when a different challenge has taken its place. A claim sets busy until its celebration
 * ends, which holds back further claims and rerolls but not refreshing.
 */
#include "game/screens/progress/ChallengesView.h"

#include "engine/ui/CanvasGroup.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/player/progress/DailyRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/UiBob.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float Margin = 25; // layout units between the rows and the card's sides
// Used both to create the bonus dots and to redraw them in RefreshBonus, so the two sizes can't
// drift apart.
constexpr float DotSize = 22;
constexpr Vec2 DoneSize{162, 42};

// What differs between the two periods' cards. The time to the reset is a function, so the
// countdown can ask for it anew instead of keeping the value from when the card was built.
struct CardText {
    std::string_view TitleKey;
    std::int64_t (*UntilReset)();
};

RectTransform& BuildCard(std::string name, RectTransform& page, const UiArt::PillStyle& color, const CardText& text,
                         const UiPlace& place) {
    RectTransform& card = MenuUi::Panel(std::move(name), page, MenuUi::CardOf(color), place);
    Ui::CreateRibbon("Ribbon", card, text.TitleKey, UiArt::Gold,
                     {.Anchor = Ui::Top, .Position = {0, -40}, .Size = {440, 84}}, 38);
    const MenuUi::ChipParts reset = MenuUi::Chip("Reset", card, {UiIcon::Clock, {}, UiArt::Dark, 19},
                                                 {.Anchor = Ui::Top, .Position = {0, -98}, .Size = {300, 36}});
    // Captures the function pointer itself and not the CardText, which is a temporary in Build and
    // gone long before the countdown ends.
    MenuUi::LiveText(reset.Text, [until = text.UntilReset] {
        return Loc::Format("challenges.reset", {LiveEvents::FormatCountdown(until())});
    });
    return card;
}

// Serves both the rows and the bonus panel. The caller sets Clicked and decides when the button is
// visible.
UiButton& ClaimButton(RectTransform& parent, float x) {
    UiButton& button = Ui::CreateButton("Claim", parent, {"challenges.claim", UiArt::Green, UiIcon::Gift},
                                        Ui::At(Ui::Right, {x, 0}, {186, 64}));
    button.SparkleOnClick = true;
    return button;
}

RectTransform& DoneChip(RectTransform& parent, float x) {
    return MenuUi::Chip("Done", parent, {UiIcon::Check, "achievements.done", UiArt::Jade, 20},
                        Ui::At(Ui::Right, {x, 0}, DoneSize))
        .Root;
}

void AddNote(std::string name, RectTransform& card, std::string_view key, float y, float width) {
    Ui::CreateLocLabel(std::move(name), card, key,
                       {.Look = UiTheme::BodyOnDark(), .Size = 20, .Lies = Ui::Centered, .Least = 0.7f},
                       {.Anchor = Ui::Bottom, .Position = {0, y}, .Size = {width, 30}})
        .SetTint(Color::White.WithAlpha(0.75f));
}

// Points, Damla and Xp are listed even at zero, while Kristal is listed only when there is some,
// so the result has 3 or 4 parts.
std::vector<RewardDef> PartsOf(const ChallengeReward& reward) {
    std::vector<RewardDef> parts{RewardDef::Points(reward.Points), RewardDef::Damla(reward.Damla),
                                 RewardDef::Xp(reward.Xp)};
    if (reward.Kristal > 0) parts.push_back(RewardDef::Kristal(reward.Kristal));
    return parts;
}

// Adds a chip for each part of the reward, two in a row.
void AddChips(RectTransform& parent, const ChallengeReward& reward, Vec2 size, float fontSize, Vec2 step) {
    const std::vector<RewardDef> parts = PartsOf(reward);
    // Centres the lines around the parent's middle: 3 parts make 2 lines, so with a step of 41 the
    // first lies at 20.5 and the second at -20.5. A single line would lie at 0.
    const float top = step.y / 2 * (std::ceil(static_cast<float>(parts.size()) / 2) - 1);
    for (std::size_t index = 0; index < parts.size(); ++index)
        ProgressionUi::Chip(
            fmt::format("Chip{}", index), parent, parts[index], fontSize,
            Ui::At(Ui::Left, {static_cast<float>(index % 2) * step.x, top - static_cast<float>(index / 2) * step.y},
                   size));
}

// A target of zero or less counts as full, which also avoids a division by zero. Progress 3 of 12
// gives 0.25.
float ShareOf(const ChallengeState& state) {
    return state.Target <= 0 ? 1 : static_cast<float>(state.Progress) / static_cast<float>(state.Target);
}

// Finds the state of a challenge. Called again for each use, because the lists are replaced every day and every week.
ChallengeState* StateAt(ChallengePeriod period, int index) {
    // The pointer leads into the list itself, so it must not be kept beyond the current use. A
    // list shorter than the number of rows gives null, and Bind hides such a row.
    std::vector<ChallengeState>& states = Challenges::Of(period);
    return index < std::ssize(states) ? &states[static_cast<std::size_t>(index)] : nullptr;
}

// Falls back to the bare id when no definition is found, so that the toast still has something to
// show.
std::string NameOf(const ChallengeState& state) {
    const ChallengeDef* def = Challenges::Find(state.Id);
    return def ? Loc::Format(def->NameKey(), {state.Target}) : state.Id;
}
} // namespace

ChallengesView& ChallengesView::Build(RectTransform& root, ProgressionPage& page) {
    constexpr float Gap = 20;
    // Two equal cards share the width: 1620 units give cards of (1620 - 20) / 2 = 800, and rows of
    // 800 - 2 * 25 = 750.
    const Vec2 size = root.Size(), cardSize{(size.x - Gap) / 2, size.y};
    const float width = cardSize.x - 2 * Margin;
    ChallengesView& view = root.Object().Add<ChallengesView>();
    view.page = page;
    RectTransform& daily = BuildCard("Daily", root, UiArt::Blue, {"challenges.daily", Challenges::UntilDailyReset},
                                     Ui::At(Ui::BottomLeft, {0, 0}, cardSize));
    RectTransform& weekly =
        BuildCard("Weekly", root, UiArt::Purple, {"challenges.weekly", Challenges::UntilWeeklyReset},
                  Ui::At(Ui::BottomLeft, {cardSize.x + Gap, 0}, cardSize));
    // Daily and weekly rows alternate in the list. That order decides which row ClaimFirstReady
    // takes first and in which order the rows appear. Daily rows are 100 high and 108 apart,
    // weekly ones 126 high and 140 apart.
    for (int index = 0; index < Challenges::PerPeriod; ++index) {
        const float step = static_cast<float>(index);
        view.rows.push_back(view.BuildRow(daily, ChallengePeriod::Daily, index, {0, -178 - 108 * step}, {width, 100}));
        view.rows.push_back(
            view.BuildRow(weekly, ChallengePeriod::Weekly, index, {0, -192 - 140 * step}, {width, 126}));
    }
    AddNote("Note", weekly, "challenges.weekly_note", 50, width);
    view.BuildBonus(daily, width);
    // Refreshing at once is possible because rows are reused: the row whose button caused the
    // change still exists afterwards.
    Challenges::Changed.Add(&view, [&view] { view.Refresh(); });
    // Needs all rows and the bonus panel in place, since it writes to both without testing for the
    // panel's parts.
    view.Refresh();
    return view;
}

ChallengesView::Row ChallengesView::BuildRow(RectTransform& card, ChallengePeriod period, int index, Vec2 position,
                                             Vec2 size) {
    constexpr float RewardsWidth = 268;
    const bool isDaily = period == ChallengePeriod::Daily;
    // The text lies between the disc and the rewards: a daily row of 750 by 100 has a disc of 70,
    // text from x = 104 and a text width of 750 - 104 - 268 = 378.
    const float disc = size.y - 30, textStart = disc + 34, textWidth = size.x - textStart - RewardsWidth;
    Row row{.Period = period, .Index = index};
    RectTransform& root =
        Ui::CreateRect(fmt::format("Row{}", index), card, {.Anchor = Ui::Top, .Position = position, .Size = size});
    row.Root = root;
    row.Group = root.Object().Add<CanvasGroup>();
    Ui::CreateInset("Well", root, true, 26, {.Size = size});
    // The colour lasts only until Dress gives the disc its challenge's own style.
    row.Disc = Ui::CreateDisc("Disc", root, UiArt::Purple,
                              {.Anchor = Ui::Left, .Position = {disc / 2 + 18, 0}, .Size = Vec2(disc)});
    Label& name = Ui::CreateLabel(
        "Name", root, {},
        {.Look = UiTheme::BodyOnDark(), .Size = 22, .Lies = Ui::LeftFromTop, .Least = 0.7f, .Wraps = true},
        Ui::At(Ui::TopLeft, {textStart, isDaily ? -7 : -12}, {textWidth, 0.46f * size.y}));
    name.Restyle([](TextStyle& style) { style.LineSpacing = -16; });
    row.Name = name;
    row.Bar =
        UiProgressBar::Create("Bar", root, UiArt::Jade, true, Ui::At(Ui::BottomLeft, {textStart, 9}, {textWidth, 24}));
    Ui::SetFontSize(*row.Bar->Label(), 17, 0.6f);
    // Lies in the same area on the right as the claim button and the done chip. Bind shows one of
    // the three.
    row.Chips = Ui::CreateRect("Chips", root, Ui::At(Ui::Right, {-16, 0}, {244, size.y}));
    AddChips(*row.Chips, Challenges::RewardOf(period), {119, 35}, 20, {125, 41});

    // The index stays valid, because rows are never moved or removed.
    const std::size_t place = rows.size();
    row.Claim = ClaimButton(root, -14);
    // The row built here is a local that Build adds to the list afterwards, and the list may still
    // move its rows as it grows. The callback therefore looks the row up by its place, which is
    // right only if each row is added before the next one is built.
    row.Claim->Clicked = [this, place] { Claim(rows[place]); };
    row.Done = DoneChip(root, -14);
    // Weekly rows get no reroll button, so row.Reroll stays empty for them and has to be tested
    // before use.
    if (isDaily) {
        row.Reroll = Ui::CreateIconButton("Reroll", root, UiIcon::Reroll, UiArt::Teal, 44,
                                          {.Anchor = Ui::TopRight, .Position = {-34, -6}});
        row.Reroll->Clicked = [this, place] { AskToReroll(rows[place]); };
    }
    return row;
}

void ChallengesView::BuildBonus(RectTransform& card, float width) {
    constexpr float Height = 96;
    RectTransform& bonus =
        Ui::CreateRect("Bonus", card, {.Anchor = Ui::Bottom, .Position = {0, 114}, .Size = {width, Height}});
    RectTransform& face =
        Ui::Face(ProgressionUi::Plate("Panel", bonus, MenuUi::TileOf(UiArt::Gold), 26, {.Size = {width, Height}}), 2);
    const Vec2 room = face.Size();
    const float picture = room.y - 4, textStart = picture + 16;

    // Without a picture of that name, an icon takes its place at 70% of the size. Both share the
    // steps below.
    Sprite* gift = ShopArt::Named("Gift");
    const UiPlace giftPlace{.Anchor = Ui::Left, .Position = {picture / 2 + 2, 2}, .Size = Vec2(picture)};
    Image& art =
        gift ? Ui::CreateImage("Gift", face, gift, Color::White, giftPlace)
             : Ui::CreateIcon("Gift", face, UiIcon::Gift,
                              {.Anchor = Ui::Left, .Position = giftPlace.Position, .Size = Vec2(0.7f * picture)});
    art.SetKeepsAspect(true);
    UiBob::Attach(art.Rect(), 2);
    Ui::CreateLocLabel("Title", face, "challenges.bonus",
                       {.Look = UiTheme::PillLook(), .Size = 24, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
                       Ui::At(Ui::TopLeft, {textStart, 0}, {room.x - textStart - 226, 34}));
    for (std::size_t dot = 0; dot < bonusDots.size(); ++dot)
        bonusDots[dot] = Ui::CreateDisc(fmt::format("Dot{}", dot), face, UiArt::White,
                                        {.Anchor = Ui::BottomLeft,
                                         .Position = {textStart + 14 + 34 * static_cast<float>(dot), 15},
                                         .Size = Vec2(DotSize)});
    bonusChips = Ui::CreateRect("Chips", face, Ui::At(Ui::Right, {-6, 0}, {214, room.y}));
    // Two lines of chips have to fit beside the picture, so a chip is at most half its height, and
    // never above 34: a picture of 84 gives min(34, 42) = 34.
    const float chip = std::min(34.0f, picture / 2);
    AddChips(*bonusChips, Challenges::DailyBonus, {104, chip}, 19, {110, chip + 4});
    bonusButton = ClaimButton(face, -6);
    bonusButton->Clicked = [this] { ClaimBonus(); };
    bonusDone = DoneChip(face, -6);

    Label& hint = Ui::CreateLabel("RerollHint", card, {},
                                  {.Look = UiTheme::BodyOnDark(), .Size = 19, .Lies = Ui::Centered, .Least = 0.7f},
                                  {.Anchor = Ui::Bottom, .Position = {0, 44}, .Size = {width, 26}});
    hint.SetTint(Color::White.WithAlpha(0.75f));
    // Binds a function instead of a fixed key, because the text depends on whether a reroll is
    // left at that moment.
    LocalizedText::Bind(
        hint, [] { return Loc::Get(Challenges::CanReroll() ? "challenges.reroll_hint" : "challenges.reroll_used"); });
    rerollHint = hint;
}

void ChallengesView::Refresh() {
    // Looks up each state anew, since the lists may have been replaced since the last call.
    for (Row& row : rows) Bind(row, StateAt(row.Period, row.Index));
    RefreshBonus();
    if (page) page->RefreshBadges();
}

void ChallengesView::RefreshBonus() {
    const int claimed = Challenges::DailyClaimedCount();
    // Fills the dots from the left: with 2 challenges claimed, dots 0 and 1 turn jade and the
    // others are white.
    for (int dot = 0; dot < std::ssize(bonusDots); ++dot)
        bonusDots[static_cast<std::size_t>(dot)]->SetSprite(
            UiArt::Circle(DotSize, dot < claimed ? UiArt::Jade : UiArt::White));
    const bool isReady = Challenges::DailyBonusReady(), isTaken = Challenges::DailyBonusTaken();
    bonusButton->SetVisible(isReady);
    bonusDone->Object().SetActive(isTaken);
    // The reward is listed only while the bonus is still to be earned. After that, the button or
    // the done chip needs the space.
    bonusChips->Object().SetActive(!isReady && !isTaken);
    // Evaluates the bound function again, so that the hint follows a reroll that was used or
    // became available.
    LocalizedText::Of(*rerollHint).Refresh();
}

// Gives the row the look of a new challenge. Bind calls it only when the id differs, so mere
// progress doesn't recreate the icon or make the row pop.
void ChallengesView::Dress(Row& row, const ChallengeDef& def, const ChallengeState& state) const {
    const float disc = row.Root->Size().y - 30;
    row.Id = state.Id;
    row.Disc->SetSprite(UiArt::Circle(disc, def.Style));
    // The icon is a separate object on the disc, so the old one has to go first, or the two would
    // lie on top of each other. A row that was never dressed has none.
    if (row.Icon) row.Icon->Object().Destroy();
    row.Icon =
        Ui::CreateIcon("Icon", row.Disc->Rect(), def.Icon,
                       {.Position = {0, UiKit::FaceLift(KitShape::Bean, Vec2(disc)) + 1}, .Size = Vec2(0.46f * disc)});
    LocalizedText::Bind(*row.Name, def.NameKey(), {state.Target});
    row.Bar->SetValue(ShareOf(state), true);
    row.Pop.Velocity += 3;
}

void ChallengesView::Bind(Row& row, const ChallengeState* state) {
    // A row without a state is hidden. Everything after the next check reads the state or its
    // definition, so neither may be null there.
    row.Root->Object().SetActive(state != nullptr);
    const ChallengeDef* def = state ? Challenges::Find(state->Id) : nullptr;
    if (!def) return;
    if (row.Id != state->Id) Dress(row, *def, *state);
    // The target is captured by value, because the state may be replaced while the bar still uses
    // this function. With a target of 12, a shown ratio of 0.5 reads "6 / 12".
    row.Bar->SetFormat([target = state->Target](float shown) {
        return fmt::format("{} / {}", RoundToInt(shown * static_cast<float>(target)), target);
    });
    row.Bar->SetValue(ShareOf(*state));
    const bool isClaimable = state->Done() && !state->Claimed;
    // Compares with the flag from the last call, so the row pops only on becoming claimable and
    // not on each refresh. The flag must therefore be updated after this line.
    if (isClaimable && !row.Claimable) row.Pop.Velocity += 5;
    row.Claimable = isClaimable;
    row.Claim->SetVisible(isClaimable);
    row.Done->Object().SetActive(state->Claimed);
    row.Chips->Object().SetActive(!isClaimable && !state->Claimed);
    // A reroll is offered only for a challenge that isn't done yet, and only while one is left.
    if (row.Reroll) row.Reroll->SetVisible(!state->Done() && Challenges::CanReroll());
    row.Group->SetAlpha(state->Claimed ? 0.6f : 1);
}

void ChallengesView::Celebrate(const ChallengeReward& reward, const RectTransform& from) {
    busy = true;
    MainMenu& menu = page->Menu();
    // The callback holds a Ref, because the view may be gone before the rewards land. It has only
    // busy to clear, as the rows are refreshed through Challenges::Changed.
    ProgressionUi::Celebrate(
        &menu, {.Damla = reward.Damla, .Kristal = reward.Kristal, .Xp = reward.Xp, .Points = reward.Points},
        ProgressionUi::FlightPoint(menu, from), [view = Ref(*this)] {
            if (view) view->busy = false;
        });
}

void ChallengesView::Claim(Row& row) {
    // While rewards are flying, the row is treated as if it had no state, so the click has no
    // effect.
    ChallengeState* state = busy ? nullptr : StateAt(row.Period, row.Index);
    if (!state) return;
    const std::string name = NameOf(*state); // read before claiming, which may replace the list
    ChallengeReward reward;
    // Fills in the reward. If the claim is refused, there is no toast and no flight. The state
    // isn't read after this line, because the claim may have replaced its list.
    if (!Challenges::Claim(state, reward)) return;
    row.Pop.Velocity += 6;
    UiToasts::ShowKey("challenges.claimed", ToastKind::Reward, {name});
    Celebrate(reward, *row.Root);
}

// Looks only at the rows, not at the daily bonus. True means that a row marked claimable was
// found, even if Claim then does nothing because of busy.
bool ChallengesView::ClaimFirstReady() {
    const auto ready = std::ranges::find(rows, true, &Row::Claimable);
    if (ready == rows.end()) return false;
    Claim(*ready);
    return true;
}

void ChallengesView::ClaimBonus() {
    ChallengeReward reward;
    // busy is tested first, so the bonus isn't taken while an earlier reward is still flying.
    if (busy || !Challenges::ClaimDailyBonus(reward)) return;
    UiToasts::ShowKey("challenges.bonus_claimed", ToastKind::Reward);
    Celebrate(reward, bonusButton->Root());
    if (LobbyStage* lobby = page->Menu().Lobby()) lobby->Confetti();
}

void ChallengesView::AskToReroll(const Row& row) const {
    // Asks the player only if a reroll is possible now. The callback checks again, since this may
    // have changed by the time of the answer.
    if (busy || !Challenges::CanReroll() || !StateAt(row.Period, row.Index)) return;
    // The list may be replaced before the player answers, so the callback finds the challenge by its id.
    UiPopups::Confirm("challenges.reroll_title", "challenges.reroll_message", {}, "challenges.reroll_confirm",
                      [id = row.Id] {
                          std::vector<ChallengeState>& today = Challenges::Of(ChallengePeriod::Daily);
                          const auto state = std::ranges::find(today, id, &ChallengeState::Id);
                          // A challenge that is no longer in today's list ends the matter here.
                          // The end test has to come first, because the end iterator must not be
                          // dereferenced for the call to Reroll.
                          if (state == today.end() || !Challenges::Reroll(&*state)) return;
                          UiToasts::ShowKey("challenges.rerolled", ToastKind::Success);
                          Haptics::Selection();
                      });
}

void ChallengesView::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    float delay = 0;
    for (Row& row : rows) {
        // Each row starts 0.06 s after the one before it and takes 0.35 s: the fourth starts at
        // 0.18 s and has finished by 0.53 s. Refresh doesn't reset the clock, so new challenges
        // don't replay the entrance.
        const float grown = UiAnim::EaseOutBack((clock - delay) / 0.35f, 1.6f);
        // The spring multiplies the entrance scale, so the pushes from Dress, Bind and Claim show
        // at any time. They add up if several come together.
        row.Root->SetScale(grown * row.Pop.Step(1, 360, 12, dt));
        delay += 0.06f;
    }
}
