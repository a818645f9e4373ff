/*
 * Plays one large message at a time, which pops in, wobbles, then fades while it grows a little.
 * Show() restarts the age of the single label, and Tick() computes scale, rotation and alpha from
 * that age, so a replaced message leaves nothing to undo.
 */
#include "game/hud/HudShout.h"

#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Shortest = 0.2f, PopSeconds = 0.32f, FadeSeconds = 0.22f;
constexpr float Margin = 50; // space left and right of the text, in layout units
} // namespace

HudShout::HudShout(RectTransform& root)
    : text(&Ui::CreateLabel("Message", root, {},
                            {.Look = UiTheme::TitleLook(), .Size = UiTheme::TextHero, .Least = 0.5f}, {})) {
    text->Rect().SetAnchors(Ui::Left, Ui::Right);
    text->Rect().SetOffsets({Margin, -30}, {-Margin, 170});
    text->Object().SetActive(false);
}

void HudShout::Show(std::string_view words, float seconds, Color color) {
    text->Restyle(LocalizedText::ApplyLanguage);
    text->SetText(words);
    UiFonts::Apply(*text, HudPieces::Shout(color, {0.32f, 0.22f, 0.3f}, 0.6f));
    // Keeps the new message from appearing at full size before the first Tick().
    text->Rect().SetScale(0);
    text->Object().SetActive(true);
    age = 0;
    duration = std::max(seconds, Shortest);
    tilt = 6 * std::sin(2.4f * static_cast<float>(++count)); // each message starts with a different tilt
}

void HudShout::Tick(float dt, bool isCovered) {
    if (!text->Object().IsSwitchedOn()) return;
    age += dt;
    // Stays 1 until the last 0.22 seconds. With a duration of 1, an age of 0.89 gives 0.5: half
    // the opacity, and a size factor of 1.125.
    const float left = Clamp01((duration - age) / FadeSeconds);
    text->Rect().SetScale(UiAnim::EaseOutBack(age / PopSeconds, 1.9f) * (1 + 0.25f * (1 - left)));
    text->Rect().SetRotation(8 * std::sin(22 * age) * std::exp(-7 * age) + tilt * std::exp(-5 * age));
    text->SetTint(text->Tint().WithAlpha(isCovered ? 0 : left));
    text->Object().SetActive(age < duration);
}
