#pragma once

#include "engine/base/Color.h"

#include <string>

// The colour styles that every button, pill, badge, panel and card is themed with.
namespace UiArt {
struct PillStyle {
    Color Top{0, 0, 0, 0}, Bottom{0, 0, 0, 0}, Border{0, 0, 0, 0}, Rim{0, 0, 0, 0}, Shadow{0, 0, 0, 0};
    float BorderWidth = 0, RimWidth = 0; // layout units
    bool RimAllAround = false;
    float Gloss = 0;
    float ShadowOffset = 0, ShadowBlur = 0; // layout units

    // Tells styles apart in caches. Rim, shadow colour and blur are not part of it.
    std::string Key() const;
    bool operator==(const PillStyle&) const = default;
};

extern const PillStyle Purple, Green, CtaGreen, Jade, Red, Gold, Teal, Blue, Orange, Pink, Mint, Grey, White, Dark,
    Glass, Paper, Navy, Ink, CardStyle;
} // namespace UiArt
