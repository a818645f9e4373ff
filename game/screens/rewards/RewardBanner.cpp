/*
 * Builds a card with the result and gains of one match, pops it in, sways it gently and shrinks it
 * away once dismissed. Show creates the panel, attaches the component to it and then lets AddTitle
 * and AddChips fill it, so `card` has to be set before either runs. AddChips keeps a reference to
 * each reward's chip, and the Point methods turn these into start points for flights. Update plays
 * the arrival or the exit depending on `leaving`, and destroys the card's object when the exit
 * ends.
 */
#include "game/screens/rewards/RewardBanner.h"

#include "engine/ui/CanvasGroup.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Sfx.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <vector>

namespace {
constexpr float FlightStart = 60; // layout units from a chip's centre left to its icon, where flights start

const UiArt::PillStyle& CardColor(const MatchReward& reward) { return reward.Won ? UiArt::Gold : UiArt::Purple; }

// A tournament title leaves out `total`, while the title of a normal match gives both the place
// and the number of competitors.
std::string TitleOf(bool tournament, bool won, int placement, int total) {
    if (tournament)
        return won ? Loc::Get("tournament.banner_crown")
                   : Loc::Format("tournament.banner_place", {Loc::Ordinal(placement)});
    return won ? Loc::Get("reward.crown") : Loc::Format("reward.placement", {Loc::Ordinal(placement), total});
}
} // namespace

RewardBanner& RewardBanner::Show(RectTransform& layer, const MatchReward& reward) {
    RectTransform& card = MenuUi::Panel("RewardBanner", layer, MenuUi::CardOf(CardColor(reward)),
                                        {.Position = {0, 40}, .Size = {620, 230}});
    RewardBanner& banner = card.Object().Add<RewardBanner>();
    banner.card = card;
    banner.group = card.Object().Add<CanvasGroup>();
    banner.group->SetCatchesPointers(false);
    banner.AddTitle(reward);
    banner.AddChips(reward);
    // Update grows the card from zero. Without this line it would stand at its default scale until
    // the first Update.
    card.SetScale(0);
    Sfx::Play(SfxId::ToastReward);
    return banner;
}

void RewardBanner::AddTitle(const MatchReward& reward) {
    const Ui::Ribbon ribbon = Ui::CreateRibbon("Ribbon", *card, {}, CardColor(reward),
                                               {.Anchor = Ui::Top, .Position = {0, 4}, .Size = {440, 86}}, 44);
    // The fields are copied into the callback because the binding outlives this call, and `reward`
    // is a reference that may not.
    LocalizedText::Bind(ribbon.Title, [tournament = reward.Tournament, won = reward.Won, placement = reward.Placement,
                                       total = reward.Total] { return TitleOf(tournament, won, placement, total); });
}

