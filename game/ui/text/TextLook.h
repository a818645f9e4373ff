#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <string>

class Font;
class Label;
class Material;

enum class UiFont { Display, Body }; // headlines, buttons and numbers; running text

// How letters look: their face, the stroke around them and the shadow behind. Widths, growths and offsets are in
// units of the text shader, see Font.
struct TextLook {
    UiFont Font = UiFont::Body;
    Color Face, FaceBottom; // above and below, when it is a gradient
    bool Gradient = false;
    float Dilate = 0;
    Color Outline = Color::Clear;
    float OutlineWidth = 0;
    Color Shadow = Color::Clear;
    Vec2 ShadowOffset{0.0f};
    float ShadowDilate = 0, ShadowSoftness = 0;

    static TextLook Plain(UiFont font, Color color);
    static TextLook Stroked(UiFont font, Color stroke, float width);
    // White headlines, a touch of the stroke's colour at their feet, with a shadow that drops below them.
    static TextLook Candy(Color stroke, float width, float shadowDrop);

    TextLook WithFace(Color color) const;
    TextLook WithGradient(Color top, Color bottom) const;
    TextLook WithFont(UiFont font) const;

    bool NeedsFx() const; // anything but bare faces
    // Looks that differ only in the colour of their faces share a material, and so a key.
    std::string MaterialKey() const;
    bool operator==(const TextLook&) const = default;
};

namespace UiFonts {
::Font& Get(UiFont font);
Material& MaterialFor(const TextLook& look);
// How far stroke or shadow reach past the letters, in ems.
float StrokeGrowthEm(const TextLook& look);

// Font, material, colours, and room between letters for their strokes. The size stays.
void Apply(Label& label, const TextLook& look);
void ResetStatics();
} // namespace UiFonts
