/*
 * Defines the shared colour styles and derives further colours from them. All styles are
 * initialised at compile time, so code that runs during static initialisation elsewhere can
 * already read them. Darker and OutlineColors return new values and leave the shared constants
 * untouched.
 */
#include "game/ui/art/UiArt.h"

#include "game/ui/art/PillStyle.h"

#include <algorithm>

namespace {
using UiArt::PillStyle;

// A style with the shadow, gloss and border widths that most styles share.
constexpr PillStyle Glossy(Color top, Color bottom, Color border, Color rim, bool rimAllAround) {
    // The shadow is the border colour at 40 percent strength, so it keeps the border's hue:
    // Purple's border (0.26, 0.08, 0.52) gives (0.104, 0.032, 0.208).
    return {.Top = top,
            .Bottom = bottom,
            .Border = border,
            .Rim = rim,
            .Shadow = Color(0.4f * border.R, 0.4f * border.G, 0.4f * border.B, 0.32f),
            .BorderWidth = 2.5f,
            .RimWidth = 2.5f,
            .RimAllAround = rimAllAround,
            .Gloss = 0.55f,
            .ShadowOffset = 4,
            .ShadowBlur = 9};
}
} // namespace

// clang-format off

//                                               top                    bottom                 border                 rim                    rim all around
constinit const PillStyle UiArt::Purple = Glossy({0.74f, 0.52f, 1.00f}, {0.48f, 0.20f, 0.92f}, {0.26f, 0.08f, 0.52f}, {0.93f, 0.86f, 1.00f}, true);
// This one is constexpr because Green and CtaGreen copy it in constant initialisers, which a
// merely const object would not allow.
constexpr PillStyle Leaf                = Glossy({0.58f, 0.96f, 0.46f}, {0.18f, 0.70f, 0.30f}, {0.05f, 0.36f, 0.15f}, {0.90f, 1.00f, 0.85f}, false);
constinit const PillStyle UiArt::Jade   = Glossy({0.40f, 0.74f, 0.57f}, {0.18f, 0.52f, 0.37f}, {0.04f, 0.22f, 0.14f}, {0.85f, 1.00f, 0.92f}, false);
constinit const PillStyle UiArt::Red    = Glossy({1.00f, 0.52f, 0.58f}, {0.90f, 0.14f, 0.34f}, {0.44f, 0.04f, 0.14f}, {1.00f, 0.85f, 0.88f}, true);
constinit const PillStyle UiArt::Gold   = Glossy({1.00f, 0.93f, 0.46f}, {1.00f, 0.62f, 0.10f}, {0.58f, 0.28f, 0.02f}, {1.00f, 0.98f, 0.82f}, true);
constinit const PillStyle UiArt::Teal   = Glossy({0.48f, 0.93f, 0.98f}, {0.12f, 0.62f, 0.80f}, {0.04f, 0.30f, 0.44f}, {0.90f, 1.00f, 1.00f}, false);
constinit const PillStyle UiArt::Blue   = Glossy({0.52f, 0.80f, 1.00f}, {0.20f, 0.46f, 0.96f}, {0.06f, 0.16f, 0.50f}, {0.88f, 0.95f, 1.00f}, false);
constinit const PillStyle UiArt::Orange = Glossy({1.00f, 0.80f, 0.42f}, {1.00f, 0.48f, 0.14f}, {0.56f, 0.20f, 0.02f}, {1.00f, 0.95f, 0.84f}, true);
constinit const PillStyle UiArt::Pink   = Glossy({1.00f, 0.68f, 0.88f}, {0.94f, 0.32f, 0.66f}, {0.46f, 0.07f, 0.31f}, {1.00f, 0.90f, 0.96f}, true);
constinit const PillStyle UiArt::Mint   = Glossy({0.62f, 1.00f, 0.84f}, {0.14f, 0.74f, 0.58f}, {0.03f, 0.34f, 0.27f}, {0.90f, 1.00f, 0.96f}, false);
constinit const PillStyle UiArt::Navy   = Glossy({0.29f, 0.34f, 0.68f}, {0.20f, 0.25f, 0.54f}, {0.05f, 0.07f, 0.25f}, {0.70f, 0.75f, 1.00f}, false);
constinit const PillStyle UiArt::Ink    = Glossy({0.18f, 0.20f, 0.40f}, {0.12f, 0.13f, 0.28f}, {0.02f, 0.03f, 0.10f}, {0.60f, 0.62f, 0.85f}, false);
constinit const PillStyle UiArt::Green  = Leaf;
constinit const PillStyle UiArt::CtaGreen = Leaf;

// Follows the recipe of Glossy, shadow included, except for the weaker gloss of 0.3.
constinit const PillStyle UiArt::Grey{
    .Top = {0.86f, 0.85f, 0.92f}, .Bottom = {0.62f, 0.61f, 0.7f}, .Border = {0.36f, 0.35f, 0.45f}, .Rim = {0.96f, 0.96f, 1},
    .Shadow = {0.144f, 0.14f, 0.18f, 0.32f}, .BorderWidth = 2.5f, .RimWidth = 2.5f, .Gloss = 0.3f, .ShadowOffset = 4, .ShadowBlur = 9};
