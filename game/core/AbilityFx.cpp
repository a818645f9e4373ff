#include "game/core/AbilityFx.h"

#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AbilityZone.h"
#include "game/core/AbilityZoneView.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleAbilityView.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RingEffect.h"

#include <cmath>
#include <fmt/format.h>

Event<NorbleBody&, AbilityKind> AbilityFx::Activated;

namespace {
const Statics::Entry reset{&AbilityFx::ResetStatics};

constexpr const char* KindNames[] = {"BounceWave", "BlackHole", "IronBody", "PearlShield",
                                     "Meteor",     "GoldRush",  "WaterJet", "InkPool"};
constexpr Color PinkPearl(1, 0.8f, 1), TealPearl(0.7f, 1, 1);
constexpr Color WaterDrop(0.7f, 0.92f, 1);

using Random::InSphere;
using Random::Range;

// A random direction turned upward.
Vec3 Lifted(Vec3 way, float rise) { return Normalized(Vec3(way.x, std::abs(way.y) + rise, way.z)); }

void Ring(Vec3 place, float from, float to, float thickness, float life, Color color, int dots) {
    RingEffect::Spawn(place, from, to, thickness, life, color, dots, SortOrder::Effects);
}

// The place, direction and colour of an ability's effect.
struct Place {
    Place(const NorbleBody& body, Vec2 aim)
        : Ground(Ground::ToWorld(body.Position, 0.05f)),
          Center(AbilityFx::Center(body, 0.45f)),
          Aim(Ground::Dir(aim)),
          Accent(body.Visual->Style().AccentColor),
          Radius(body.Radius) {}

