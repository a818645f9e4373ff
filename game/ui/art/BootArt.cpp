/*
 * Supplies sprites on demand and keeps the painted ones in static tables. A mascot is first sought
 * among the shipped art and painted from its tint if absent; the shadow, glow, bead, star and
 * gradient are painted on first request. Callers get plain pointers owned by those tables, so
 * painted sprites must not be used after ResetStatics. The backdrop material differs: each
 * successful call hands a new one to the caller.
 */
#include "game/ui/art/BootArt.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/Material.h"
#include "game/look/SdfCanvas.h"
#include "game/ui/art/SpriteCache.h"

#include <array>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <memory>
#include <utility>

namespace {
// Indexed by MascotKind, as is the table of painted mascots, so the order must match the enum and
// a new kind needs a name here.
constexpr std::array<const char*, 5> Names{"Blue", "Pink", "Green", "Gold", "Orange"};
constexpr float Size = 256; // width and height of a painted mascot, pixels

SpriteCache shipped{"", {0.5f, BootArt::BodyBottom}};
std::array<std::unique_ptr<Sprite>, Names.size()> painted;
std::map<std::string_view, std::unique_ptr<Sprite>> pictures; // painted pictures by name; the names are string literals
bool missesBackdrop = false;                                  // true once the missing backdrop was logged
const Statics::Entry reset{&BootArt::ResetStatics};

// An egg shape: flat at the bottom and tall at the top.
struct Egg {
    Vec2 Belly;
    float HalfWidth, Up, Down;
    float operator()(Vec2 point) const {
        // Both half ellipses share the same half width at the belly line, so the outline has no
        // step where they meet.
        return Shapes::Ellipse{Belly, {HalfWidth, point.y >= Belly.y ? Up : Down}}(point);
    }
};

std::unique_ptr<Sprite> PaintMascot(Color tint) {
    constexpr float Half = BootArt::BodyWidth * Size / 2, Height = BootArt::BodyHeight * Size;
    // The belly lies 0.28 of the body height above the feet, matching the egg's lower radius. In
    // pixels the feet are at 32.5, the belly at about 81.5 and the top at about 207.4, which is
    // BodyTop times 256.
    const Vec2 belly{Size / 2, Size * BootArt::BodyBottom + 0.28f * Height};
    const Color light = Lerp(tint, Color::White, 0.45f), dark{0.45f * tint.R, 0.45f * tint.G, 0.7f * tint.B};
    SdfCanvas canvas(static_cast<int>(Size), static_cast<int>(Size));
    const auto jelly = [=](Vec2 point) {
        const Vec2 bright = belly + Vec2(-0.25f * Half, 0.25f * Height);
        // Distance from the bright spot at the upper left, in units of the body's size. It is
        // capped at 1, where the second blend reaches about 0.9, so the rim keeps a little of the
        // tint.
        const float off = std::min(1.0f, Shapes::Length((point - bright) / Vec2(Half, Height)));
        return Lerp(Lerp(light, tint, Shapes::SmoothStep(0, 0.7f, off)), dark, Shapes::SmoothStep(0.6f, 1.1f, off));
    };
    canvas.Fill(Egg{belly, Half, 0.72f * Height, 0.28f * Height}, jelly, 1.5f);
    canvas.Fill(Shapes::Ellipse{belly + Vec2(-0.38f * Half, 0.42f * Height), {0.17f * Half, 0.08f * Height}},
                Color(1, 1, 1, 0.95f), 2.0f);
    canvas.Fill(Shapes::Circle{belly + Vec2(-0.12f * Half, 0.45f * Height), 0.012f * Size}, Color(1, 1, 1, 0.9f), 1.5f);
    return canvas.ToSprite("MascotFallback");
}

// The name alone is the key: size and paint function count just for the first request, so two
// different pictures must never share a name.
template <class Paint> Sprite* Painted(std::string_view name, int width, int height, const Paint& paint) {
    std::unique_ptr<Sprite>& sprite = pictures[name];
    if (!sprite) {
        SdfCanvas canvas(width, height);
        paint(canvas);
        sprite = canvas.ToSprite(fmt::format("Boot_{}", name));
    }
    return sprite.get();
}

void PaintShadow(SdfCanvas& canvas) {
    canvas.Fill(Shapes::Everywhere(), [](Vec2 point) {
        // Falls from 1 at the centre to 0 on an ellipse that ends 2 pixels inside the canvas, so
        // the shadow has no cut edge. Halfway out the opacity is 0.3, half its peak.
        const float near = Clamp01(1 - Shapes::Length((point - Vec2(80, 28)) / Vec2(78, 26)));
        return Color(0.06f, 0.01f, 0.18f, 0.6f * near * near * (3 - 2 * near));
    });
}

void PaintSoftDisc(SdfCanvas& canvas) {
    canvas.Fill(Shapes::Everywhere(), [](Vec2 point) {
        const float out = Shapes::Length(point - 48.0f) / 48, near = Clamp01(1 - out);
        const float off = (out - 0.78f) / 0.08f; // distance from a faint brighter ring
        // The first term is the ring, which fades within a few hundredths of the radius; the
        // second is the core, with opacity 0.75 in the middle.
        return Color(1, 1, 1,
                     Clamp01(0.75f * near * std::exp(-off * off) + 0.75f * Shapes::SmoothStep(0, 0.35f, near)));
    });
}

void PaintDroplet(SdfCanvas& canvas) {
    const auto bead = [](Vec2 point) { return Lerp({0.72f, 0.72f, 0.8f}, Color::White, (point.y - 4) / 40); };
    canvas.Fill(Shapes::Circle{{24, 24}, 20}, bead, 1.5f);
    canvas.Fill(Shapes::Ellipse{{17, 31}, {6, 4}}, Color::White, 1.5f);
}

void PaintSparkle(SdfCanvas& canvas) {
    constexpr Vec2 Middle{48, 48};
    canvas.Glow(Shapes::Circle{Middle, 6}, {1, 1, 1, 0.55f}, 20);
    const auto star = [=](Vec2 point) {
        // The square roots pull the sides inwards and so make the points. The outline is where
        // they add up to 1: at 44 pixels along an axis, or at 11 by 11 on the diagonal, where each
        // root is 0.5.
        const Vec2 off = glm::sqrt(glm::abs(point - Middle) / 44.0f);
        return 18 * (off.x + off.y - 1);
    };
    canvas.Fill(star, Color::White, 1.5f);
}

void PaintGradient(SdfCanvas& canvas) {
    canvas.Fill(Shapes::Everywhere(), [](Vec2 point) {
        const float out = Shapes::Length(point - Vec2(80, 54)) / 90;
        return Lerp({0.58f, 0.34f, 1}, {0.15f, 0.04f, 0.38f}, Shapes::SmoothStep(0, 1.05f, out));
    });
}
} // namespace

