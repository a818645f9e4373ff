/*
 * Turns a style into a text key for caches and sorts styles by brightness and opacity;
 * OutlineColors picks its colours by these two tests.
 */
#include "game/ui/art/PillStyle.h"

#include "game/ui/art/UiArt.h"

#include <fmt/format.h>

std::string UiArt::PillStyle::Key() const {
    return fmt::format("{}{}{}{}_{}_{}_{}_{}", ToHex(Top), ToHex(Bottom), ToHex(Border), BorderWidth, RimWidth,
                       RimAllAround, Gloss, ShadowOffset);
}

bool UiArt::PillStyle::IsLight() const { return Brightness(Top) > 0.92f && Brightness(Bottom) > 0.85f; }
bool UiArt::PillStyle::IsDarkGlass() const { return Bottom.A < 0.9f && Brightness(Bottom) < 0.45f; }
