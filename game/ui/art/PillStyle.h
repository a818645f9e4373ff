#pragma once

#include "engine/base/Color.h"

#include <string>

namespace UiArt {
// The colour style of a button, pill, badge, panel or card.
struct PillStyle {
    Color Top{0, 0, 0, 0}, Bottom{0, 0, 0, 0}, Border{0, 0, 0, 0}, Rim{0, 0, 0, 0}, Shadow{0, 0, 0, 0};
    float BorderWidth = 0, RimWidth = 0; // layout units
    bool RimAllAround = false;
    float Gloss = 0;
    float ShadowOffset = 0, ShadowBlur = 0; // layout units

    // Identifies the style in caches. Rim, shadow colour and shadow blur are not part of it.
    std::string Key() const;
    bool IsLight() const;     // needs dark text
    bool IsDarkGlass() const; // dark and see-through
    bool operator==(const PillStyle&) const = default;
};
} // namespace UiArt
