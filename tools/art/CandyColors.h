#pragma once

#include "engine/base/Color.h"

// A colour by perceived lightness (0 to 1), chroma (0 is grey) and hue (degrees; yellow is near 100, blue near 265).
struct EyeColor {
    float Lightness, Chroma, Hue;

    static EyeColor Of(Color color);
    // The displayable colour: chroma is reduced until a screen can show it.
    Color Shown() const;
};

// The palette of a candy-like UI piece such as a button, made from one base colour.
struct CandyColors {
    Color Ink;      // the outline
    Color Foot;     // the shaded thick jelly below the face
    Color FootGlow; // light that collects in the foot
    Color Low, Base, High;
    Color Glow; // light that collects along the lower edge
    Color Rim;  // edges lit by the sun
    Color Spark;

    static CandyColors Of(Color base);
    static CandyColors White();
};

// A change of a colour. Positive values of Light move it toward white, negative ones toward black.
struct Tone {
    float Light, Chroma = 1;
    float Warm = 0, Inky = 0; // how far the hue moves toward the sun's and the ink's, 0 to 1
};
Color Toned(Color color, const Tone& tone);
