/*
 * Builds the two buttons and turns the game's values into fills, tints and movement. The setters
 * take over state such as cooldowns and the current class, while Tick only animates from what they
 * stored; the glow, for example, follows the readiness seen by the last SetAbilityState. The
 * ability button needs both a class and visible controls to appear, so it stays hidden until
 * SetAbility gets a class. While it is hidden, its state and animation stand still.
 */
#include "game/hud/HudControls.h"

#include "game/core/NorbleAbility.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

namespace {
constexpr Vec2 DashSize{240, 84}, DashFace{230, 74};
constexpr float AbilitySize = 104, AbilityFace = 92, AbilityIconSize = 56;
constexpr Color Shade{0.06f, 0.02f, 0.16f}; // colour that darkens the buttons during their cooldown
constexpr Vec2 LinesPlace{-6, 8};

RectTransform& AddContent(RectTransform& root) {
    RectTransform& content = Ui::CreateRect("Content", root, {});
    Ui::Stretch(content);
    return content;
}

// Makes a full disc, since the corner radius is half the diameter, and reveals it like a clock
// hand from the top. It starts empty.
Image& AddRing(const char* name, RectTransform& parent, float diameter, Color tint) {
    Image& ring =
        Ui::CreateImage(name, parent, UiArt::SolidPill(Vec2(diameter), diameter / 2), tint, {.Size = Vec2(diameter)});
    ring.SetSweep(Side::Top, false);
    ring.SetFillAmount(0);
    return ring;
}
} // namespace

HudControls::HudControls(RectTransform& root) {
    BuildDash(root);
    BuildAbility(root);
    ShowAbility();
}

void HudControls::BuildDash(RectTransform& parent) {
    RectTransform& root =
        Ui::CreateRect("DashButton", parent, {.Anchor = Ui::BottomRight, .Position = {-220, 100}, .Size = DashSize});
    UiJellyBody& body = UiJellyBody::Create(root, UiArt::Purple, DashSize, UiJellyBody::Kind::Capsule);
    speedLines = &Ui::CreateImage("SpeedLines", root, UiArt::SpeedLines(), Color::White,
                                  {.Anchor = Ui::Right, .Pivot = Ui::Left, .Position = LinesPlace, .Size = {88, 72}});
    // Added before the content, so that the shade darkens the button's body but not the wing and
    // the label.
    dashCooldown = &Ui::CreateImage("Cooldown", root, UiArt::SolidPill(DashFace, DashFace.y / 2), Shade.WithAlpha(0.5f),
                                    {.Size = DashFace});
    dashCooldown->SetBar(Side::Right);
    dashCooldown->SetFillAmount(0);
    RectTransform& content = AddContent(root);
    Ui::CreateImage("Wing", content, UiArt::Wing(), Color::White, {.Position = {-74, 3}, .Size = {68, 55}});
    dashLabel = &Ui::CreateLocLabel("Label", content, "hud.dash", {UiTheme::TitleLook(), 46, Ui::OnCapitals, 0.5f},
                                    {.Position = {28, 3}, .Size = {144, 72}});
    dash = &UiButton::Attach(root, body, dashLabel, 14);
    dash->Content = content;
    dash->Trigger = UiButtonTrigger::Press;
}

void HudControls::BuildAbility(RectTransform& parent) {
    const Vec2 size(AbilitySize);
    RectTransform& root =
        Ui::CreateRect("AbilityButton", parent, {.Anchor = Ui::BottomRight, .Position = {-100, 232}, .Size = size});
    UiJellyBody& body = UiJellyBody::Create(root, UiArt::Purple, size, true);
    abilityGlow = &Ui::CreateImage("Glow", root, BootArt::SoftDisc(), Color::White, {.Size = 1.7f * size});
    abilityGlow->Object().MoveToBack();
    RectTransform& content = AddContent(root);
    abilityIcon = &Ui::CreateIcon("Icon", content, UiIcon::Bolt, {.Position = {0, 4}, .Size = Vec2(AbilityIconSize)});
    abilityActive = &AddRing("Active", content, AbilityFace - 2, {1, 1, 1, 0.35f});
    // Added after the icon and before the seconds, so that the shade covers the icon while the
    // number stays bright.
    abilityCooldown = &AddRing("Cooldown", content, AbilityFace, Shade.WithAlpha(0.62f));
    abilitySeconds =
        &Ui::CreateLabel("Seconds", content, {}, {UiTheme::TitleLook(), 54}, {.Position = {0, 2}, .Size = size});
    abilityName = &Ui::CreateLabel("Name", root, {}, {UiTheme::BodyOnDark(), 21, Ui::Centered, 0.7f},
                                   {.Anchor = Ui::Bottom, .Pivot = Ui::Top, .Position = {0, 4}, .Size = {172, 30}});
    ability = &UiButton::Attach(root, body, nullptr, 10);
    ability->Content = content;
    ability->Trigger = UiButtonTrigger::Press;
}

