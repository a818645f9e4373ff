#include "game/core/AbilityZoneView.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AbilityFx.h"
#include "game/core/AbilityZone.h"
#include "game/core/NorbleBody.h"
#include "game/look/AbilityTextures.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RenderKit.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Height = 0.03f; // height of the drawn zone above the floor, in units
// Seconds to grow, to stay after the end, and to fade out.
constexpr float AppearTime = 0.28f, AfterTime = 0.25f, FadeTime = 0.4f;
constexpr int InkOrder = SortOrder::Marker + 1, GlowOrder = SortOrder::Marker + 2, ArmsOrder = SortOrder::Marker + 3;

using Random::Range;
} // namespace

AbilityZoneView::AbilityZoneView() = default;
AbilityZoneView::~AbilityZoneView() = default;

void AbilityZoneView::Init(const AbilityZone& shown) {
    zone = shown;
    kind = shown.Kind;
    radius = shown.Radius;
    life = shown.Life;
    Object().SetWorldPosition(Ground::ToWorld(shown.Center, Height));
    const Color accent = shown.Owner && shown.Owner->Visual ? shown.Owner->Visual->Style().AccentColor : Color::White;
    const auto lay = [&](const char* name, Shader* shader, Texture& picture, Color tint, int order) {
        Layer layer{.Look = RenderKit::CreateMaterial(shader, name), .Tint = tint};
        layer.Look->Set(Material::TextureId, Ref<Texture>(picture));
        layer.Quad = RenderKit::CreateGroundQuad(name, &Object(), layer.Look.get(), order).Object();
        return layer;
    };
    if (kind == AbilityKind::BlackHole) {
        glow = lay("Glow", RenderKit::UnlitShader(), AbilityTextures::VortexGlow(), Color::White, GlowOrder);
        floor = lay("Arms", RenderKit::VortexShader(), AbilityTextures::Vortex(),
                    AbilityFx::Glow(Lerp(accent, {0.85f, 0.45f, 1}, 0.5f), 1.6f, 1), ArmsOrder);
    } else {
        const Color ink = AbilityFx::Ink(accent);
        floor = lay("Ink", RenderKit::InkShader(), AbilityTextures::Ink(),
                    {Clamp01(2.4f * ink.R + 0.05f), Clamp01(2.4f * ink.G + 0.05f), Clamp01(2.4f * ink.B + 0.08f)},
                    InkOrder);
        spin = Range(0.0f, 360.0f);
    }
    Show();
}

void AbilityZoneView::Layer::Show(float size, float turn, float alpha) {
    if (!Quad || !Look) return;
    Quad->SetScale({size, size, 1});
    Quad->SetRotation(Euler(0, turn, 0) * Ground::Flat());
    Look->Set(Material::ColorId, Tint.WithAlpha(alpha));
}

void AbilityZoneView::Update() {
    const float dt = Clock::Delta();
    age += dt;
    if (!zone) age = std::max(age, life); // a new round removes all zones, so end the animation too
    if (age >= life + AfterTime) return Object().Destroy();
    const bool isHole = kind == AbilityKind::BlackHole;
    if (isHole) spin += dt * (220 + 260 * Clamp01(age / life));
    Show();
    untilParticle -= dt;
    if (untilParticle > 0 || age >= life) return;
    untilParticle = isHole ? 0.03f : 0.22f;
    isHole ? SwirlSparks() : SplashInk();
}

void AbilityZoneView::Show() {
    const float size = UiAnim::EaseOutBack(age / AppearTime, 1.6f) * 2 * radius;
    const float fade = Clamp01((life + AfterTime - age) / FadeTime);
    if (kind == AbilityKind::BlackHole) {
        floor.Show(size * (0.6f + 0.4f * fade), -spin, fade);
        glow.Show((0.3f + 0.7f * fade) * 0.9f * size * (1 + 0.05f * std::sin(18 * age)), 0.3f * spin, fade);
    } else {
        floor.Show(1.18f * size * (1 + 0.03f * std::sin(9 * age)) * (0.85f + 0.15f * fade), spin, fade);
    }
}

// Emits sparks that spiral into a black hole and disappear near its centre.
void AbilityZoneView::SwirlSparks() const {
    for (int spark = 0; spark < 2; ++spark) {
        const float turn = Random::Value() * Tau, out = radius * Range(0.7f, 1.0f), speed = Range(3.0f, 5.0f),
                    size = Range(0.18f, 0.32f);
        const Vec3 way(std::cos(turn), 0, std::sin(turn)), aside(-way.z, 0, way.x);
        FxKit::Spark(Object().WorldPosition() + way * out + Up * 0.25f, 3.0f * aside - speed * way + Up * 0.4f, size,
                     out / 4.5f, {1.8f, 1.4f, 2.2f});
    }
}

void AbilityZoneView::SplashInk() const {
    const Vec3 off = Ground::Dir(Random::InCircle()) * (0.8f * radius);
    const float rise = Range(1.0f, 2.0f), size = Range(0.08f, 0.14f);
    FxKit::Drop(Object().WorldPosition() + off + Up * 0.05f, Up * rise, size, 0.4f, AbilityFx::Ink(floor.Tint));
}
