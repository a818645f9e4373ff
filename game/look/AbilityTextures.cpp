/*
 * Paints the textures of the ability effects in code instead of loading them. Each accessor goes
 * through Once, which paints on the first request and returns the kept texture afterwards. The
 * paint functions mostly work with positions from -1 to 1 around the centre, so their numbers are
 * fractions of the picture's half size.
 */
#include "game/look/AbilityTextures.h"

#include "engine/base/Noise.h"
#include "engine/base/Statics.h"
#include "engine/render/Texture.h"
#include "game/look/SdfCanvas.h"

using namespace Shapes;

namespace {
struct {
    std::unique_ptr<Texture> Vortex, VortexGlow, Ink, Aura, Bubble;
} pictures;
const Statics::Entry reset{&AbilityTextures::ResetStatics};

template <class Paint> Texture& Once(std::unique_ptr<Texture>& kept, const Paint& paint) {
    if (!kept) kept = paint();
    return *kept;
}

// Fills a square picture. The paint returns the colour for a position, from -1 to 1 on both axes.
template <class Paint> std::unique_ptr<Texture> PaintAll(const char* name, int size, const Paint& paint) {
    SdfCanvas canvas(size, size);
    const float half = 0.5f * static_cast<float>(size);
    // Converts pixels to the range of the paint: at size 192, pixel 144 becomes (144 - 96) / 96 =
    // 0.5.
    canvas.Fill(Everywhere(), [&](Vec2 point) { return paint((point - half) / half); });
    return canvas.ToTexture(name, {.Mips = true});
}

// 1 at 0 and about 0.37 at 1 or -1. The divisor in each call therefore sets how wide the band is.
float Bell(float value) { return std::exp(-value * value); }

Color VortexColor(Vec2 place) {
    const float out = Length(place);
    if (out > 1) return Color::White.WithAlpha(0);
    // The logarithm bends three arms into a spiral, and 0.05 keeps it finite in the centre. The
    // factor of the angle must be a whole number, or a seam appears where the angle wraps.
    const float wave = 0.5f + 0.5f * std::sin(7 * std::log(out + 0.05f) + 3 * Angle(place));
    // The cube narrows the arms: a wave of 0.5 counts only 0.125. The last two factors leave a
    // hole up to 0.16 and fade the outer rim from 0.65 on.
    const float alpha = 0.95f * wave * wave * wave * Clamp01((1 - out) / 0.35f) * Clamp01((out - 0.16f) / 0.12f);
    return {1, 0.6f + 0.4f * Clamp01(1.2f - 1.3f * out), 1, alpha};
}

// The glow of the black hole: a dark core in a bright ring.
Color VortexGlowColor(Vec2 place) {
    const float out = Length(place), ring = Bell((out - 0.27f) / 0.05f);
    const Color glow(0.55f + 0.45f * ring, 0.25f + 0.6f * ring, 1, std::max(0.55f * Clamp01(1 - out), ring));
    // The factor is 1 at 0.22 and 0 at 0.26, so the dark core ends just inside the ring. Farther
    // in or out it leaves this range, so Lerp has to clamp it.
    return Lerp(glow, {0.03f, 0, 0.08f, 1}, (0.26f - out) / 0.04f);
}

std::unique_ptr<Texture> PaintInk() {
    constexpr float Half = 96;
    const auto splat = [](Vec2 point) {
        const Vec2 place = (point - Half) / Half;
        const float turn = Angle(place);
        const float noise = Noise::Value(turn * 19 / Tau + 4, 0.5f, 17, 19); // noise that repeats after a full turn
        // Signed distance to a wavy blob, negative inside. Taking the minimum with the drops below
        // joins all shapes into one.
        float distance =
            Length(place)
            - (0.74f + 0.09f * std::sin(5 * turn + 0.7f) + 0.05f * std::sin(9 * turn + 2.1f) + 0.04f * noise);
        for (int drop = 0; drop < 7; ++drop) {
            const float way = 0.9f * static_cast<float>(drop) + 0.4f;
            const Vec2 center = (0.86f + 0.07f * static_cast<float>(drop % 3)) * Vec2(std::cos(way), std::sin(way));
            distance = std::min(distance, Length(place - center) - (0.035f + 0.02f * static_cast<float>(drop % 2)));
        }
        // Back to pixels, the unit in which the canvas measures edges and the Grown margins below.
        return distance * Half;
    };
    SdfCanvas canvas(192, 192);
    canvas.Fill(
        splat,
        [](Vec2 point) {
            const float gray = 0.42f - 0.24f * std::min(Length((point - Half) / Half), 1.0f);
            return Color(gray, gray, gray, 0.94f);
        },
        1.5f);
    // The highlight is cut off by a splat shrunk by 9.6 pixels, so it cannot spill over the wavy
    // edge.
    canvas.Fill(Ellipse{Half * Vec2(0.72f, 1.3f), Half * Vec2(0.32f, 0.12f)} & Grown{splat, -0.1f * Half},
                Color::White.WithAlpha(0.55f), 3);
    canvas.Fill(Circle{Half * Vec2(1.32f, 0.7f), 0.06f * Half} & Grown{splat, -0.08f * Half},
                Color::White.WithAlpha(0.5f), 2);
    return canvas.ToTexture("FX_Ink", {.Mips = true});
}

// Paints the aura, a glowing ring with small gems around it.
std::unique_ptr<Texture> PaintAura() {
    constexpr float Half = 96;
    SdfCanvas canvas(192, 192);
    canvas.Fill(Everywhere(), [](Vec2 point) {
        const float out = Length((point - Half) / Half);
        // A dark edge keeps the ring visible on bright ground.
        const float edge = Bell((out - 0.845f) / 0.035f), light = 1 - 0.62f * edge;
        // Adds a sharp ring, a wide glow, a faint filling and the dark edge. On the ring the sum
        // exceeds 1, hence the clamp.
        return Color(light, light, light,
                     Clamp01(Bell((out - 0.74f) / 0.07f) + 0.35f * Bell((out - 0.74f) / 0.22f)
                             + 0.18f * Clamp01(1 - out / 0.74f) + 0.55f * edge));
    });
    for (int gem = 0; gem < 8; ++gem) {
        const float turn = 45.0f * static_cast<float>(gem);
        const Vec2 way(std::cos(Radians(turn)), std::sin(Radians(turn)));
        // The extra 45 degrees put each square on its corner, so that it points outwards.
        canvas.Fill(RotatedBox(Half + 0.9f * Half * way, Vec2(0.045f * Half), 0.5f, turn + 45), Color::White, 1.4f);
    }
    return canvas.ToTexture("FX_Aura", {.Mips = true});
}

// The colours of a soap film: from teal to violet, and transparent in the middle.
Color FilmColor(Vec2 place) {
    const float out = Length(place), turn = Angle(place) / Tau + 0.35f * out;
    const float wave = 0.5f + 0.5f * std::sin(Tau * Repeat(turn, 1));
    const float hue = 6 * (0.5f + 0.45f * wave); // hue of the film: 3 is teal, 4 blue and 5 violet
    const auto channel = [hue](float middle) {
        // Distance on a colour wheel of 6 steps, measured the shorter way round. Hue 3 is 3 away
        // from red and 1 from green and blue, which gives 0.65, 1, 1: a pale teal.
        const float off = std::abs(hue - middle), near = std::min(off, 6 - off);
        return 1 - 0.35f * Clamp01(near - 1);
    };
    // The fourth power keeps the middle clear: alpha is 0.06 in the centre, about 0.11 halfway and
    // 0.81 at the rim.
    return {channel(0), channel(2), channel(4), 0.06f + 0.75f * std::pow(std::min(out, 1.0f), 4.0f)};
}

std::unique_ptr<Texture> PaintBubble() {
    constexpr Vec2 Center{96, 96};
    constexpr float Radius = 90.24f;
    SdfCanvas canvas(192, 192);
    canvas.Fill(Circle{Center, Radius}, [&](Vec2 point) { return FilmColor((point - Center) / Radius); }, 1.5f);
    return canvas.ToTexture("FX_Bubble", {.Mips = true});
}
} // namespace

Texture& AbilityTextures::Vortex() {
    return Once(pictures.Vortex, [] { return PaintAll("FX_Vortex", 192, VortexColor); });
}
Texture& AbilityTextures::VortexGlow() {
    return Once(pictures.VortexGlow, [] { return PaintAll("FX_VortexGlow", 128, VortexGlowColor); });
}
Texture& AbilityTextures::Ink() { return Once(pictures.Ink, PaintInk); }
Texture& AbilityTextures::Aura() { return Once(pictures.Aura, PaintAura); }
Texture& AbilityTextures::Bubble() { return Once(pictures.Bubble, PaintBubble); }

// Destroys the textures, so references from the accessors must not be kept beyond this call. The
// next request paints them again.
void AbilityTextures::ResetStatics() { pictures = {}; }