void RewardBanner::AddChips(const MatchReward& reward) {
    constexpr float Gap = 12, Height = 70, Y = -18, IconRoom = 32, Margin = 12;
    constexpr struct {
        float Width, FontSize;
    } Sizes[] = {{220, 38}, {184, 30}, {140, 27}}; // for two, three and four chips
    // Damla and Xp get a chip even when their amount is zero, so the count runs from 2 to 4 and
    // `count - 2` is a valid index into Sizes. A new kind of reward would need another entry
    // there.
    const int count = 2 + (reward.Kristal > 0) + (reward.SeasonPoints > 0);
    const auto [width, fontSize] = Sizes[count - 2];
    // Centre of the first chip, chosen so that the row is centred on the card. Three chips of 184
    // give -(2 * 196) / 2 = -196, and the next ones land at 0 and 196. Four chips of 140 with
    // their gaps take 596 of the card's 620 units.
    float x = -(static_cast<float>(count - 1) * (width + Gap)) / 2;
    std::vector<Label*> amounts;
    // Places one chip at `x` and moves `x` on to the next, so the order of the calls below is the
    // order from left to right. It works on `x` and `amounts` by reference and is used during this
    // call only.
    const auto add = [&](std::string name, UiIcon icon, std::function<std::string()> text) {
        const MenuUi::ChipParts chip = MenuUi::Chip(std::move(name), *card, {icon, {}, UiArt::Dark, fontSize},
                                                    {.Position = {x, Y}, .Size = {width, Height}});
        // Chips of 220 and 184 put the icon at 50 and 32, which is 60 left of their centre. At 140
        // the result would be 10, so the minimum of 16 applies.
        const float start = std::max(16.0f, width / 2 - FlightStart), lift = chip.Text.Rect().OffsetMin().y;
        chip.Icon->Rect().SetPosition({start, lift});
        chip.Icon->Object().Add<UiOverhang>();
        chip.Text.Rect().SetOffsets({start + IconRoom, lift}, {-Margin, lift});
        LocalizedText::Bind(chip.Text, std::move(text));
        amounts.push_back(&chip.Text);
        x += width + Gap;
        return chip;
    };
    // The chips' callbacks also copy their amounts, since they build the text again whenever the
    // binding is refreshed.
    damlaChip = add("Damla", UiIcon::Drop, [amount = reward.Damla] { return PlayerWallet::FormatGain(amount); }).Root;
    const MenuUi::ChipParts xp = add("Xp", UiIcon::Star, [amount = reward.Xp] {
        return Loc::Format("reward.xp_amount", {Loc::Culture().Show(amount, "N0")});
    });
    Ui::ShowArt(*xp.Icon, UiArt::Star(), 0.6f * Height);
    xpChip = xp.Root;
    if (reward.Kristal > 0)
        kristalChip =
            add("Kristal", UiIcon::Gem, [amount = reward.Kristal] { return fmt::format("+{}", amount); }).Root;
    if (reward.SeasonPoints > 0) {
        const MenuUi::ChipParts season = add("Season", UiIcon::Ticket, [points = reward.SeasonPoints] {
            return fmt::format("+{} {}", points, Loc::Get("season.points_short"));
        });
        season.Icon->SetTint(ProgressionUi::TicketTint);
        seasonChip = season.Root;
    }
    // All amounts get the same font size: the one at which the longest fits.
    float shown = fontSize;
    // This loop needs every chip's text and offsets to be in place already, so it has to follow
    // the last call of `add`.
    for (const Label* amount : amounts) shown = std::min(shown, amount->ShownSize());
    for (Label* amount : amounts) Ui::SetFontSize(*amount, shown, 0.6f);

    // The bonus chip sits at the card's bottom edge, outside the row. That is why it isn't part of
    // `count` and has no influence on the shared font size.
    if (reward.DoubleXp)
        MenuUi::Chip("Bonus", *card, {UiIcon::Bolt, "reward.double_xp", UiArt::Orange, 24},
                     {.Anchor = Ui::Bottom, .Position = {130, 32}, .Size = {190, 42}});
}

// Starts the exit and leaves the rest to Update. Another call during the exit starts it over from
// full size.
void RewardBanner::Dismiss() {
    leaving = true;
    leaveTime = 0;
}

// Chip positions are relative to the card and the card's is relative to the layer, so their sum is
// a point in the layer. The card's scale and sway are ignored. With three chips, Damla's is at
// (-196, -18) and the card at (0, 40), which gives (-256, 22) for a flight start of 60.
Vec2 RewardBanner::PointOn(const RectTransform& chip, float toTheLeft) const {
    return chip.Position() + card->Position() - Vec2(toTheLeft, 0);
}

Vec2 RewardBanner::DamlaPoint() const { return PointOn(*damlaChip, FlightStart); }
Vec2 RewardBanner::KristalPoint() const { return PointOn(kristalChip ? *kristalChip : *damlaChip, FlightStart); }
Vec2 RewardBanner::XpPoint() const { return PointOn(*xpChip, FlightStart); }
Vec2 RewardBanner::SeasonPoint() const { return PointOn(seasonChip ? *seasonChip : *xpChip, 40); }

void RewardBanner::Update() {
    constexpr float Arrival = 0.4f, Exit = 0.25f; // duration of the animations, in seconds
    const float dt = UiFx::FrameTime(0.1f);
    if (!leaving) {
        time += dt;
        card->SetScale(UiAnim::EaseOutBack(time / Arrival, 2));
        // The sway goes between -1.2 and 1.2 and repeats about every 3.1 seconds. It starts at
        // zero, so the card arrives upright.
        card->SetRotation(std::sin(2 * time) * 1.2f);
        return;
    }
    leaveTime += dt;
    const float share = Clamp01(leaveTime / Exit);
    // The card shrinks to 0.7 while it fades evenly. The cubic curve keeps it near full size at
    // first: halfway through, the scale is still about 0.96 and the alpha 0.5.
    card->SetScale(1 - 0.3f * UiAnim::EaseInCubic(share));
    group->SetAlpha(1 - share);
    if (share >= 1) Object().Destroy();
}
