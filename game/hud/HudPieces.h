#pragma once

#include "game/ui/Ui.h"

// Widgets and helpers shared by the parts of the HUD.
namespace HudPieces {
// A rounded plate. Lift: how far the centre of its face, where text goes, lies above the rectangle's centre, in layout
// units.
struct Pill {
    RectTransform& Root;
    Image& Art;
    float Lift;
};
Pill AddPill(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);

// A pill with an icon and a short text.
struct Chip {
    RectTransform& Root;
    Image& Icon;
    Label& Text;
};
Chip AddChip(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style, float fontSize,
             const UiPlace& place);

// A glossy ribbon with a title. The title's colours follow the ribbon's style.
class Banner {
public:
    Banner(RectTransform& parent, const UiArt::PillStyle& style, float fontSize, float least);
    Label& Title() const { return *title; }
    void SetStyle(const UiArt::PillStyle& style);

private:
    Image* art;
    Label* title;
};

// Text style for large coloured messages: a gradient from a lighter tint at the top to the full colour at the bottom.
// `stroke` is multiplied with the colour to get the outline; `lighter` is the fraction of white at the top. White
// messages look like titles.
TextLook Shout(Color color, Color stroke, float lighter);

// Returns the value moved smoothly towards the target, or the target when the rest is too small to see.
float Settle(float value, float target, float sharpness, float dt);
} // namespace HudPieces
