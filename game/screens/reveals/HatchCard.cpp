// The result of a hatched egg: a card about the creature, and the buttons below it.

#include "engine/base/Clock.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

namespace {
// The card comes to rest at -700 + 522 = -178.
constexpr float CardHidden = -700, CardRise = 522, ButtonGap = 24; // layout units; CardHidden is below the screen

// Fills the bar in proportion to the copies needed for a merge: 3 of 4 give 0.75. Surplus copies
// stay at 1 and negative counts at 0. MergeCount must be above zero.
float MergeShare(int copies) {
    return Clamp01(static_cast<float>(std::max(copies, 0)) / static_cast<float>(NorbleClasses::Config().MergeCount));
}
} // namespace

void HatchSequence::ShowResult() {
    // Restarts phaseTime, which ShowCard uses as the clock for the card and the buttons. Update
    // gets here after the burst, and Back can get here sooner.
    Enter(Phase::Result);
    const NorbleClassDef& def = *result.Class;
    const UiArt::PillStyle& rarity = SkinCatalog::RarityStyle(def.Rarity);
    RectTransform& card =
        MenuUi::Panel("Result", Stage(), MenuUi::CardOf(rarity), {.Position = {0, CardHidden}, .Size = {760, 250}});
    // The card was created below the screen. ShowCard raises it through this reference.
    resultCard = card;
    Ui::CreateRibbon("Ribbon", card, result.IsNew ? "hatch.new" : "hatch.copy",
                     result.IsNew ? UiArt::Red : UiArt::Purple,
                     {.Anchor = Ui::Top, .Position = {0, 6}, .Size = {430, 80}}, 40);
    Ui::CreateLocLabel("Name", card, def.NameKey(),
                       {UiTheme::CandyLook(rarity.Border), 54, MenuUi::NameAlignment(), 0.6f},
                       {.Anchor = Ui::Top, .Position = {0, -82}, .Size = {560, 64}});
    MenuUi::Chip("Rarity", card, {UiIcon::Star, SkinCatalog::RarityKey(def.Rarity), UiArt::Dark, 22},
                 {.Anchor = Ui::Top, .Position = {-110, -138}, .Size = {204, 44}});
    MenuUi::Chip("Role", card, {NorbleRoles::Icon(def.Role), def.RoleKey(), NorbleRoles::Style(def.Role), 22},
                 {.Anchor = Ui::Top, .Position = {110, -138}, .Size = {204, 44}});
    AddFacts(card);
    AddButtons();
    if (result.IsNew) {
        // Throws confetti from both sides, so that the card in the middle stays readable.
        for (const float side : {-430.0f, 430.0f}) Confetti({side, 60}, 25, 900);
        Flash(0.3f);
    }
}

// A new creature shows its ability, and a copy shows the progress towards a merge.
void HatchSequence::AddFacts(RectTransform& card) {
    const NorbleClassDef& def = *result.Class;
    if (result.IsNew) {
        const MenuUi::ChipParts ability =
            MenuUi::Chip("Ability", card, {UiIcons::Of(def.Ability), {}, UiArt::Glass, 22},
                         {.Anchor = Ui::Bottom, .Position = {0, 50}, .Size = {420, 44}});
        LocalizedText::Bind(ability.Text, "hatch.ability", {LocKey{def.AbilityNameKey()}});
    } else {
        UiProgressBar& bar = UiProgressBar::Create("Copies", card, UiArt::Gold, true,
                                                   {.Anchor = Ui::Bottom, .Position = {0, 50}, .Size = {420, 40}});
        copiesBar = bar;
        // Starts one copy short, so that ShowCard can fill the bar up to the new count. With 3
        // copies of 5 it goes from 0.4 to 0.6.
        bar.SetValue(MergeShare(result.Copies - 1), true);
        const int needed = NorbleClasses::Config().MergeCount;
        if (result.Copies >= needed)
            LocalizedText::Bind(*bar.Label(), "hatch.merge_ready");
        else
            LocalizedText::Bind(*bar.Label(), "hatch.copies", {result.Copies, needed});
        Ui::AutoSize(*bar.Label(), 0.6f);
    }
    // Nothing is shown for a hatch without a gain. Facts that don't depend on the gain have to be
    // added above this line.
    if (result.Damla <= 0) return;
    const MenuUi::ChipParts gain = MenuUi::Chip("Damla", card, {UiIcon::Drop, {}, UiArt::Dark, 30},
                                                {.Anchor = Ui::TopRight, .Position = {-90, -40}, .Size = {150, 52}});
    LocalizedText::Bind(gain.Text, [damla = result.Damla] { return PlayerWallet::FormatGain(damla); });
    gain.Root.SetRotation(-6);
    gain.Root.Object().Add<UiOverhang>();
}

