// The part of NorbleRenderer that animates the creature every frame.
#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/diagnostics/Performance.h"
#include "game/look/NorbleDroplets.h"
#include "game/look/NorbleFace.h"
#include "game/look/NorbleOutfit.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/Ground.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/effects/UiAnim.h"

namespace {
constexpr float LongestStep = 1 / 30.0f; // in seconds; in slow frames, longer steps would tear the jelly
constexpr float PopInSpeed = 2.2f, PopOvershoot = 1.70158f;
constexpr float LeastVolume = 0.45f, VolumeSpeed = 1.2f, FlashFade = 5; // VolumeSpeed and FlashFade are per second
constexpr float HopGravity = 26;
constexpr float TrailSpeed = 2.6f; // squared speed from which the trail appears, in multiples of the squared top speed
constexpr float SinkAcceleration = 8, SplashDepth = 0.45f, ShrinkSpeed = 3;
constexpr float TipSpeed = 140, MaxTip = 75; // how fast and how far a falling body tips over, in degrees

using Plane::LengthSquared;

const PropertyId FlashId("_Flash");

void Show(const Ref<SceneObject>& object, bool on) {
    if (object) object->SetActive(on);
}
} // namespace

float NorbleRenderer::VisualRadius() const { return body ? body->Radius * VisualScale : 0; }
bool NorbleRenderer::IsHappy() const { return (body && body->Celebrating) || happyFor > 0; }
bool NorbleRenderer::IsFalling() const { return body && body->State == NorbleState::Falling; }

Vec3 NorbleRenderer::TopLocal() const {
    const Vec2 top = jelly.Center() + jelly.LeanNow();
    return {top.x, jelly.Height(), top.y};
}

void NorbleRenderer::LateUpdate() {
    const float dt = std::min(Clock::Delta(), LongestStep);
    if (!face || !body || dt <= 0) return;
    clock += dt;
    droplets->Tick(dt, Inside(0.35f), volume * VisualRadius());
    volume = MoveToward(volume, Clamp(1 - droplets->OutstandingVolume(), LeastVolume, 1), VolumeSpeed * dt);
    flash = MoveToward(flash, 0, FlashFade * dt);
    popIn = std::min(popIn + PopInSpeed * dt, 1.0f);
    if (arrowFor > 0) arrowFor -= dt;
    if (happyFor > 0) happyFor -= dt;

    SimulateHop(dt);
    SimulateJelly(dt);
    // On slow devices, each of the other creatures updates its shape only every second frame.
    if (body->IsPlayer || !Performance::HalfRateSoftBody() || (Clock::Frame() + number) % 2 == 0) UploadShape();
    Place();

    const float ghost = body->GhostTimer > 0 ? 0.25f + 0.25f * std::sin(22 * clock) : 0;
    bodyMaterial->Set(FlashId, std::max(flash, ghost));
    Sort();
    face->Tick(dt, *this, ComputeLook());
    outfit->Tick(dt, *this, *face);
    if (trail)
        trail->SetEmitting(
            body->Collides()
            && (body->IsDashing() || LengthSquared(body->Velocity) > TrailSpeed * body->MaxSpeed * body->MaxSpeed));
}

void NorbleRenderer::SimulateHop(float dt) {
    if (!IsAirborne()) return;
    hopSpeed -= HopGravity * dt;
    hopHeight += hopSpeed * dt;
    if (hopHeight > 0) return;
    const float impact = -hopSpeed;
    hopHeight = hopSpeed = 0;
    jelly.Squash(Clamp(0.55f * impact, 1, 6));
    jelly.Spread(0.25f * impact);
    outfit->Kick(-Up * std::min(0.35f * impact, 4.0f));
    Sfx::PlayAt(SfxId::Land, Foot(), Clamp01(0.35f + 0.07f * impact) * (body->IsPlayer ? 0.8f : 0.4f));
}

void NorbleRenderer::SimulateJelly(float dt) {
    jelly.Simulate({.Radius = VisualRadius(),
                    .Velocity = body->Velocity,
                    .Facing = body->Facing,
                    .IsThin = body->IsThin(),
                    .IsDashing = body->IsDashing(),
                    .IsCelebrating = body->Celebrating,
                    .EdgeNoise = style.EdgeNoise},
                   volume, clock, phase, dt);
}