    Vec3 Ground, Center, Aim;
    Color Accent;
    float Radius; // radius of the body that the effect belongs to
};

void BounceWave(const Place& at, float reach) {
    Ring(at.Ground, 0.8f * at.Radius, reach + 0.4f, 0.42f, 0.45f, AbilityFx::Glow(at.Accent, 1.25f, 0.9f), 10);
    Ring(at.Ground + Up * 0.02f, 0.6f * at.Radius, 0.8f * reach, 0.18f, 0.32f, Color::White.WithAlpha(0.85f), 0);
    constexpr int Drops = 18;
    for (int drop = 0; drop < Drops; ++drop) {
        const float turn = Tau * static_cast<float>(drop) / Drops + Range(-0.1f, 0.1f);
        const Vec3 way(std::cos(turn), 0, std::sin(turn));
        const float out = Range(4.0f, 7.0f), rise = Range(1.5f, 3.5f), size = Range(0.12f, 0.22f),
                    life = Range(0.4f, 0.7f);
        FxKit::Drop(at.Center + way * 0.6f * at.Radius, way * out + Up * rise, size, life,
                    FxKit::Vary(at.Accent, 0.1f).WithAlpha(1));
    }
}

void BlackHole(const Place& at) {
    for (int spark = 0; spark < 10; ++spark) {
        const float ahead = Range(0.4f, 1.4f), speed = Range(3.0f, 7.0f);
        const Vec3 stray = InSphere();
        const float size = Range(0.25f, 0.45f), life = Range(0.25f, 0.4f);
        FxKit::Spark(at.Center + at.Aim * ahead, at.Aim * speed + stray, size, life,
                     AbilityFx::Glow(at.Accent, 1.4f, 1));
    }
}

// Emits sparks in all directions. Speeds, sizes and lifetimes are ranges.
void Glitter(Vec3 center, int count, float rise, Vec2 speeds, Vec2 sizes, Vec2 lives, Color color) {
    for (int spark = 0; spark < count; ++spark) {
        const Vec3 way = Lifted(InSphere(), rise);
        const float speed = Range(speeds.x, speeds.y), size = Range(sizes.x, sizes.y), life = Range(lives.x, lives.y);
        FxKit::Spark(center, way * speed, size, life, color);
    }
}

void PearlShield(const Place& at) {
    const float shell = 1.3f * NorbleRenderer::VisualScale * at.Radius;
    for (int spark = 0; spark < 14; ++spark) {
        const Vec3 way = Random::OnSphere(), out(way.x, std::abs(way.y), way.z);
        const float size = Range(0.2f, 0.4f), life = Range(0.4f, 0.7f);
        const Color color = Lerp(PinkPearl, TealPearl, Random::Value());
        FxKit::Spark(at.Center + out * shell, out * 0.6f, size, life, AbilityFx::Glow(color, 1.6f, 1.6f));
    }
}

// Shows sparks that fly into the body while a meteor charges.
void MeteorCharge(const Place& at) {
    constexpr float Time = NorbleAbility::MeteorCharge;
    for (int spark = 0; spark < 16; ++spark) {
        const Vec3 way = Random::OnSphere();
        const float far = Range(1.4f, 2.2f), size = Range(0.25f, 0.45f);
        const Vec3 start = at.Center + far * Vec3(way.x, 0.6f * std::abs(way.y), way.z);
        FxKit::Spark(start, (at.Center - start) / Time, size, Time, {2.4f, 1.2f, 0.3f});
    }
    Ring(at.Ground, 2.4f * at.Radius, 0.9f * at.Radius, 0.22f, Time, {1.6f, 0.8f, 0.16f, 0.9f}, 0);
}

void WaterJet(const Place& at) {
    for (int drop = 0; drop < 16; ++drop) {
        const float back = Range(1.0f, 4.0f);
        const Vec3 stray = InSphere();
        const float rise = Range(1.5f, 4.0f), size = Range(0.1f, 0.22f), life = Range(0.4f, 0.75f);
        FxKit::Drop(at.Center - at.Aim * 0.4f, 1.5f * stray - at.Aim * back + Up * rise, size, life,
                    FxKit::Vary(WaterDrop, 0.1f));
    }
    FxKit::Puff(at.Center - 0.6f * at.Aim, Up * 0.4f - at.Aim, 1.1f, 0.45f, Color::White.WithAlpha(0.7f));
}

void InkPool(const Place& at) {
    for (int drop = 0; drop < 16; ++drop) {
        const float turn = Random::Value() * Tau, out = Range(2.0f, 5.0f), rise = Range(2.5f, 5.0f),
                    size = Range(0.12f, 0.26f), life = Range(0.45f, 0.8f);
        FxKit::Drop(at.Center, {out * std::cos(turn), rise, out * std::sin(turn)}, size, life,
                    AbilityFx::Ink(at.Accent));
    }
}

void ShowActivation(NorbleBody& body, const NorbleAbility& ability) {
    NorbleRenderer& look = *body.Visual;
    const Vec2 aim = ability.AimDirection();
    const Place at(body, aim);
    switch (ability.Kind) {
    case AbilityKind::BounceWave:
        BounceWave(at, ability.Stats().AbilityRadius);
        look.Hop(5.5f);
        look.Cheer(0.5f);
        break;
    case AbilityKind::BlackHole:
        BlackHole(at);
        look.Poke(-aim, 2);
        break;
    case AbilityKind::IronBody:
        Ring(at.Ground, 0.9f * at.Radius, 2.4f * at.Radius, 0.3f, 0.35f, {0.8f, 0.88f, 1, 0.9f}, 8);
        Glitter(at.Center, 12, 0.4f, {3, 6}, {0.2f, 0.4f}, {0.2f, 0.35f}, {1.6f, 1.7f, 2});
        look.OnBump({0, -1}, 6, false);
        break;
    case AbilityKind::PearlShield:
        PearlShield(at);
        break;
    case AbilityKind::Meteor:
        MeteorCharge(at);
        look.OnBump(-aim, 5, false);
        break;
    case AbilityKind::GoldRush:
        Ring(at.Ground, 0.7f * at.Radius, 2.6f * at.Radius, 0.34f, 0.4f, {1.5f, 1.2f, 0.375f, 0.95f}, 12);
        Glitter(at.Center, 16, 0.3f, {2, 5}, {0.25f, 0.5f}, {0.3f, 0.55f}, {2.2f, 1.7f, 0.6f});
        look.Cheer(ability.Stats().AbilityDuration);
        break;
    case AbilityKind::WaterJet:
        WaterJet(at);
        break;
    case AbilityKind::InkPool:
        InkPool(at);
        look.Hop(4);
        break;
    }
}
} // namespace

Vec3 AbilityFx::Center(const NorbleBody& body, float heightShare) {
    const float height = body.Visual ? body.Visual->CurrentHeight() : 0;
    return Ground::ToWorld(body.Position, height * heightShare * body.Object().Scale().y);
}

Color AbilityFx::Glow(Color color, float intensity, float alpha) {
    return {color.R * intensity, color.G * intensity, color.B * intensity, alpha};
}

Color AbilityFx::Ink(Color accent) {
    return {0.35f * accent.R + 0.03f, 0.35f * accent.G + 0.02f, 0.35f * accent.B + 0.06f};
}

