/*
 * Shows one line of text with an icon on a pill that pops in, sways gently and shrinks away on
 * request. Show() fills the banner and starts its age at 0, Hide() plans the end on the same time
 * scale, and Tick() derives the scale and the icon's rotation from the age. The note is a child of
 * the banner, so it can be seen only together with it.
 */
#include "game/hud/HudObjective.h"

#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

namespace {
// Layout units; Beside: total space left and right of the text.
constexpr float Height = 74, Narrowest = 360, Widest = 900, Beside = 120;
constexpr float PopDelay = 0.25f, PopSeconds = 0.35f, FadeSeconds = 0.3f;
constexpr float IconSize = 42;
} // namespace

HudObjective::HudObjective(RectTransform& root) {
    const HudPieces::Pill pill =
        HudPieces::AddPill("Objective", root, UiArt::White, {.Position = {0, -92}, .Size = {640, Height}});
    banner = &pill.Root;
    icon = &Ui::CreateIcon("Icon", *banner, UiIcon::Crown,
                           {.Anchor = Ui::Left, .Position = {50, pill.Lift}, .Size = Vec2(IconSize)}, UiTheme::Purple);
    text = &Ui::CreateFillLabel("Text", *banner, {}, {UiTheme::InkDisplay(), 32, Ui::LeftOnCapitals, 0.6f});
    text->Rect().SetOffsets({86, pill.Lift}, {-26, pill.Lift});

    const HudPieces::Pill below = HudPieces::AddPill(
        "Note", *banner, UiArt::Red, {.Anchor = Ui::Bottom, .Pivot = Ui::Top, .Position = {0, -12}, .Size = {340, 48}});
    note = &below.Root;
    noteText = &Ui::CreateFillLabel("Text", *note, {}, {UiTheme::ButtonLook(UiArt::Red), 28, Ui::OnCapitals, 0.6f});
    noteText->Rect().SetOffsets({18, below.Lift}, {-18, below.Lift});
    note->Object().SetActive(false);
    banner->Object().SetActive(false);
}

// An empty key hides the banner. Either way, a hiding planned earlier is cancelled.
void HudObjective::Show(std::string_view key, UiIcon picture) {
    banner->Object().SetActive(!key.empty());
    age = key.empty() ? -1.0f : 0.0f;
    hideAt = -1;
    if (key.empty()) return;
    Ui::ShowIcon(*icon, picture, IconSize);
    icon->SetEnabled(picture != UiIcon::None);
    icon->SetTint(UiIcons::IsColored(picture) ? Color::White : UiTheme::Purple);
    LocalizedText::Bind(*text, key);
    // The text must be bound before it is measured. A text 500 units wide gives a banner of 620;
    // one of 200 would give 320 and is raised to 360.
    banner->SetSizeDelta({Clamp(text->PreferredSize().x + Beside, Narrowest, Widest), Height});
    banner->SetScale(0);
}

void HudObjective::Hide(float delay) {
    // A hidden banner ignores this, and a later call replaces the planned time.
    if (age >= 0) hideAt = age + delay;
}

void HudObjective::SetNote(HudView::TextSource source) {
    note->Object().SetActive(source != nullptr);
    if (source) LocalizedText::Bind(*noteText, std::move(source));
}

void HudObjective::Tick(float dt) {
    if (age < 0) return;
    age += dt;
    const float left = hideAt < 0 ? 1 : 1 - Clamp01((age - hideAt) / FadeSeconds);
    // Showing an empty key makes the age negative, which stops further ticks.
    if (left <= 0) return Show({}, UiIcon::None);
    // The pop runs from age 0.25 to 0.6.
    const float pop = UiAnim::EaseOutBack((age - PopDelay) / PopSeconds, 2);
    banner->SetScale(pop * left * (1 + 0.015f * std::sin(4 * age)));
    icon->Rect().SetRotation(8 * std::sin(5 * age));
}