void HatchSequence::AddButtons() {
    const std::string& id = result.Class->Id;
    RectTransform& row = Ui::CreateRect("Buttons", Stage(), {.Position = {0, -372}, .Size = {900, 90}});
    buttons = row;
    // Hidden by its scale until ShowCard lets the row grow.
    row.SetScale(0);
    const UiPlace usual{.Size = {198, 64}};
    std::vector<UiButton*> all;
    all.push_back(&Ui::CreateButton("Ok", row, {"common.ok", UiArt::White, UiIcon::Check, 26}, usual));
    all.back()->Clicked = [this] { Finish(); };
    // Offered only for a creature that the player owns and isn't using yet.
    if (NorbleCollection::Owns(id) && PlayerLook::StyleId() != id) {
        all.push_back(&Ui::CreateButton("Use", row, {"norbles.use", UiArt::Green, UiIcon::Norble, 26}, usual));
        all.back()->Clicked = [this] { Use(); };
    }
    // Needs a function from the caller that supplies another hatch, and an egg that isn't the
    // daily chest.
    if (again && result.Egg && !result.Egg->DailyChest) {
        // Remembers the price on the button, so that OpenAgain can tell whether it has changed
        // since.
        price = NorbleCollection::DealPrice(*result.Egg);
        againButton = MenuUi::PriceButton("Again", row, price, UiArt::Orange, {.Size = {215, 64}});
        all.push_back(againButton.Get());
        againButton->Clicked = [this] { OpenAgain(); };
        Ui::CreateLocLabel("Caption", againButton->Root(), "hatch.again",
                           {UiTheme::BodyOnDark(), 19, Ui::Centered, 0.6f},
                           {.Anchor = Ui::Top, .Pivot = Ui::Bottom, .Position = {0, 4}, .Size = {250, 26}});
        ShowAgainPrice();
        // The handler uses againButton, so it is added only in the branch that creates the button.
        PlayerWallet::Changed.Add(this, [this](Currency, int, int) { ShowAgainPrice(); });
    }
    // Starts at minus one gap, because there is one gap fewer than buttons. Widths of 198, 198 and
    // 215 make 659 in total, so the row begins at -329.5 and the centres lie at -230.5, -8.5 and
    // 222.
    float width = -ButtonGap;
    for (const UiButton* button : all) width += button->Root().Size().x + ButtonGap;
    float x = -width / 2;
    for (const UiButton* button : all) {
        const float own = button->Root().Size().x;
        button->Root().SetPosition({x + own / 2, 0});
        x += own + ButtonGap;
    }
}

void HatchSequence::ShowAgainPrice() {
    const bool affordable = PlayerWallet::CanAfford(price);
    MenuUi::SetPrice(*againButton, price);
    againButton->SetStyle(affordable ? UiArt::Orange : UiArt::Grey, 32);
    // Runs again on each wallet change, so the button becomes usable as soon as the player can
    // afford the price.
    againButton->SetInteractable(affordable);
}

void HatchSequence::ShowCard() {
    const float t = phaseTime;
    // Clamping cuts off the overshoot of the easing, so the card never rises above its resting
    // place. The buttons below aren't clamped and follow 0.35 seconds later.
    resultCard->SetPosition({0, CardHidden + CardRise * Clamp01(UiAnim::EaseOutBack(t / 0.45f, 1.4f))});
    buttons->SetScale(UiAnim::EaseOutBack((t - 0.35f) / 0.35f, 2));
    // The bar exists only for copies. It fills once the card has arrived.
    if (copiesBar && t > 0.6f) copiesBar->SetValue(MergeShare(result.Copies));
}

void HatchSequence::Use() {
    if (NorbleCollection::Equip(result.Class->Id))
        UiToasts::ShowKey("norbles.equipped_toast", ToastKind::Success, {LocKey{result.Class->NameKey()}});
    // Closes even if equipping failed. Only the toast depends on success.
    Finish();
}

void HatchSequence::OpenAgain() {
    // The price may have changed at midnight. Shows the new one instead of charging more than the player saw.
    const Price now = NorbleCollection::DealPrice(*result.Egg);
    // This tap only updates the button. The player has to tap again to accept the new price.
    if (now != price) {
        price = now;
        return ShowAgainPrice();
    }
    // An empty answer means that there is no further hatch, and the current result stays open.
    const std::optional<HatchResult> next = again ? again() : std::nullopt;
    if (!next) return;
    // Captures copies, because the callback runs as this sequence closes. The last result is
    // reported before the next hatch starts, and the same functions are handed on, so each hatch
    // in a chain reports its own result.
    Close([last = result, next = *next, again = again, done = onDone] {
        if (done) done(last);
        Play(next, again, done);
    });
}
