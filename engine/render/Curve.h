#pragma once

#include "engine/base/Color.h"

#include <initializer_list>
#include <vector>

// A value that changes over a range from 0 to 1, such as a particle's life or the length of a trail. It is smooth
// between the keys, and constant before the first and after the last one.
class Curve {
public:
    struct Key {
        float Time = 0, Value = 0;
        float SlopeIn = 0, SlopeOut = 0; // slope of the curve just before and just after the key
    };

    explicit Curve(float everywhere = 1.0f) : keys{{0, everywhere}} {}
    Curve(std::initializer_list<Key> given); // keys in order of time

    static Curve Linear(float from, float to);
    // Starts slowly, speeds up, and ends slowly.
    static Curve EaseInOut(float from, float to) { return {{0, from}, {1, to}}; }

    float At(float time) const;

private:
    std::vector<Key> keys;
};

// A colour that changes over a range from 0 to 1. Its opacity has separate keys.
class ColorGradient {
public:
    struct ColorKey {
        float Time = 0;
        Color Value; // alpha is ignored, see AlphaKey
    };
    struct AlphaKey {
        float Time = 0, Value = 1;
    };

    ColorGradient() = default;                                                 // a gradient that is white and opaque
    ColorGradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas); // both lists in order of time

    Color At(float time) const;

private:
    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;
};
