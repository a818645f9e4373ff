/*
 * Evaluates curves and colour gradients from keys in order of time. Locate finds the two keys
 * around a time; Curve joins them with a cubic, ColorGradient with plain blends.
 */
#include "engine/render/Curve.h"

#include "engine/base/Math.h"

#include <algorithm>

namespace {
// The keys before and after a given time, and how far the time lies between them, from 0 to 1.
template <class Key> struct Between {
    const Key& From;
    const Key& To;
    float Share;
};

template <class Key> Between<Key> Locate(const std::vector<Key>& keys, float time) {
    // The list must not be empty. Of several keys at the same time, the last one counts, and the
    // divisor below stays above 0.
    const auto next = std::find_if(keys.begin(), keys.end(), [time](const Key& key) { return key.Time > time; });
    if (next == keys.begin()) return {keys.front(), keys.front(), 0};
    if (next == keys.end()) return {keys.back(), keys.back(), 0};
    const Key& from = *(next - 1);
    return {from, *next, (time - from.Time) / (next->Time - from.Time)};
}
} // namespace

Curve::Curve(std::initializer_list<Key> given) : keys(given) {
    if (keys.empty()) keys.push_back({0, 1});
}

Curve Curve::Linear(float from, float to) {
    const float slope = to - from;
    return {{0, from, slope, slope}, {1, to, slope, slope}};
}

float Curve::At(float time) const {
    const auto [from, to, t] = Locate(keys, time);
    const float span = to.Time - from.Time, rest = 1 - t;
    // Slopes are per unit of time, so they are scaled by the span. With flat slopes, going from 0
    // to 1, t = 0.25 gives 0.0625 * 2.5 = 0.156.
    return from.Value * (1 + 2 * t) * rest * rest + to.Value * t * t * (3 - 2 * t)
           + span * t * rest * (from.SlopeOut * rest - to.SlopeIn * t);
}

ColorGradient::ColorGradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas)
    : colorKeys(std::move(colors)), alphaKeys(std::move(alphas)) {}

Color ColorGradient::At(float time) const {
    Color color;
    if (!colorKeys.empty()) {
        const auto [from, to, share] = Locate(colorKeys, time);
        color = Lerp(from.Value, to.Value, share);
    }
    // Replaces the alpha of the colour keys.
    color.A = 1;
    if (!alphaKeys.empty()) {
        const auto [from, to, share] = Locate(alphaKeys, time);
        color.A = Lerp(from.Value, to.Value, share);
    }
    return color;
}
