/*
 * Offers the premium track with a few sample rewards, a summary of what it holds, and its price.
 * Open reads the season's definition once and passes it to the helpers, which walk through the
 * tiers to pick the samples and add up the totals. Nothing is charged here: the purchase is left
 * to the callback that the caller supplies.
 */
#include "game/screens/progress/PremiumPopup.h"

#include "game/menu/MenuUi.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/UiBob.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr int MostTeasers = 3;

// The reward must have a cosmetic definition, because its rarity is read without a check;
// AddTeasers tests for that before the call. Indexes 0, 1 and 2 put the cards at -170, 0 and 170,
// so raising MostTeasers also needs a new layout.
void AddTeaser(RectTransform& body, const RewardDef& reward, int tier, int index) {
    const auto place = static_cast<float>(index);
    const UiArt::PillStyle& color = SkinCatalog::RarityStyle(reward.CosmeticDef()->Rarity);
    RectTransform& card = ProgressionUi::Plate(fmt::format("Teaser{}", index), body, MenuUi::TileOf(color), 26,
                                               Ui::AtTopEdge({(place - 1) * 170, -110}, {140, 150}));
    ProgressionUi::Art(card, reward, Ui::AtTopEdge({0, -62}, Vec2(90)));
    const MenuUi::ChipParts step = MenuUi::Chip("Tier", card, {UiIcon::None, {}, UiArt::Dark, 18},
                                                {.Anchor = Ui::Bottom, .Position = {0, 32}, .Size = {110, 32}});
    LocalizedText::Bind(step.Text, "season.tier_n", {tier});
    UiBob::Attach(card, 8, 1.1f * place);
}

// Shows the first cosmetic items of the premium track.
void AddTeasers(RectTransform& body, const SeasonDef& season) {
    // The tier is counted from 1 and goes up for every step, while teasers goes up only when a
    // card is added. If tiers 3, 7, 12 and 20 have premium cosmetics, the cards get indexes 0, 1
    // and 2 with the labels 3, 7 and 12, and tier 20 is passed over.
    int teasers = 0, tier = 0;
    for (const SeasonTier& step : season.Tiers) {
        ++tier;
        if (teasers < MostTeasers && step.Premium.CosmeticDef()) AddTeaser(body, step.Premium, tier, teasers++);
    }
}

void AddTexts(RectTransform& body, const SeasonDef& season) {
    // Kristal amounts are added up, but cosmetics are counted one by one: rewards of 50 Kristal, a
    // cosmetic and 100 Kristal give 150 and 1. Other kinds of reward don't enter the summary.
    int kristal = 0, things = 0;
    for (const SeasonTier& step : season.Tiers) {
        if (step.Premium.Kind == RewardKind::Kristal) kristal += step.Premium.Amount;
        if (step.Premium.Kind == RewardKind::Cosmetic) ++things;
    }
    Label& about = Ui::CreateLabel(
        "Desc", body, {},
        {.Look = UiTheme::BodyOnDark(), .Size = 26, .Lies = Ui::Centered, .Least = 0.65f, .Wraps = true},
        Ui::AtTopEdge({0, -258}, {640, 110}));
    LocalizedText::Bind(about, "season.premium_desc", {things, kristal, season.PremiumBonusTiers});
    const MenuUi::ChipParts price =
        MenuUi::Chip("Price", body, {UiIcon::Gem, {}, UiArt::Dark, 30}, Ui::AtTopEdge({0, -352}, {240, 60}));
    LocalizedText::Bind(price.Text, [amount = season.PremiumKristal] { return PlayerWallet::Format(amount); });
    Ui::CreateLocLabel("Note", body, "season.premium_note",
                       {.Look = UiTheme::BodyOnDark(), .Size = 19, .Lies = Ui::Centered, .Least = 0.7f},
                       Ui::AtTopEdge({0, -404}, {640, 30}))
        .SetTint(Color::White.WithAlpha(0.75f));
}
} // namespace

UiPopup& PremiumPopup::Open(std::function<void()> buy) {
    const SeasonDef& season = SeasonPass::Def();
    UiPopup& popup = UiPopup::Open("Premium", "season.premium_title", MenuUi::CardOf(UiArt::Gold), {760, 640}, 96);
    RectTransform& body = popup.Body();
    Ui::CreateImage("Rays", body, UiArt::Rays(), {1, 0.95f, 0.7f, 0.4f}, Ui::AtTopEdge({0, -110}, Vec2(420)))
        .Object()
        .Add<UiSpinner>()
        .Speed = -14;
    AddTeasers(body, season);
    AddTexts(body, season);
    const std::vector<UiButton*> buttons = popup.AddFooterButtons(
        {{"common.cancel", UiArt::White, {}}, {"season.buy", UiArt::Green, std::move(buy), true, UiIcon::Gem}});
    // Replaces the plain caption with one that includes the price. This takes the last button, so
    // the buy entry has to stay at the end of the list above.
    LocalizedText::Bind(*buttons.back()->Label, [amount = season.PremiumKristal] {
        return Loc::Get("season.buy") + "  " + PlayerWallet::Format(amount);
    });
    return popup;
}
