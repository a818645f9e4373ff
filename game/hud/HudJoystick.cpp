#include "game/hud/HudJoystick.h"

#include "engine/base/Clock.h"
#include "game/ui/Ui.h"

#include <algorithm>

namespace {
constexpr Vec2 IdlePlace{200, 190}; // layout units from the lower left corner
constexpr float IdleRadius = 120, IdleAlpha = 0.6f;
constexpr float FadeSpeed = 4;                                           // per second
constexpr float BaseShare = 2.16f, KnobShare = 0.92f, ThinShare = 0.75f; // sizes as fractions of the joystick's radius
constexpr Color ThinTint{0.75f, 0.95f, 1};
} // namespace

HudJoystick::HudJoystick(RectTransform& root)
    : area(&root),
      base(&Ui::CreateImage("JoystickBase", root, UiArt::JoystickBase(), Color::White, {.Anchor = Ui::BottomLeft})),
      knob(&Ui::CreateImage("JoystickKnob", root, UiArt::JoystickKnob(), Color::White, {.Anchor = Ui::BottomLeft})),
      alpha(IdleAlpha) {
    ShowIdle();
}

void HudJoystick::ShowIdle() {
    Place(IdlePlace, 2 * IdleRadius, IdlePlace, KnobShare * IdleRadius);
    Fade(IdleAlpha, false);
}

void HudJoystick::ShowActive(Vec2 basePixel, Vec2 knobPixel, float radius, bool thin) {
    // Touches are in screen pixels. The discs are placed from the lower left corner of the HUD, which a notch may move
    // away from the corner of the screen.
    const Vec2 corner = area->LocalRect().Min(), from = area->FromScreen(basePixel) - corner;
    const Vec2 way = area->FromScreen(knobPixel) - corner - from;
    const float reach = glm::distance(from, area->FromScreen(basePixel + Vec2(radius, 0)) - corner);
    const float length = glm::length(way);
    Place(from, BaseShare * reach, from + (length > reach ? way * (reach / length) : way),
          (thin ? ThinShare : KnobShare) * reach);
    Fade(1, thin);
}

void HudJoystick::Place(Vec2 from, float baseSize, Vec2 to, float knobSize) {
    base->Rect().SetPosition(from);
    base->Rect().SetSizeDelta(Vec2(baseSize));
    knob->Rect().SetPosition(to);
    knob->Rect().SetSizeDelta(Vec2(knobSize));
}

void HudJoystick::Fade(float target, bool thin) {
    alpha = MoveToward(alpha, Hidden ? 0 : target, FadeSpeed * Clock::UnscaledDelta());
    base->SetTint(Color::White.WithAlpha(alpha));
    knob->SetTint((thin ? ThinTint : Color::White).WithAlpha(std::min(1.15f * alpha, 1.0f)));
}
