#pragma once

#include "engine/base/Color.h"

#include <initializer_list>
#include <vector>

// A value along a way from 0 to 1: a particle's life, a trail from its head to its end.
// Smooth between the keys; before the first and after the last it stays as it is there.
class Curve {
public:
    struct Key {
        float Time = 0, Value = 0;
        float SlopeIn = 0, SlopeOut = 0; // change of the value over the whole way, before and after the key
    };

    explicit Curve(float everywhere = 1.0f) : keys{{0, everywhere}} {}
    Curve(std::initializer_list<Key> given); // in order of time

    static Curve Linear(float from, float to);
    // Slow, fast, slow.
    static Curve EaseInOut(float from, float to) { return {{0, from}, {1, to}}; }

    float At(float time) const;

private:
    std::vector<Key> keys;
};

// A colour along the same way, with keys of their own for its opacity.
class ColorGradient {
public:
    struct ColorKey {
        float Time = 0;
        Color Value; // its alpha counts for nothing
    };
    struct AlphaKey {
        float Time = 0, Value = 1;
    };

    ColorGradient() = default;                                                 // white
    ColorGradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas); // each in order of time

    Color At(float time) const;

private:
    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;
};