// The creature tips over the edge, sinks, splashes once, and disappears soon after.
NorbleRenderer::Pose NorbleRenderer::FallingPose() {
    Pose pose;
    const float time = body->FallTime;
    Vec2 way(0, -1);
    if (LengthSquared(body->Velocity) > 0.01f)
        way = glm::normalize(body->Velocity);
    else if (LengthSquared(body->Position) > 0.01f)
        way = glm::normalize(body->Position);
    pose.Turn = glm::angleAxis(Radians(std::min(TipSpeed * time, MaxTip)), glm::cross(Up, Ground::Dir(way)));
    pose.Sink = -SinkAcceleration * time * time;
    if (pose.Sink <= -SplashDepth && !splashedAt) {
        splashedAt = time;
        Splash();
    }
    if (splashedAt) pose.Size = Clamp01(1 - ShrinkSpeed * (time - *splashedAt));
    return pose;
}

void NorbleRenderer::Place() {
    Pose pose = IsFalling() ? FallingPose() : Pose{};
    pose.Size *= UiAnim::EaseOutBack(popIn, PopOvershoot);
    pose.Rise = hopHeight;
    if (body->Celebrating) {
        pose.Rise += 0.5f * std::abs(std::sin(4.5f * clock));
        pose.Stretch = 1 + 0.1f * std::sin(9 * clock);
    } else if (hopHeight > 0) {
        pose.Stretch = 1 + std::min(0.018f * std::abs(hopSpeed), 0.16f);
    }
    const float girth = pose.Size / std::sqrt(pose.Stretch);
    root->SetPosition({0, pose.Sink + pose.Rise, 0});
    root->SetRotation(pose.Turn);
    root->SetScale({girth, pose.Size * pose.Stretch, girth});
    PlaceOnGround(pose);
    PlaceArrow(pose.Rise);
}

void NorbleRenderer::PlaceOnGround(const Pose& pose) {
    const bool isFalling = IsFalling();
    const float radius = VisualRadius();
    const auto lay = [&](const Ref<SceneObject>& object, Vec2 place, float height, float size, float turn) {
        object->SetPosition(Ground::ToWorld(place, height));
        object->SetRotation(Ground::Flat() * glm::angleAxis(Radians(turn), Forward));
        object->SetScale({size, size, 1});
    };
    Show(shadow, !isFalling);
    if (shadow)
        lay(shadow, jelly.Center() + radius * Vec2(0.1f, 0.04f), 0.02f,
            std::max(1 - 0.5f * pose.Rise, 0.35f) * pose.Size * volume * radius * 2.5f, 0);
    Show(marker, !isFalling);
    if (marker) lay(marker, jelly.Center(), 0.03f, pose.Size * radius * (1 + 0.04f * std::sin(3 * clock)), 25 * clock);
    Show(teamRing, hasTeam && body->Collides());
    if (teamRing) lay(teamRing, jelly.Center(), 0.025f, pose.Size * radius * 1.08f, 0);
}

void NorbleRenderer::PlaceArrow(float rise) {
    const bool isShown = !IsFalling() && arrowFor > 0 && !body->Celebrating; // winners have a crown there
    Show(arrow, isShown);
    if (!arrow || !isShown) return;
    arrow->SetPosition({0, rise + jelly.Height() + 0.75f + 0.08f * std::sin(6 * clock), 0});
    if (const Camera* camera = Camera::Main())
        arrow->SetRotation(glm::conjugate(Object().WorldRotation()) * camera->Object().WorldRotation());
    arrow->SetScale(1.2f);
}

void NorbleRenderer::Sort() {
    const int order = SortOrder::ForY(body->Position.y);
    bodyRenderer->SortingOrder = order;
    face->SetSortingOrder(order + 2);
    droplets->SetSortingOrder(order + 1);
    if (trail) trail->SortingOrder = order - 1;
}

Vec2 NorbleRenderer::ComputeLook() const {
    if (IsFalling()) return Vec2(0.0f);
    if (LookOverride) return Plane::AtMostUnit(*LookOverride);
    if (body->Celebrating) return {0, 0.15f};
    if (LengthSquared(body->MoveInput) > 0.01f) return Plane::AtMostUnit(body->MoveInput);
    if (const float speed = glm::length(body->Velocity); speed > 0.5f)
        return body->Velocity / speed * Clamp01(speed / std::max(body->MaxSpeed, 0.1f));
    return body->Facing * 0.35f;
}