Color BootArt::Tint(MascotKind kind) {
    switch (kind) {
    case MascotKind::Pink:
        return {1, 0.42f, 0.72f};
    case MascotKind::Green:
        return {0.45f, 0.9f, 0.25f};
    case MascotKind::Gold:
        return {1, 0.8f, 0.2f};
    case MascotKind::Orange:
        return {1, 0.5f, 0.18f};
    default:
        return {0.25f, 0.58f, 1};
    }
}

Sprite* BootArt::Mascot(MascotKind kind) {
    const auto index = static_cast<std::size_t>(kind);
    std::unique_ptr<Sprite>& own = painted[index];
    // Set once a fallback was painted, so the warning appears once per kind and shipped art is not
    // sought again until ResetStatics.
    if (own) return own.get();
    if (Sprite* art = shipped.Find(fmt::format("Quorbel/Boot/Mascot_{}", Names[index]))) return art;
    Log::Warning(fmt::format(
        "[Quorbel] Maskot görseli yok (Resources/Quorbel/Boot/Mascot_{}); boyalı yedek kullanılıyor.", Names[index]));
    own = PaintMascot(Tint(kind));
    return own.get();
}

// The sizes here must agree with the fixed pixel coordinates in the paint functions; the shadow,
// for example, is centred on (80, 28), half of 160 x 56.
Sprite* BootArt::ContactShadow() { return Painted("shadow", 160, 56, PaintShadow); }
Sprite* BootArt::SoftDisc() { return Painted("softdisc", 96, 96, PaintSoftDisc); }
Sprite* BootArt::Droplet() { return Painted("droplet", 48, 48, PaintDroplet); }
Sprite* BootArt::Sparkle() { return Painted("sparkle", 96, 96, PaintSparkle); }
Sprite* BootArt::GradientFallback() { return Painted("gradient", 160, 90, PaintGradient); }

std::unique_ptr<Material> BootArt::CreateBackdropMaterial() {
    constexpr std::string_view Name = "Quorbel/UiBackdrop";
    Shader* shader = Shader::Load(Name);
    if (!shader) shader = Shader::Find(Name);
    if (shader && shader->IsSupported()) return std::make_unique<Material>("Backdrop", shader);
    // The exchange sets the flag and returns its old value, so repeated failures log once until
    // the statics are reset.
    if (!std::exchange(missesBackdrop, true))
        Log::Warning("[Quorbel] UiBackdrop shader yok; açılış arka planı boyalı yedekle çiziliyor.");
    return nullptr;
}

void BootArt::ResetStatics() {
    missesBackdrop = false;
    shipped.Clear();
    for (std::unique_ptr<Sprite>& sprite : painted) sprite.reset();
    pictures.clear();
}
