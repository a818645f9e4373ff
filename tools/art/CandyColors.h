#pragma once

#include "engine/base/Color.h"

// Colours as the eye sees them: lightness 0 to 1, chroma from grey, hue in degrees (yellow is near 100, blue near 265).
struct EyeColor {
    float Lightness, Chroma, Hue;

    static EyeColor Of(Color color);
    // What a screen can't show loses chroma.
    Color Shown() const;
};

// All that one base colour turns into on a piece of candy, from its outline to its brightest spot.
struct CandyColors {
    Color Ink;      // the outline
    Color Foot;     // thick jelly in its own shade
    Color FootGlow; // light that gathers in there
    Color Low, Base, High;
    Color Glow; // light that gathers along the floor side
    Color Rim;  // edges that catch the sun
    Color Spark;

    static CandyColors Of(Color base);
    static CandyColors White();
};

// Lighter by a share of the way to white, or darker by one of the way to black.
struct Tone {
    float Light, Chroma = 1;
    float Warm = 0, Inky = 0; // shares of the way to the sun's hue, and to the ink's
};
Color Toned(Color color, const Tone& tone);
