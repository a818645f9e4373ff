#include "game/screens/reveals/RevealArt.h"

#include "engine/base/Statics.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "game/look/SdfCanvas.h"

#include <cmath>
#include <memory>

namespace {
struct Art {
    std::unique_ptr<Sprite> Rays, Glow, Ring;
    std::unique_ptr<Material> Light;
} art;
const Statics::Entry reset{&RevealArt::ResetStatics};

// Paints a round white picture. `paint` returns the alpha of a point, given its distance and offset from the centre,
// where 1 is the picture's edge.
template <class Paint> Sprite* Round(std::unique_ptr<Sprite>& kept, const char* name, int pixels, const Paint& paint) {
    if (!kept) {
        SdfCanvas canvas(pixels, pixels);
        const float middle = static_cast<float>(pixels) / 2;
        canvas.Fill(Shapes::Circle{Vec2(middle), middle - 1}, [&](Vec2 point) {
            const Vec2 way = (point - middle) / (middle - 1);
            return Color::White.WithAlpha(Clamp01(paint(Shapes::Length(way), way)));
        });
        kept = canvas.ToSprite(name);
    }
    return kept.get();
}
} // namespace

Sprite* RevealArt::Rays() {
    return Round(art.Rays, "RevealRays", 384, [](float off, Vec2 way) {
        const float beam = Shapes::SmoothStep(-0.15f, 0.75f, std::cos(11 * Shapes::Angle(way)));
        return beam * std::pow(1 - std::min(off, 1.0f), 1.4f);
    });
}

Sprite* RevealArt::Glow() {
    return Round(art.Glow, "RevealGlow", 192, [](float off, Vec2) {
        const float left = 1 - std::min(off, 1.0f);
        return left * left * (3 - 2 * left);
    });
}

// A thin ring with a soft inner side. It stays thin when it grows over the whole screen.
Sprite* RevealArt::Ring() {
    return Round(art.Ring, "RevealRing", 512, [](float off, Vec2) {
        const float inside = (0.985f - off) / 0.24f;
        return inside < 0.08f ? 1 : 0.4f * (1 - std::min(inside, 1.0f)) * (1 - std::min(inside, 1.0f));
    });
}

Material* RevealArt::Light() {
    if (!art.Light)
        if (Shader* shader = Shader::Load("Quorbel/UiLight"); shader && shader->IsSupported())
            art.Light = std::make_unique<Material>("UiLight", shader);
    return art.Light.get();
}

void RevealArt::ResetStatics() { art = {}; }
