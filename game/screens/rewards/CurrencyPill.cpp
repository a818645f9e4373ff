/*
 * Draws an amount of currency that chases a target: the held amount while `held` is zero or more,
 * otherwise the wallet's balance. Hold and AddHeld move that target, Release returns it to the
 * wallet, and Update closes the gap and rewrites the label. Wallet events don't change the number,
 * they only make the pill bounce.
 */
#include "game/screens/rewards/CurrencyPill.h"

#include "game/player/PlayerWallet.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFloatIcon.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

CurrencyPill& CurrencyPill::Create(std::string name, RectTransform& parent, ::Currency currency, const UiPlace& place) {
    constexpr float IconBox = 52, IconInset = 12; // layout units; the inset is that of the icon's centre
    UiPlace fitted = place;
    fitted.Size.y = Height;
    const Vec2 size = fitted.Size;
    const float lift = UiKit::FaceLift(KitShape::Field, size);
    RectTransform& root = Ui::CreateRect(std::move(name), parent, fitted);
    UiKit::AddStatic(root, "Navy", size, KitShape::Field);
    CurrencyPill& pill = root.Object().Add<CurrencyPill>();
    pill.Currency = currency;

    const Vec2 rest{IconInset - size.x / 2, lift + 2};
    Image& icon =
        Ui::CreateImage("Icon", root, UiIconArt::Of(currency), Color::White, {.Position = rest, .Size = Vec2(IconBox)});
    icon.SetKeepsAspect(true);
    icon.Object().Add<UiOverhang>();
    pill.floater = UiFloatIcon::Attach(icon, rest, 1.2f);
    pill.IconTarget = icon.Rect();

    Label& label = Ui::CreateFillLabel("Amount", root, {}, {.Look = UiTheme::PunchLook(), .Size = 30, .Least = 0.6f});
    label.Rect().SetOffsets({33.84f, lift}, {-44, lift});
    pill.PlusButton =
        Ui::CreateIconButton("Plus", root, UiIcon::Plus, UiArt::Green, 50, {.Anchor = Ui::Right, .Position = {-22, 2}});
    pill.shown = pill.written = PlayerWallet::Get(currency);
    pill.label = label;
    // The callback may keep a reference to the pill, because the label is destroyed with it.
    LocalizedText::Bind(label, [&pill] { return PlayerWallet::Format(pill.written); });
    PlayerWallet::Changed.Add(&pill, [&pill](::Currency changed, int before, int now) {
        if (changed == pill.Currency) pill.OnWalletChanged(before, now);
    });
    return pill;
}

void CurrencyPill::OnWalletChanged(int before, int now) {
    // Spending causes no bounce, and neither does a gain during a hold, because the landing icons
    // bounce the pill then.
    if (now <= before || held >= 0) return;
    bump.Velocity += 3;
    floater->Pop(0.8f);
}

void CurrencyPill::Hold(int value) {
    // The value must not be negative, because a negative `held` means that the wallet is followed.
    shown = held = value;
    ShowAmount();
}

void CurrencyPill::AddHeld(float amount) {
    if (held < 0) return;
    held += amount;
    // Lifts the scale spring to 1.18 instead of adding to it, so icons that land in quick
    // succession don't pile up.
    bump.Value = std::max(bump.Value, 1.18f);
    floater->Pop(0.5f);
}

void CurrencyPill::Release() { held = -1; }

void CurrencyPill::ShowAmount() {
    const int amount = RoundToInt(shown);
    // `written` is set before the refresh, because the label's callback formats it. Steps that
    // don't change the rounded amount leave the text alone.
    if (std::exchange(written, amount) != amount) LocalizedText::Of(*label).Refresh();
}

void CurrencyPill::Update() {
    // Counts at least Slowest units a second, and faster when the difference is large.
    constexpr double Slowest = 30, PerUnit = 5;
    const float dt = UiFx::FrameTime(0.1f);
    const double target = held >= 0 ? held : PlayerWallet::Get(Currency);
    const double distance = std::abs(target - shown);
    if (distance > 0.01f) {
        const double step = dt * std::max(Slowest, PerUnit * distance);
        // A gap of 100 closes at 500 units a second and a gap of 4 at the minimum of 30, so the
        // count slows down near its end. The last step lands exactly on the target.
        shown = distance <= step ? target : shown + std::copysign(step, target - shown);
        ShowAmount();
    }
    label->Rect().SetScale(1 + (bump.Step(1, 420, 12, dt) - 1) * 0.5f);
}