void AbilityFx::OnActivate(NorbleBody& body, NorbleAbility& ability) {
    if (body.Visual) ShowActivation(body, ability);
    Activated(body, ability.Kind);
}

void AbilityFx::MeteorLaunch(NorbleBody& body) {
    if (body.Visual) {
        const Place at(body, body.Ability ? body.Ability->AimDirection() : body.Facing);
        FxKit::DashBurst(at.Center, at.Aim, {1, 0.55f, 0.1f});
        Ring(at.Ground, 0.7f * at.Radius, 2.4f * at.Radius, 0.32f, 0.3f, {1.6f, 0.8f, 0.16f, 0.9f}, 0);
        for (int spark = 0; spark < 12; ++spark) {
            const float speed = Range(2.0f, 5.0f);
            const Vec3 stray = InSphere();
            const float size = Range(0.25f, 0.5f), life = Range(0.25f, 0.45f);
            FxKit::Spark(at.Center - 0.3f * at.Aim, 2.0f * stray - at.Aim * speed + Up, size, life, {2.2f, 1.1f, 0.3f});
        }
    }
    Activated(body, AbilityKind::Meteor);
}

void AbilityFx::OnHit(NorbleBody& hitter, bool wasMeteor, Vec3 contact) {
    if (!hitter.Ability || !hitter.Visual) return;
    const Vec3 floor(contact.x, 0.06f, contact.z);
    if (hitter.Ability->Rushing()) {
        for (int drop = 0; drop < 12; ++drop) {
            const Vec3 way = Lifted(InSphere(), 0.6f);
            const float speed = Range(3.0f, 6.0f), size = Range(0.14f, 0.24f), life = Range(0.5f, 0.8f);
            FxKit::Drop(contact, way * speed, size, life, {1, 0.82f, 0.25f});
        }
        Ring(floor, 0.3f, 2, 0.3f, 0.35f, {1.6f, 1.36f, 0.48f, 0.9f}, 8);
    } else if (wasMeteor) {
        Ring(floor, 0.3f, 2.8f, 0.4f, 0.45f, {1.8f, 0.81f, 0.144f, 0.95f}, 10);
        for (int spark = 0; spark < 22; ++spark) {
            const Vec3 way = Lifted(InSphere(), 0.2f);
            const float speed = Range(3.0f, 8.0f), size = Range(0.25f, 0.55f), life = Range(0.3f, 0.6f);
            FxKit::Spark(contact, way * speed, size, life,
                         spark % 3 == 0 ? Color(2.4f, 2, 0.9f) : Color(2.2f, 0.8f, 0.2f));
        }
        FxKit::Puff(contact, Up, 1.6f, 0.5f, {0.4f, 0.32f, 0.3f, 0.6f});
    }
}

void AbilityFx::ShieldPop(NorbleBody& holder, NorbleBody* attacker) {
    if (!holder.Visual) return;
    const Vec3 center = Center(holder, 0.5f);
    const float shell = 1.3f * holder.Visual->VisualRadius();
    for (int drop = 0; drop < 22; ++drop) {
        const Vec3 way = Random::OnSphere();
        const float share = Random::Value(), speed = Range(2.0f, 4.5f), size = Range(0.08f, 0.16f),
                    life = Range(0.35f, 0.6f);
        const Vec3 out(way.x, 0.8f * std::abs(way.y) + 0.1f, way.z);
        FxKit::Drop(center + shell * out, speed * out, size, life, Lerp({1, 0.75f, 0.95f}, TealPearl, share));
    }
    Ring(Ground::ToWorld(holder.Position, 0.05f), 0.8f * shell, 2.2f * shell, 0.25f, 0.35f, {1, 0.92f, 1, 0.9f}, 8);
    if (attacker && attacker->Visual) attacker->Visual->OnBump(holder.Position - attacker->Position, 9, false);
    if (auto* view = holder.Object().Get<NorbleAbilityView>()) view->PopBubble();
}

void AbilityFx::SpawnZone(AbilityZone& zone) {
    SceneObject* parent = zone.Owner ? zone.Owner->Object().Parent() : nullptr;
    const char* kind = KindNames[static_cast<std::size_t>(zone.Kind)];
    SceneObject::Create(fmt::format("FX_Zone_{}", kind), parent).Add<AbilityZoneView>().Init(zone);
}

void AbilityFx::ResetStatics() { Activated.Clear(); }
