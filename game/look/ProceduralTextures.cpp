#include "game/look/ProceduralTextures.h"

#include "engine/base/Noise.h"
#include "engine/base/Statics.h"
#include "engine/render/Texture.h"
#include "game/look/SdfCanvas.h"

using namespace Shapes;

namespace {
struct {
    std::unique_ptr<Sprite> Circle, Ring, Crown;
    std::unique_ptr<Texture> CrownTexture, SoftDisc, Bubble, Spark, Puff, Trail;
} pictures;
const Statics::Entry reset{&ProceduralTextures::ResetStatics};

template <class Picture, class Paint> Picture& Once(std::unique_ptr<Picture>& kept, const Paint& paint) {
    if (!kept) kept = paint();
    return *kept;
}

// A nine-slice sprite: when stretched, the round ends keep their shape and only the two pixels in the middle grow.
template <Shape Outline> std::unique_ptr<Sprite> PaintRound(const char* name, const Outline& outline) {
    SdfCanvas canvas(128, 128);
    canvas.Fill(outline, Color::White);
    return canvas.ToSprite(name, {63, 63, 63, 63});
}

// Fills a white picture. The function returns the alpha for a position, from -1 to 1 on both axes.
template <class Alpha>
std::unique_ptr<Texture> PaintSoft(const char* name, int width, int height, TextureSettings settings,
                                   const Alpha& alpha) {
    SdfCanvas canvas(width, height);
    const Vec2 half = 0.5f * Vec2(width, height);
    canvas.Fill(Everywhere(), [&](Vec2 point) { return Color::White.WithAlpha(alpha((point - half) / half)); });
    return canvas.ToTexture(name, settings);
}

std::unique_ptr<Texture> PaintCrown() {
    constexpr Vec2 Size{256, 192};
    constexpr Vec2 Corners[] = {Size * Vec2(0.12f, 0.10f), Size * Vec2(0.88f, 0.10f), Size * Vec2(0.88f, 0.32f),
                                Size * Vec2(0.94f, 0.78f), Size * Vec2(0.70f, 0.50f), Size * Vec2(0.50f, 0.86f),
                                Size * Vec2(0.30f, 0.50f), Size * Vec2(0.06f, 0.78f), Size * Vec2(0.12f, 0.32f)};
    constexpr float Ball = 0.055f * Size.x;
    constexpr Color DarkGold{0.62f, 0.33f, 0.05f};
    constexpr struct {
        Circle Outline;
        Color Tint;
    } Jewels[] = {
        {{Size * Vec2(0.50f, 0.21f), 0.055f * Size.x}, {0.95f, 0.2f, 0.35f}},
        {{Size * Vec2(0.28f, 0.21f), 0.04f * Size.x}, {0.25f, 0.55f, 1}},
        {{Size * Vec2(0.72f, 0.21f), 0.04f * Size.x}, {0.25f, 0.55f, 1}},
    };

    const auto outline =
        Polygon{Corners} | Circle{Corners[3], Ball} | Circle{Corners[5], Ball} | Circle{Corners[7], Ball};
    const auto paint = [&](Vec2 point) {
        const float up = point.y / Size.y;
        Color color(0.93f + 0.07f * up, 0.58f + 0.3f * up, 0.08f + 0.28f * up);
        if (up > 0.13f && up < 0.17f) color = Lerp(color, Color::White, 0.25f);
        color = Lerp(color, DarkGold, (outline(point) + 7) / 3);
        for (const auto& [jewel, tint] : Jewels) {
            const float distance = jewel(point);
            if (distance >= 1) continue;
            color = Lerp(color, Lerp(tint, DarkGold, (distance + 4) / 3), 0.5f - distance);
            const Vec2 glint = jewel.Center + jewel.Radius * Vec2(-0.35f, 0.35f);
            if (Length(point - glint) < 0.3f * jewel.Radius) color = Lerp(color, Color::White, 0.8f);
        }
        return color;
    };
    SdfCanvas canvas(static_cast<int>(Size.x), static_cast<int>(Size.y));
    canvas.Fill(outline, paint);
    return canvas.ToTexture("Crown");
}

std::unique_ptr<Texture> PaintBubble() {
    constexpr Vec2 Center{32, 32};
    constexpr float Radius = 28.16f;
    SdfCanvas canvas(64, 64);
    canvas.Fill(Circle{Center, Radius}, [&](Vec2 point) {
        const float out = Length(point - Center) / Radius;
        return Lerp(Color(0.78f, 0.93f, 1, 0.55f), Color(0.95f, 1, 1, 0.95f), out * out * out);
    });
    canvas.Fill(Ellipse{Center + Radius * Vec2(-0.35f, 0.38f), Radius * Vec2(0.3f, 0.2f)},
                Color::White.WithAlpha(0.95f), 1.5f);
    canvas.Fill(Circle{Center + Radius * Vec2(0.4f, -0.42f), 0.1f * Radius}, Color::White.WithAlpha(0.8f), 1.5f);
    return canvas.ToTexture("Bubble", {.Mips = true});
}

float SoftDiscAlpha(Vec2 place) { return SmoothStep(1, 0, Length(place)); }

// A round glow with a thin cross of light.
float SparkAlpha(Vec2 place) {
    const float x = std::abs(place.x), y = std::abs(place.y);
    const float across = (1 - x) * std::exp(-30 * y), upright = (1 - y) * std::exp(-30 * x);
    return Clamp01(std::exp(-18 * (x * x + y * y)) + 0.9f * std::max(across, upright));
}

// A cloud with an irregular outline.
float PuffAlpha(Vec2 place) {
    const float edge = 0.8f + 0.12f * Noise::Value(Angle(place) * 16 / Tau, 0.5f, 91, 16); // repeats after a full turn
    return std::pow(Clamp01(1 - Length(place) / edge), 0.7f);
}

float TrailAlpha(Vec2 place) { return SmoothStep(1, 0, std::abs(place.y)); }
} // namespace

Sprite& ProceduralTextures::Circle() {
    return Once(pictures.Circle, [] { return PaintRound("Circle", Shapes::Circle{{64, 64}, 63}); });
}
Sprite& ProceduralTextures::Ring() {
    return Once(pictures.Ring, [] { return PaintRound("Ring", Shapes::Ring{Shapes::Circle{{64, 64}, 58.5f}, 4.5f}); });
}
Sprite& ProceduralTextures::Crown() {
    return Once(pictures.Crown,
                [] { return std::make_unique<Sprite>("Crown", &CrownTexture(), Rect{0, 0, 256, 192}); });
}
Texture& ProceduralTextures::CrownTexture() { return Once(pictures.CrownTexture, PaintCrown); }

Texture& ProceduralTextures::SoftDisc() {
    return Once(pictures.SoftDisc, [] { return PaintSoft("SoftDisc", 64, 64, {.Mips = true}, SoftDiscAlpha); });
}
Texture& ProceduralTextures::Bubble() { return Once(pictures.Bubble, PaintBubble); }
Texture& ProceduralTextures::Spark() {
    return Once(pictures.Spark, [] { return PaintSoft("Spark", 64, 64, {.Mips = true}, SparkAlpha); });
}
Texture& ProceduralTextures::Puff() {
    return Once(pictures.Puff, [] { return PaintSoft("Puff", 64, 64, {.Mips = true}, PuffAlpha); });
}
Texture& ProceduralTextures::Trail() {
    return Once(pictures.Trail, [] { return PaintSoft("Trail", 8, 64, {}, TrailAlpha); });
}

void ProceduralTextures::ResetStatics() { pictures = {}; }
