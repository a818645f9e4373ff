#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <string>

class Sprite;

// The colour styles that every button, pill, badge, panel and card is themed with, and the pictures that screens are
// made of besides icons. Those are painted when first asked for and belong to this place; some are none when the
// kit's textures don't ship.
namespace UiArt {
struct PillStyle {
    Color Top{0, 0, 0, 0}, Bottom{0, 0, 0, 0}, Border{0, 0, 0, 0}, Rim{0, 0, 0, 0}, Shadow{0, 0, 0, 0};
    float BorderWidth = 0, RimWidth = 0; // layout units
    bool RimAllAround = false;
    float Gloss = 0;
    float ShadowOffset = 0, ShadowBlur = 0; // layout units

    // Tells styles apart in caches. Rim, shadow colour and blur are not part of it.
    std::string Key() const;
    bool IsLight() const;     // dark letters stand on it
    bool IsDarkGlass() const; // one sees through it
    bool operator==(const PillStyle&) const = default;
};

extern const PillStyle Purple, Green, CtaGreen, Jade, Red, Gold, Teal, Blue, Orange, Pink, Mint, Grey, White, Dark,
    Glass, Paper, Navy, Ink, CardStyle;

float Brightness(Color color); // as the eye weighs the channels
PillStyle Darker(PillStyle style, float amount);

struct OutlinedColors {
    Color Top, Bottom, Outline, Lip;
};
// What a style looks like inside a thick outline.
OutlinedColors OutlineColors(const PillStyle& style);

// Images of what follows here are sliced, with a density of 1.5, and reach so many layout units past the shape on
// every side: UiKit::Fit lays them out.
inline constexpr float Padding = 9;
Sprite* Pill(Vec2 size, float radius, const PillStyle& style); // any rounded rectangle
Sprite* Circle(float diameter, const PillStyle& style);
Sprite* Card(Vec2 size);

// Wells that things lie in: sliced, with a density of 1.5, and no larger than the shape.
Sprite* InsetDark(float height, float radius);
Sprite* InsetTrack(float height, float radius); // what bars fill and knobs slide in
Sprite* InsetLight(float height, float radius);

// White, to be tinted or to mask pictures. As large as the shape.
Sprite* SolidPill(Vec2 size, float radius);
// These serve larger shapes too: sliced, with this density, the smallest one that has the corners is enough.
inline constexpr float MaskDensity = 3;
Sprite* SolidRound(Vec2 size, float topRadius, float bottomRadius);
// A line around such a shape, half of it outside: the picture is larger by the width on every side.
Sprite* RoundRing(Vec2 size, float topRadius, float bottomRadius, float width);

inline constexpr float KnobMargin = 8; // layout units around the knob
Sprite* Knob(float diameter);

// The size in layout units that they are painted for.
Sprite* Stopwatch();    // 46 x 50
Sprite* NorbleIcon();   // 40 x 34
Sprite* Wing();         // 84 x 68
Sprite* SpeedLines();   // 110 x 90
Sprite* JoystickBase(); // 260 x 260
Sprite* JoystickKnob(); // 120 x 120
Sprite* Rays();         // 340 x 340
Sprite* Star();         // 64 x 64
Sprite* Shine();        // 64 x 128, white
Sprite* SoftDot();      // 64 x 64, white
Sprite* Bubble();       // 24 x 24, white
Sprite* Splat();        // 96 x 96, white
Sprite* Vignette();     // 128 x 128, white

void ResetStatics();
} // namespace UiArt
