#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <string>

class Font;
class Label;
class Material;

enum class UiFont { Display, Body }; // Display for headlines, buttons and numbers; Body for running text

// How letters look: font, fill colour, outline and shadow. Widths, dilations and offsets are in units of the text
// shader, see Font.
struct TextLook {
    UiFont Font = UiFont::Body;
    Color Face, FaceBottom; // top and bottom colour of a gradient
    bool Gradient = false;
    float Dilate = 0;
    Color Outline = Color::Clear;
    float OutlineWidth = 0;
    Color Shadow = Color::Clear;
    Vec2 ShadowOffset{0.0f};
    float ShadowDilate = 0, ShadowSoftness = 0;

    static TextLook Plain(UiFont font, Color color);
    static TextLook Stroked(UiFont font, Color stroke, float width);
    // Look of headlines: white letters, slightly tinted with the stroke's colour at the bottom, with a shadow below.
    static TextLook Candy(Color stroke, float width, float shadowDrop);

    TextLook WithFace(Color color) const;
    TextLook WithGradient(Color top, Color bottom) const;
    TextLook WithFont(UiFont font) const;

    bool NeedsFx() const; // true for anything beyond plain coloured letters
    // Looks that differ only in their fill colour share a material, and therefore this key.
    std::string MaterialKey() const;
    bool operator==(const TextLook&) const = default;
};

namespace UiFonts {
::Font& Get(UiFont font);
Material& MaterialFor(const TextLook& look);
// How far the outline or shadow reaches past the letters, in ems.
float StrokeGrowthEm(const TextLook& look);

// Sets font, material, colours and the letter spacing that outlines need. The font size stays.
void Apply(Label& label, const TextLook& look);
void ResetStatics();
} // namespace UiFonts
