/*
 * Derives whole palettes from one base colour by changing it in the Oklab space, where lightness,
 * chroma and hue can be altered separately. EyeColor::Of converts a colour into that space and
 * Shown converts it back, giving up chroma where a screen can't show the result. Toned makes its
 * changes between these two steps, with special treatment for yellow, and CandyColors::Of calls it
 * once per derived shade.
 */
#include "tools/art/CandyColors.h"

#include "engine/base/Math.h"
#include "game/look/Shapes.h"

#include <cmath>

using Shapes::SmoothStep;

namespace {
constexpr float SunHue = 95, InkHue = 272, OrangeHue = 46, LemonHue = 106;

// The sRGB curve: a display value of 0.5 is only about 0.214 as light. The matrices below need
// linear light.
float ToLight(float display) {
    return display <= 0.04045f ? display / 12.92f : std::pow((display + 0.055f) / 1.055f, 2.4f);
}
float ToDisplay(float light) {
    return light <= 0.0031308f ? 12.92f * light : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

// The colour as linear light. It may be outside the range that a screen can show.
Vec3 LightOf(const EyeColor& color) {
    const float hue = Radians(color.Hue), a = color.Chroma * std::cos(hue), b = color.Chroma * std::sin(hue);
    const Vec3 root(color.Lightness + 0.3963377774f * a + 0.2158037573f * b,
                    color.Lightness - 0.1055613458f * a - 0.0638541728f * b,
                    color.Lightness - 0.0894841775f * a - 1.2914855480f * b);
    // Cubing undoes the cube roots that EyeColor::Of takes.
    const Vec3 cones = root * root * root;
    return {4.0767416621f * cones.x - 3.3077115913f * cones.y + 0.2309699292f * cones.z,
            -1.2684380046f * cones.x + 2.6097574011f * cones.y - 0.3413193965f * cones.z,
            -0.0041960863f * cones.x - 0.7034186147f * cones.y + 1.7076147010f * cones.z};
}

// The small tolerance absorbs rounding in the matrices. Otherwise, colours at the very edge of the
// range would lose chroma in Shown, which clamps the tiny excess anyway.
bool IsShowable(Vec3 light) {
    return std::min({light.x, light.y, light.z}) > -0.002f && std::max({light.x, light.y, light.z}) < 1.002f;
}

// The remainder lies between -180 and 180, so the hue takes the shorter way round: half the way
// from 350 to 10 gives 360, not 180.
float TurnHue(float hue, float toward, float share) { return hue + std::remainder(toward - hue, 360.0f) * share; }
} // namespace

EyeColor EyeColor::Of(Color color) {
    const Vec3 light(ToLight(color.R), ToLight(color.G), ToLight(color.B));
    const Vec3 root(std::cbrt(glm::dot(light, Vec3(0.4122214708f, 0.5363325363f, 0.0514459929f))),
                    std::cbrt(glm::dot(light, Vec3(0.2119034982f, 0.6806995451f, 0.1073969566f))),
                    std::cbrt(glm::dot(light, Vec3(0.0883024619f, 0.2817188376f, 0.6299787005f))));
    const float a = glm::dot(root, Vec3(1.9779984951f, -2.4285922050f, 0.4505937099f));
    const float b = glm::dot(root, Vec3(0.0259040371f, 0.7827717662f, -0.8086757660f));
    // The hue lies between -180 and 180, so a blue of 272 comes out as -88. TurnHue accepts both
    // forms.
    return {glm::dot(root, Vec3(0.2104542553f, 0.7936177850f, -0.0040720468f)), std::hypot(a, b),
            Degrees(std::atan2(b, a))};
}

Color EyeColor::Shown() const {
    EyeColor shown{Clamp01(Lightness), Chroma, Hue};
    // Halves the interval 12 times, down to 1/4096 of the chroma. Grey is showable at any
    // lightness from 0 to 1, so low stays on the showable side. The last value tried may have
    // failed, which is why low is taken at the end.
    if (!IsShowable(LightOf(shown))) {
        float low = 0, high = Chroma;
        for (int step = 0; step < 12; ++step) {
            shown.Chroma = (low + high) / 2;
            (IsShowable(LightOf(shown)) ? low : high) = shown.Chroma;
        }
        shown.Chroma = low;
    }
    const Vec3 light = glm::clamp(LightOf(shown), 0.0f, 1.0f);
    return {ToDisplay(light.x), ToDisplay(light.y), ToDisplay(light.z)};
}

Color Toned(Color color, const Tone& tone) {
    EyeColor eye = EyeColor::Of(color);
    // How yellow the colour is: 1 for strong colours with hues from 72 to 109, 0 outside 54 to
    // 126. It must be measured before chroma and hue change below.
    const float yellow =
        SmoothStep(54, 72, eye.Hue) * SmoothStep(126, 109, eye.Hue) * SmoothStep(0.05f, 0.12f, eye.Chroma);
    eye.Chroma *= tone.Chroma;
    if (tone.Light < 0) {
        // Darkened yellow would look like mustard. So it turns toward orange and stays lighter, except in very dark
        // tones such as outlines.
        const float dark = -tone.Light;
        // For a full yellow and a Light of -0.36, kept is 0.2 and the lightness is multiplied by
        // 0.71 instead of 0.64. At -0.60, kept is 0.
        const float kept = yellow * Lerp(0.55f, 0.2f, SmoothStep(0.1f, 0.35f, dark)) * SmoothStep(0.55f, 0.4f, dark);
        eye.Hue = TurnHue(eye.Hue, OrangeHue, yellow * Clamp(0.22f + 1.6f * dark, 0, 0.78f));
        eye.Lightness *= 1 - dark * (1 - kept);
    } else {
        // Light is the share of the remaining way to white. For a full yellow, 0.34 becomes about
        // 0.43; the sum can't pass 1 as long as Light doesn't.
        const float toLemon = 0.9f * yellow * Clamp01(1.6f * tone.Light);
        eye.Lightness +=
            (1 - eye.Lightness) * (tone.Light + 0.2f * yellow * Clamp01(2 * tone.Light) * (1 - tone.Light));
        eye.Hue = TurnHue(eye.Hue, Lerp(SunHue, LemonHue, yellow), Clamp01(tone.Warm + toLemon));
    }
    // Yellow is left out, since the way from hue 100 to the ink's leads through green.
    eye.Hue = TurnHue(eye.Hue, InkHue, tone.Inky * (1 - yellow));
    return eye.Shown().WithAlpha(color.A);
}

CandyColors CandyColors::Of(Color base) {
    return {.Ink = Toned(base, {-0.60f, 0.90f, 0, 0.10f}),
            .Foot = Toned(base, {-0.36f, 0.92f, 0, 0.06f}),
            .FootGlow = Toned(base, {-0.02f, 1.02f, 0.02f}),
            .Low = Toned(base, {-0.12f, 1.10f, 0, 0.10f}),
            .Base = base,
            .High = Toned(base, {0.34f, 1.00f, 0.12f}),
            .Glow = Toned(base, {0.42f, 1.10f, 0.14f}),
            .Rim = Toned(base, {0.80f, 0.70f, 0.12f}),
            .Spark = Toned(base, {0.97f, 0.40f, 0.05f})};
}

// White can't get any lighter, so its palette is chosen by hand.
CandyColors CandyColors::White() {
    return {.Ink = {0.29f, 0.31f, 0.55f},
            .Foot = {0.66f, 0.69f, 0.89f},
            .FootGlow = {0.83f, 0.85f, 0.98f},
            .Low = {0.87f, 0.89f, 0.99f},
            .Base = {0.945f, 0.957f, 1},
            .High = Color::White,
            .Glow = Color::White,
            .Rim = Color::White,
            .Spark = Color::White};
}
