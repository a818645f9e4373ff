/*
 * Implements the small widgets that the tournament screens share. Their constructors create the
 * scene objects once, and the Show methods then change the content in place. Badge and WaitClock
 * remember what they last displayed and skip work when it is the same. WaitClock and StarBursts
 * animate only while their owner calls Tick.
 */
#include "game/hud/tournament/TournamentPieces.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

using namespace TournamentPieces;

// With a delay of 0.9 and 0.35 seconds, the result is 0 up to 0.9 and 1 from 1.25 on. Clamping
// holds both ends, so callers can keep passing a growing time. `seconds` must not be 0.
float TournamentPieces::Entrance(float time, float delay, float seconds, float overshoot) {
    return UiAnim::EaseOutBack(Clamp01((time - delay) / seconds), overshoot);
}

Chip::Chip(std::string name, RectTransform& parent, float fontSize, const UiPlace& place) {
    const auto parts = MenuUi::Chip(std::move(name), parent, {UiIcon::Star, {}, UiArt::Dark, fontSize}, place);
    root = &parts.Root;
    art = root->Object().Find("Art")->Get<Image>();
    icon = parts.Icon;
    text = &parts.Text;
}

// Everything follows from the rect's size: a chip 48 high gets a corner radius of 24 and an icon
// of about 25. The pill is requested for the current size, so a resized chip needs another Show.
void Chip::Show(UiIcon picture, const UiArt::PillStyle& style, std::function<std::string()> words) {
    const Vec2 size = root->SizeDelta();
    art->SetSprite(UiArt::Pill(size, size.y / 2, style));
    Ui::ShowIcon(*icon, picture, 0.52f * size.y);
    UiFonts::Apply(*text, style.IsDarkGlass() ? UiTheme::PillLook() : UiTheme::CandyLook(style.Border));
    LocalizedText::Bind(*text, std::move(words));
}

Badge::Badge(std::string name, RectTransform& parent, float fontSize, const UiPlace& place)
    : root(&Ui::CreateRect(std::move(name), parent, place)) {
    UiKit::AddStatic(*root, "Gold", place.Size, KitShape::Bean);
    text = &Ui::CreateLabel("Text", *root, {}, {UiTheme::PunchLook(), fontSize},
                            {.Position = {0, UiKit::FaceLift(KitShape::Bean, place.Size) + 1}, .Size = place.Size});
}

// Colour and number are checked separately, so a new colour does not bind the text again. -1
// stands for "nothing shown yet" and cannot be displayed as the first number.
void Badge::Show(int number, std::string_view color) {
    if (shownColor != color) {
        shownColor = color;
        UiKit::SetStatic(*root, color, root->SizeDelta(), KitShape::Bean);
        UiFonts::Apply(*text, color == "White" ? UiTheme::HeadingOnLight() : UiTheme::PunchLook());
    }
    if (shown == number) return;
    shown = number;
    LocalizedText::Bind(*text, [number] { return Loc::Culture().Show(number); });
}

void WaitClock::Show(float progress, float remaining) {
    bar->SetValue(progress, true);
    // Rounds up, so 2.1 seconds read as 3, and 0 appears only when the time is over.
    const int number = static_cast<int>(std::ceil(remaining));
    if (number == shown) return;
    shown = number;
    seconds.Show(number, "Gold");
    // A small jump at each new number. Tick brings the scale back to 1 within a tenth of a second.
    seconds.Root().SetScale(1.25f);
}

void WaitClock::Tick(float dt) { seconds.Root().SetScale(std::max(1.0f, seconds.Root().Scale().x - 2.5f * dt)); }

// The illustration's size comes from the window's height, so the window needs its final size
// beforehand.
ModePicture::ModePicture(RectTransform& window, float aspect)
    : shot(&Ui::CreateFillImage("Shot", window, nullptr, Color::White)),
      art(&Ui::CreateImage("Art", window, nullptr, Color::White, {.Size = Vec2(0.9f * window.SizeDelta().y)})),
      aspect(aspect) {
    art->SetKeepsAspect(true);
}

// At most one of the two images is enabled. If the game has neither a photo nor an illustration,
// both stay off and the window is empty.
void ModePicture::Show(const ModeDef& mode) {
    Texture* photo = ModeArt::Thumbnail(mode);
    if (photo) shot->SetTexture(Ref(photo), ModeArt::CropFor(mode, aspect));
    shot->SetEnabled(photo);
    if (!photo) art->SetSprite(ModeArt::Illustration(mode));
    art->SetEnabled(!photo && art->HasArt());
}

StarBursts::StarBursts(RectTransform& parent) {
    for (Star& star : stars) {
        star.Picture = &Ui::CreateImage("Burst", parent, UiArt::Star(), Color::White, {.Size = {40, 40}});
        star.Picture->Object().Add<UiOverhang>();
        star.Picture->SetEnabled(false);
    }
}

// Reuses stars whose life has run out and creates none. With 10 of the 14 still flying, a burst of
// 8 starts only 4, and the rest is dropped.
void StarBursts::Fire(Vec2 at, Color color, int count) {
    for (Star& star : stars) {
        if (star.Life > 0) continue;
        if (--count < 0) return;
        const float turn = Random::Range(0.0f, Tau);
        star.Speed = Random::Range(380.0f, 760.0f) * Vec2(std::cos(turn), std::sin(turn));
        star.Life = Random::Range(0.6f, 1.0f);
        star.Spin = Random::Range(-400.0f, 400.0f);
        star.Picture->Rect().SetPosition(at);
        star.Picture->Rect().SetScale(Random::Range(0.7f, 1.3f));
        star.Picture->SetTint(color);
        star.Picture->SetEnabled(true);
    }
}

void StarBursts::Tick(float dt) {
    constexpr float Gravity = 900, Drag = 2.5f;
    for (Star& star : stars) {
        if (star.Life <= 0) continue;
        star.Life -= dt;
        // Gravity acts first, then drag slows the sum. In a step of 0.02 seconds, a star at rest
        // reaches -18 * 0.95 = -17.1 units per second.
        star.Speed = (star.Speed + Vec2(0, -Gravity * dt)) * (1 - Drag * dt);
        RectTransform& rect = star.Picture->Rect();
        rect.SetPosition(rect.Position() + star.Speed * dt);
        rect.SetRotation(rect.Rotation() + star.Spin * dt);
        // Stays at full strength until half a second is left, then fades evenly.
        star.Picture->SetTint(star.Picture->Tint().WithAlpha(Clamp01(2 * star.Life)));
        star.Picture->SetEnabled(star.Life > 0);
    }
}
