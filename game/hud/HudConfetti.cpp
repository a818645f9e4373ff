/*
 * Moves a fixed set of paper pieces that are created once and used again for each shower. Start
 * scatters them above the screen and switches the layer on; Tick moves them and sends fallen ones
 * back to the top until the rain time is over. After that the pieces fall out one by one, and the
 * last one switches the layer off.
 */
#include "game/hud/HudConfetti.h"

#include "game/ui/Ui.h"
#include "game/ui/UiSafeArea.h"

#include <cmath>

namespace {
constexpr Color Papers[] = {{1, 0.35f, 0.5f},  {1, 0.82f, 0.2f}, {0.4f, 0.88f, 0.45f},
                            {0.35f, 0.65f, 1}, {0.78f, 0.5f, 1}, {1, 1, 1}};
constexpr Vec2 PaperSize{14, 22};
constexpr float Outside = 40; // layout units below the screen at which a piece has fallen out
} // namespace

HudConfetti::HudConfetti(RectTransform& parent) : layer(&Ui::CreateRect("Confetti", parent, {})) {
    Ui::Stretch(*layer);
    UiCoverScreen::Add(*layer);
    for (Piece& piece : pieces) piece.Paper = &Ui::CreatePlain("Piece", *layer, Color::White, {.Size = PaperSize});
    Stop();
}

float HudConfetti::Between(float from, float to) { return Lerp(from, to, static_cast<float>(chance.NextDouble())); }

void HudConfetti::Start(float seconds) {
    const Vec2 size = layer->Size();
    for (Piece& piece : pieces) {
        RectTransform& rect = piece.Paper->Rect();
        // Spreads the starting heights over most of a screen, so that the pieces arrive one after
        // another: with a height of 1000, from 520 to 1400 above the centre.
        rect.SetPosition({size.x * Between(-0.5f, 0.5f), size.y / 2 + Between(20.0f, 0.9f * size.y)});
        rect.SetRotation(Between(0.0f, 360.0f));
        piece.Speed = {Between(-40.0f, 40.0f), Between(-260.0f, -160.0f)};
        piece.Spin = Between(-360.0f, 360.0f);
        piece.Phase = Between(0.0f, Tau);
        piece.Paper->SetTint(Papers[chance.Next(static_cast<int>(std::size(Papers)))]);
    }
    age = 0;
    rainTime = seconds;
    layer->Object().SetActive(true);
}

void HudConfetti::Stop() { layer->Object().SetActive(false); }

void HudConfetti::Tick(float dt) {
    if (!layer->Object().IsSwitchedOn()) return;
    age += dt;
    const float edge = layer->Size().y / 2;
    const bool comesAgain = age < rainTime;
    bool falls = false;
    for (Piece& piece : pieces) {
        RectTransform& rect = piece.Paper->Rect();
        Vec2 place = rect.Position() + piece.Speed * dt;
        place.x += 40 * std::sin(3 * age + piece.Phase) * dt;
        const bool isOut = place.y < -edge - Outside;
        if (isOut && comesAgain) place.y = edge + Between(20.0f, 80.0f);
        // A piece counts as falling if it is still in view or may return, so the layer stays on
        // until the last one is out.
        falls |= !isOut || comesAgain;
        rect.SetPosition(place);
        rect.SetRotation(rect.Rotation() + piece.Spin * dt);
        // Narrowing the width to between 0.35 and 1 makes the flat paper seem to turn over.
        rect.SetScale({0.35f + 0.65f * std::abs(std::sin(4 * age + piece.Phase)), 1});
    }
    if (!falls) Stop();
}