// White and Paper are the two styles here that pass IsLight. White's bottom has a brightness of
// about 0.925, above the limit of 0.85. Its rim has a colour but no width.
constinit const PillStyle UiArt::White{
    .Top = {1, 1, 1}, .Bottom = {0.91f, 0.92f, 0.99f}, .Border = {0.72f, 0.72f, 0.9f}, .Rim = {1, 1, 1},
    .Shadow = {0.05f, 0.05f, 0.3f, 0.26f}, .BorderWidth = 1.8f, .RimWidth = 0, .Gloss = 0.3f, .ShadowOffset = 3, .ShadowBlur = 8};
constinit const PillStyle UiArt::Dark{
    .Top = {0.14f, 0.09f, 0.28f, 0.6f}, .Bottom = {0.07f, 0.03f, 0.17f, 0.68f}, .Border = {1, 1, 1, 0.22f}, .Rim = {1, 1, 1, 0.6f},
    .Shadow = {0, 0, 0.1f, 0.18f}, .BorderWidth = 1.5f, .RimWidth = 1.5f, .Gloss = 0.14f, .ShadowOffset = 2, .ShadowBlur = 6};
constinit const PillStyle UiArt::Glass{
    .Top = {0.2f, 0.13f, 0.38f, 0.82f}, .Bottom = {0.1f, 0.06f, 0.24f, 0.88f}, .Border = {1, 1, 1, 0.34f}, .Rim = {1, 1, 1, 0.7f},
    .Shadow = {0.02f, 0, 0.1f, 0.3f}, .BorderWidth = 1.8f, .RimWidth = 1.5f, .Gloss = 0.18f, .ShadowOffset = 4, .ShadowBlur = 10};
constinit const PillStyle UiArt::Paper{
    .Top = {1, 1, 1, 0.96f}, .Bottom = {0.93f, 0.91f, 1, 0.97f}, .Border = {0.56f, 0.4f, 0.92f, 0.9f}, .Rim = {1, 1, 1},
    .Shadow = {0.08f, 0.02f, 0.25f, 0.4f}, .BorderWidth = 2.5f, .RimWidth = 2.5f, .Gloss = 0.26f, .ShadowOffset = 8, .ShadowBlur = 16};
// Shares its fill, border and rim colours with Navy, but has a wider border, a rim all around and
// a larger shadow.
constinit const PillStyle UiArt::CardStyle{
    .Top = {0.29f, 0.34f, 0.68f}, .Bottom = {0.2f, 0.25f, 0.54f}, .Border = {0.05f, 0.07f, 0.25f}, .Rim = {0.7f, 0.75f, 1},
    .Shadow = {0.05f, 0.01f, 0.18f, 0.42f}, .BorderWidth = 3, .RimWidth = 2.5f, .RimAllAround = true, .Gloss = 0.3f, .ShadowOffset = 8, .ShadowBlur = 16};

// clang-format on

float UiArt::Brightness(Color color) { return 0.299f * color.R + 0.587f * color.G + 0.114f * color.B; }

UiArt::PillStyle UiArt::Darker(PillStyle style, float amount) {
    const Color left(1 - amount, 1 - amount, 1 - amount);
    style.Top = style.Top * left;
    style.Bottom = style.Bottom * left;
    return style;
}

// Dark glass gets a fixed set, light styles keep their fill but get a fixed outline and lip, and
// the others derive both from the bottom colour.
UiArt::OutlinedColors UiArt::OutlineColors(const PillStyle& style) {
    if (style.IsDarkGlass())
        return {{0.2f, 0.22f, 0.43f}, {0.12f, 0.13f, 0.28f}, {0.025f, 0.03f, 0.1f}, {0.055f, 0.06f, 0.16f}};
    const Color top = style.Top.WithAlpha(1), bottom = style.Bottom.WithAlpha(1);
    if (style.IsLight()) return {top, bottom, {0.24f, 0.25f, 0.48f}, {0.75f, 0.77f, 0.9f}};
    // Outline and lip have the same hue, but richer and darker.
    const float value = std::max({bottom.R, bottom.G, bottom.B, 0.001f});
    // Value and saturation are those of the HSV model. The floor of 0.001 on the value keeps a
    // black bottom from dividing by zero.
    const float saturation = 1 - std::min({bottom.R, bottom.G, bottom.B}) / value;
    const auto shade = [&](float newSaturation, float newValue) {
        // A grey has no saturation to stretch, so 0 avoids the division and yields a plain grey.
        // Capping the new saturation at 1 keeps the channels from going negative.
        const float stretch = saturation > 0 ? std::min(newSaturation, 1.0f) / saturation : 0;
        // Scales each channel's distance from the strongest one, which preserves the hue. For
        // Red's bottom (0.90, 0.14, 0.34) the outline has value 0.27 and saturation 0.987, giving
        // about (0.27, 0.004, 0.074).
        const auto channel = [&](float old) { return newValue * (1 - (1 - old / value) * stretch); };
        return Color(channel(bottom.R), channel(bottom.G), channel(bottom.B));
    };
    return {top, bottom, shade(saturation * 1.05f + 0.1f, value * 0.3f), shade(saturation * 1.08f, value * 0.66f)};
}