void HudControls::SetVisible(bool on) {
    visible = on;
    dash->SetVisible(on);
    ShowAbility();
}

// Both conditions are kept apart, so hiding and showing the controls does not lose the class, and
// a change of class does not show hidden controls.
void HudControls::ShowAbility() { ability->SetVisible(visible && shownClass); }

void HudControls::SetAbility(const NorbleClassDef* owner) {
    shownClass = owner;
    ShowAbility();
    // Assumes that a new ability is ready, so that the first SetAbilityState does not celebrate
    // one that was never on cooldown.
    abilityWasReady = true;
    if (!owner) return;
    const UiArt::PillStyle& style = NorbleRoles::Style(owner->Role);
    ability->SetStyle(style, AbilitySize / 2);
    Ui::ShowIcon(*abilityIcon, UiIcons::Of(owner->Ability), AbilityIconSize);
    // Sets the colour of the glow for this role; Tick later replaces only its alpha.
    abilityGlow->SetTint(style.Top.WithAlpha(0.55f));
    LocalizedText::Bind(*abilityName, owner->AbilityNameKey());
}

void HudControls::SetAbilityState(const NorbleAbility* state) {
    if (!state || !ability->IsVisible()) return;
    const bool ready = state->Ready();
    abilityCooldown->SetFillAmount(state->CooldownFraction());
    abilityActive->SetFillAmount(state->Active() ? state->ActiveFraction() : 0);
    // Rounds up, so that 2.1 s left shows 3 and the last moments show 1, not 0. The text is only
    // set again when the whole number changes.
    const int seconds = ready ? 0 : static_cast<int>(std::ceil(state->CooldownLeft()));
    if (seconds != std::exchange(shownSeconds, seconds))
        abilitySeconds->SetText(ready ? std::string() : Loc::Culture().Show(seconds));
    abilityIcon->SetTint(Color::White.WithAlpha(ready ? 1 : 0.55f));
    // Goes on only when readiness has changed: becoming ready starts the flash and the pop, and
    // using the ability ends a flash that is still running.
    if (ready == std::exchange(abilityWasReady, ready)) return;
    abilityFlash = ready ? 1.0f : 0.0f;
    if (ready) ability->Pop(6);
}

void HudControls::SetDashCooldown(float share) {
    dashCooldown->SetFillAmount(share);
    if (share <= 0 && lastDashCooldown > 0.05f) dash->Pop(5);
    lastDashCooldown = share;
    // Changes only the alpha, so the label keeps its colour.
    dashLabel->SetTint(dashLabel->Tint().WithAlpha(share > 0 ? 0.75f : 1));
}

void HudControls::Tick(float dt, float clock) {
    if (dash->IsVisible()) speedLines->Rect().SetPosition(LinesPlace + Vec2(3 * std::sin(7 * clock), 0));
    if (!ability->IsVisible()) return;
    // The flash takes half a second to run out.
    abilityFlash = MoveToward(abilityFlash, 0, 2 * dt);
    // Without a flash, `light` swings between 0.5 and 1, which gives an alpha of 0.3 to 0.6. At
    // the start of a flash, with the sine at 0, it is 1.55: alpha 0.93 and scale 1.355. During the
    // cooldown it is 0 and the glow disappears.
    const float light = abilityWasReady ? 0.75f + 0.25f * std::sin(4 * clock) + 0.8f * abilityFlash : 0;
    abilityGlow->Rect().SetScale(0.9f + 0.1f * light + 0.3f * abilityFlash);
    abilityGlow->SetTint(abilityGlow->Tint().WithAlpha(Clamp01(0.6f * light)));
}
