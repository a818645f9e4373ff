#pragma once

#include "game/ui/Ui.h"

// What several parts of the HUD are made of.
namespace HudPieces {
// Texts in the middle of its face lie so many units above its own middle.
struct Pill {
    RectTransform& Root;
    Image& Art;
    float Lift;
};
Pill AddPill(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);

// A pill with an icon and a few words.
struct Chip {
    RectTransform& Root;
    Image& Icon;
    Label& Text;
};
Chip AddChip(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style, float fontSize,
             const UiPlace& place);

// A glossy ribbon behind everything else in there, whose title changes its colour with it.
class Banner {
public:
    Banner(RectTransform& parent, const UiArt::PillStyle& style, float fontSize, float least);
    Label& Title() const { return *title; }
    void SetStyle(const UiArt::PillStyle& style);

private:
    Image* art;
    Label* title;
};

// How something is called out in a colour, which runs from lighter letters above to full ones below. The stroke is a
// share of it. White has the look of titles.
TextLook Shout(Color color, Color stroke, float lighter);

// Eases to a value and gets there.
float Settle(float value, float target, float sharpness, float dt);
} // namespace HudPieces
