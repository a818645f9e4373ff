/*
 * Makes the norble's body by turning a profile around the vertical axis, and answers questions
 * about its surface from the same profile, so that shape and measurements agree.
 */
#include "tools/models/Jelly.h"

#include "tools/models/SoftShapes.h"

#include <algorithm>
#include <iterator>

namespace {
// The profile of the body, from bottom to top: height (0 to 1) and radius.
constexpr Vec2 Rings[] = {{0.000f, 0.77f},  {0.018f, 0.885f}, {0.056f, 0.955f}, {0.110f, 0.99f},
                          {0.167f, 1.00f},  {0.322f, 0.98f},  {0.489f, 0.92f},  {0.656f, 0.815f},
                          {0.800f, 0.665f}, {0.911f, 0.47f},  {0.978f, 0.245f}, {1, 0}};
} // namespace

Model Jelly::Make() {
    Outline profile{{0, 0}};
    for (const Vec2& ring : Rings) profile.emplace_back(ring.y, ring.x * Height);
    return Shaded("NorbleBody", Lathe(profile, Color::White, 36), 0);
}

float Jelly::RadiusAt(float height) {
    const float share = Clamp01(height / Height);
    // Leaving out the first and last ring keeps both high[-1] and high valid, even for a share of
    // 0 or 1.
    const Vec2* high = std::upper_bound(std::begin(Rings) + 1, std::end(Rings) - 1, share,
                                        [](float wanted, const Vec2& ring) { return wanted < ring.x; });
    return Lerp(high[-1].y, high->y, (share - high[-1].x) / (high->x - high[-1].x));
}

// Halves the range 20 times. The search starts above the widest ring, where the radius only
// shrinks with height; a distance beyond the body ends at that start, -1.024.
float Jelly::TopAt(float out) {
    float low = Height * 0.2f, high = Height;
    for (int step = 0; step < 20; ++step) {
        const float middle = (low + high) / 2;
        (RadiusAt(middle) > out ? low : high) = middle;
    }
    return low - Height;
}
