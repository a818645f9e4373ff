#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

class Sprite;

// The colour styles of buttons, pills, badges, panels and cards, and the pictures that screens use besides icons.
// Pictures are created on first use and owned here; some are null when the kit's textures are missing.
namespace UiArt {
struct PillStyle;

extern const PillStyle Purple, Green, CtaGreen, Jade, Red, Gold, Teal, Blue, Orange, Pink, Mint, Grey, White, Dark,
    Glass, Paper, Navy, Ink, CardStyle;

float Brightness(Color color); // perceived brightness: green counts most, blue least
PillStyle Darker(PillStyle style, float amount);

struct OutlinedColors {
    Color Top, Bottom, Outline, Lip;
};
// Colours for drawing a style with a thick outline.
OutlinedColors OutlineColors(const PillStyle& style);

// The sprites below are for sliced images with a pixel density of 1.5. They reach past the shape by this many layout
// units on every side; UiKit::Fit lays them out.
inline constexpr float Padding = 9;
Sprite* Pill(Vec2 size, float radius, const PillStyle& style); // a rounded rectangle in the colours of a style
Sprite* Circle(float diameter, const PillStyle& style);
Sprite* Card(Vec2 size);

// Wells: sunken backgrounds for other widgets. Sliced, with a pixel density of 1.5 and no padding.
Sprite* InsetDark(float height, float radius);
Sprite* InsetTrack(float height, float radius); // picture for the track of progress bars and switches
Sprite* InsetLight(float height, float radius);

// A white rounded rectangle without padding, to be tinted or to mask pictures.
Sprite* SolidPill(Vec2 size, float radius);
// Pixel density of the sliced sprites below. Sprites stretch, so the smallest shape with the right corners also serves
// all larger ones.
inline constexpr float MaskDensity = 3;
Sprite* SolidRound(Vec2 size, float topRadius, float bottomRadius);
// A line along the edge of a SolidRound shape, half of it outside. The sprite is larger than the shape by the line's
// width on every side.
Sprite* RoundRing(Vec2 size, float topRadius, float bottomRadius, float width);

inline constexpr float KnobMargin = 8; // transparent border around the knob, layout units
Sprite* Knob(float diameter);

// Painted pictures, with their size in layout units.
Sprite* Stopwatch();    // picture, 46 x 50 layout units
Sprite* NorbleIcon();   // picture, 40 x 34 layout units
Sprite* Wing();         // picture, 84 x 68 layout units
Sprite* SpeedLines();   // picture, 110 x 90 layout units
Sprite* JoystickBase(); // picture, 260 x 260 layout units
Sprite* JoystickKnob(); // picture, 120 x 120 layout units
Sprite* Rays();         // picture, 340 x 340 layout units
Sprite* Star();         // picture, 64 x 64 layout units
Sprite* Shine();        // white picture, 64 x 128 layout units
Sprite* SoftDot();      // white picture, 64 x 64 layout units
Sprite* Bubble();       // white picture, 24 x 24 layout units
Sprite* Splat();        // white picture, 96 x 96 layout units
Sprite* Vignette();     // white picture, 128 x 128 layout units

void ResetStatics();
} // namespace UiArt
