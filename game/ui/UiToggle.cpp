#include "game/ui/UiToggle.h"

#include "game/scene/Haptics.h"
#include "game/scene/Sfx.h"
#include "game/ui/LocalizedText.h"
#include "game/ui/Ui.h"
#include "game/ui/UiFx.h"

#include <cmath>

namespace {
constexpr float Travel = 20; // of the knob from the middle, layout units
constexpr float Mark = 22, KnobSize = 36, RowHeight = 78;
} // namespace

UiToggle& UiToggle::Create(std::string name, RectTransform& parent, bool initial, const UiPlace& place) {
    UiPlace fixed = place;
    fixed.Size = Size;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, fixed);
    Ui::CatchPointers(root, 10);
    UiToggle& toggle = root.Object().Add<UiToggle>();
    Ui::CreateImage("Track", root, UiArt::InsetDark(Size.y, Size.y / 2), Color::White, {.Size = Size}, true, 1.5f);
    const auto on = Ui::CreatePill("On", root, UiArt::Green, {.Size = Size});
    toggle.onTrack = on.Art;
    toggle.onMark =
        Ui::CreateImage("CheckMark", root, nullptr, Color::White, {.Anchor = {0, 0.5f}, .Position = {1.1f * Mark, 1}});
    toggle.offMark = Ui::CreateImage("CrossMark", root, nullptr, {1, 1, 1, 0.55f},
                                     {.Anchor = {1, 0.5f}, .Position = {-1.1f * Mark, 1}});
    Ui::ShowIcon(*toggle.onMark, UiIcon::Check, 0.9f * Mark);
    Ui::ShowIcon(*toggle.offMark, UiIcon::Close, 0.75f * Mark);
    toggle.knob = Ui::CreateImage("Knob", root, UiArt::Knob(KnobSize), Color::White,
                                  {.Size = Vec2(KnobSize + 2 * UiArt::KnobMargin)})
                      .Rect();
    toggle.SetValue(initial, true);
    return toggle;
}

UiToggle& UiToggle::CreateRow(std::string name, RectTransform& parent, UiIcon icon, std::string_view labelKey,
                              bool initial, const UiPlace& place, std::function<void(bool)> changed) {
    constexpr float Circle = 50, TextStart = 86, ToggleRoom = 140;
    UiPlace fixed = place;
    fixed.Size.y = RowHeight;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, fixed);
    Ui::CreateInset("Well", root, false, 24, {.Size = fixed.Size});
    Image& ball = Ui::CreateImage("IconBg", root, UiArt::Circle(Circle, UiArt::Purple), Color::White,
                                  {.Anchor = {0, 0.5f}, .Position = {46, 0}, .Size = Vec2(Circle + 2 * UiArt::Padding)},
                                  true, 1.5f);
    Ui::ShowIcon(Ui::CreateImage("Icon", ball.Rect(), nullptr, Color::White, {.Position = {0, 1.5f}}), icon,
                 0.52f * Circle);
    Label& label = Ui::CreateLocLabel("Label", root, labelKey, UiTheme::BodyOnLight(), UiTheme::TextBody,
                                      {.Anchor = {0, 0.5f},
                                       .Pivot = {0, 0.5f},
                                       .Position = {TextStart, 1},
                                       .Size = {fixed.Size.x - TextStart - ToggleRoom, RowHeight}},
                                      Ui::LeftOfCenter);
    Ui::AutoSize(label, 0.7f);
    UiToggle& toggle = Create("Toggle", root, initial, {.Anchor = {1, 0.5f}, .Pivot = {1, 0.5f}, .Position = {-18, 0}});
    if (changed) toggle.Changed.Add(std::move(changed));
    return toggle;
}

void UiToggle::SetValue(bool on, bool instant) {
    value = on;
    if (!instant) return;
    position = UiSpring(on ? 1.0f : 0.0f);
    fade = position.Value;
    Layout();
}

void UiToggle::PointerClicked(const PointerEvent& event) {
    if (!event.IsPrimary() || !fingers.Click()) return;
    value = !value;
    squash.Velocity -= 5;
    Haptics::Selection();
    Sfx::Play(value ? SfxId::ToggleOn : SfxId::ToggleOff);
    Changed(value);
}

void UiToggle::Update() {
    const float dt = UiFx::FrameTime(0.1f), target = value ? 1.0f : 0.0f;
    position.Step(target, 300, 22, dt);
    squash.Step(fingers.IsHeld() ? 0.85f : 1, 500, 16, dt);
    fade = MoveToward(fade, target, 6 * dt);
    Layout();
}

void UiToggle::Layout() {
    const float stretch = 1 + Clamp(std::abs(position.Velocity) * 0.03f, 0, 0.25f);
    knob->SetPosition({Travel * (2 * position.Value - 1), 0});
    knob->SetScale({(2 - squash.Value) * stretch, squash.Value / std::sqrt(stretch)});
    onTrack->SetTint(Color::White.WithAlpha(fade));
    onMark->SetTint(Color::White.WithAlpha(fade));
    offMark->SetTint(Color::White.WithAlpha((1 - fade) * 0.6f));
}
