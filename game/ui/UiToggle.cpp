/*
 * Builds a switch from layered images and animates it towards a stored boolean. A click flips the
 * value at once, gives feedback and raises the event, while the picture catches up over the next
 * frames: Update steps the springs and the fade, and Layout turns them into positions, scales and
 * opacities. Setting the value from code takes the same path without the event, or jumps to the
 * end when asked.
 */
#include "game/ui/UiToggle.h"

#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

namespace {
// With a 36 wide knob, a travel of 20 puts its outer edge at 38 of the track's half width of 42, a
// gap of 4.
constexpr float Travel = 20; // the knob's distance from the centre, layout units
constexpr float Mark = 22, KnobSize = 36, RowHeight = 78;
} // namespace

UiToggle& UiToggle::Create(std::string name, RectTransform& parent, bool initial, const UiPlace& place) {
    UiPlace fixed = place;
    // The caller's size is ignored, because the knob's travel fits just this width.
    fixed.Size = Size;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, fixed);
    Ui::CatchPointers(root, 10);
    UiToggle& toggle = root.Object().Add<UiToggle>();
    Ui::CreateInset("Track", root, true, Size.y / 2, {.Size = Size});
    const auto on = Ui::CreatePill("On", root, UiArt::Green, {.Size = Size});
    toggle.onTrack = on.Art;
    toggle.onMark = Ui::CreateIcon("CheckMark", root, UiIcon::Check,
                                   {.Anchor = Ui::Left, .Position = {1.1f * Mark, 1}, .Size = Vec2(0.9f * Mark)});
    toggle.offMark = Ui::CreateIcon("CrossMark", root, UiIcon::Close,
                                    {.Anchor = Ui::Right, .Position = {-1.1f * Mark, 1}, .Size = Vec2(0.75f * Mark)});
    toggle.knob = Ui::CreateImage("Knob", root, UiArt::Knob(KnobSize), Color::White,
                                  {.Size = Vec2(KnobSize + 2 * UiArt::KnobMargin)})
                      .Rect();
    // Must follow the creation of all parts, since the instant path runs Layout, which uses each
    // of them.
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
    Image& ball =
        Ui::CreateDisc("IconBg", root, UiArt::Purple, {.Anchor = Ui::Left, .Position = {46, 0}, .Size = Vec2(Circle)});
    Ui::CreateIcon("Icon", ball.Rect(), icon, {.Position = {0, 1.5f}, .Size = Vec2(0.52f * Circle)});
    Ui::CreateLocLabel("Label", root, labelKey, {UiTheme::BodyOnLight(), UiTheme::TextBody, Ui::LeftOfCenter, 0.7f},
                       Ui::At(Ui::Left, {TextStart, 1}, {fixed.Size.x - TextStart - ToggleRoom, RowHeight}));
    UiToggle& toggle = Create("Toggle", root, initial, Ui::At(Ui::Right, {-18, 0}));
    // An empty function is not registered, so raising the event never calls it.
    if (changed) toggle.Changed.Add(std::move(changed));
    return toggle;
}

void UiToggle::SetValue(bool on, bool instant) {
    value = on;
    if (!instant) return;
    // A fresh spring also drops the old velocity, which would otherwise stretch the resting knob.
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
    // Raised last, so listeners that read Value() see the new state.
    Changed(value);
}

void UiToggle::Update() {
    const float dt = UiFx::FrameTime(0.1f), target = value ? 1.0f : 0.0f;
    position.Step(target, 300, 22, dt);
    squash.Step(fingers.IsHeld() ? 0.85f : 1, 500, 16, dt);
    // At 6 per second a full fade takes a sixth of a second.
    fade = MoveToward(fade, target, 6 * dt);
    Layout();
}

void UiToggle::Layout() {
    // A speed of 5 stretches the knob by 15%; from about 8.3 on, the cap of 25% holds.
    const float stretch = 1 + Clamp(std::abs(position.Velocity) * 0.03f, 0, 0.25f);
    knob->SetPosition({Travel * (2 * position.Value - 1), 0});
    knob->SetScale({(2 - squash.Value) * stretch, squash.Value / std::sqrt(stretch)});
    onTrack->SetTint(Color::White.WithAlpha(fade));
    onMark->SetTint(Color::White.WithAlpha(fade));
    offMark->SetTint(Color::White.WithAlpha((1 - fade) * 0.6f));
}
