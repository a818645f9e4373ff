// The part of NorbleRenderer that reacts to events, such as hits and dashes.
#include "engine/base/Random.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/look/NorbleDroplets.h"
#include "game/look/NorbleFace.h"
#include "game/look/NorbleOutfit.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Sfx.h"

namespace {
constexpr float SplashStrength = 1.15f;
constexpr int ExplosionDrops = 34;

using Plane::LengthSquared;
using Random::Range;

Vec2 Turned(Vec2 way, float degrees) {
    const Vec2 turn = Plane::OfAngle(Radians(degrees));
    return {way.x * turn.x - way.y * turn.y, way.x * turn.y + way.y * turn.x};
}
} // namespace

Vec3 NorbleRenderer::Foot() const { return Object().WorldPosition(); }
Vec3 NorbleRenderer::Inside(float heightShare) const { return Foot() + Up * (jelly.Height() * heightShare); }

void NorbleRenderer::Poke(Vec2 toContact, float strength) { jelly.Poke(toContact, strength); }
void NorbleRenderer::Cheer(float seconds) { happyFor = std::max(happyFor, seconds); }

void NorbleRenderer::OnBump(Vec2 toContact, float impact, bool burst) {
    if (!face) return;
    Poke(toContact, std::min(0.5f * impact, 7.0f));
    jelly.Squash(std::min(0.3f * impact, 4.0f));
    jelly.Lean(-Plane::AtMostUnit(toContact) * std::min(0.25f * impact, 3.0f));
    if (impact > 3) face->Surprise(0.25f + 0.04f * impact);
    flash = std::max(flash, Clamp01(0.05f * impact));
    if (burst) Burst(-toContact, impact);
}

void NorbleRenderer::Burst(Vec2 away, float impact) {
    if (!face) return;
    if (glm::length(away) < 0.01f) away = Random::InCircle();
    away = glm::length(away) < 0.01f ? Vec2(0, 1) : glm::normalize(away);
    const int count = Range(6, 10);
    const float radius = VisualRadius();
    const Vec3 middle = Inside(0.45f);
    for (int drop = 0; drop < count; ++drop) {
        const Vec3 way = Ground::Dir(Turned(away, Range(-80.0f, 80.0f)));
        const float speed = Range(3.0f, 6.5f) * (0.7f + 0.03f * impact), rise = Range(2.5f, 5.0f),
                    size = radius * Range(0.14f, 0.26f), delay = Range(0.3f, 0.55f);
        droplets->Spawn(middle + way * radius * 0.7f, way * speed + Ground::Dir(body->Velocity) * 0.3f + Up * rise,
                        size, delay, 0.38f / static_cast<float>(count));
    }
    face->Surprise(1.1f);
    flash = 0.7f;
    jelly.Squash(5);
    outfit->Pop(3.5f + 0.25f * impact);
}

void NorbleRenderer::Hop(float speed) {
    if (!face || IsAirborne()) return;
    hopSpeed = speed;
    hopHeight = 0.0001f;
    jelly.Squash(2.2f);
    Sfx::PlayAt(SfxId::Jump, Foot(), body->IsPlayer ? 0.75f : 0.4f, 1.08f - 0.14f * Clamp01((speed - 4) / 5));
}

void NorbleRenderer::OnDash(Vec2 direction) {
    if (!face) return;
    FxKit::DashBurst(Foot() + Up * 0.2f, Ground::Dir(direction), style.AccentColor);
    Sfx::PlayAt(SfxId::Dash, Foot(), body->IsPlayer ? 0.9f : 0.5f, Sfx::Vary(70));
    if (body->IsPlayer) ScreenFx::SpeedLines(0.55f, 0.3f);
    const float radius = VisualRadius();
    for (int drop = 0; drop < 3; ++drop) {
        const Vec3 back = Ground::Dir(-Turned(direction, Range(-35.0f, 35.0f)));
        const float speed = Range(1.5f, 3.0f), rise = Range(1.0f, 2.5f), size = radius * Range(0.08f, 0.14f);
        droplets->Spawn(Inside(0.4f) + back * radius * 0.8f, back * speed + Up * rise, size, 0.05f, 0);
    }
    jelly.Bulge(direction, 3);
    jelly.Squash(2.5f);
    outfit->Kick(-1.5f * Ground::Dir(direction));
}

void NorbleRenderer::DropIn(float height) {
    if (!face) return;
    hopSpeed = -3;
    popIn = 0.6f;
    hopHeight = std::max(height, 0.01f);
    face->Surprise(0.6f);
    Place();
}

void NorbleRenderer::Explode() {
    if (!face) return;
    const Vec3 middle = Inside(0.5f);
    for (int drop = 0; drop < ExplosionDrops; ++drop) {
        const Vec3 way = Random::OnSphere();
        const float speed = Range(4.0f, 9.0f), size = Range(0.14f, 0.32f), life = Range(0.7f, 1.2f);
        const Vec3 out(way.x, 0.9f * std::abs(way.y) + 0.25f, way.z);
        FxKit::Drop(middle + out * VisualRadius() * 0.4f, out * speed, size, life,
                    drop % 3 == 0 ? style.BaseColor : style.AccentColor);
    }
    droplets->Clear();
    if (trail) trail->SetEmitting(false);
}

void NorbleRenderer::OnFallStart() {
    if (!face) return;
    splashedAt.reset();
    face->Surprise(2);
    if (trail) trail->SetEmitting(false);
}

void NorbleRenderer::OnFallComplete() {
    if (!face) return;
    if (!splashedAt) Splash();
    droplets->Clear();
}

void NorbleRenderer::Splash() {
    FxKit::Splash(Foot(), SplashStrength, style.AccentColor);
    Sfx::PlayAt(SfxId::Splash, Foot(), body->IsPlayer ? 1.0f : 0.7f, Sfx::Vary(60));
}
