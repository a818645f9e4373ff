// The lobby's camera: its position, and where the player's creature appears on the screen.
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/look/NorbleRenderer.h"
#include "game/menu/LobbyStage.h"
#include "game/scene/CameraRig.h"
#include "game/scene/Ground.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Slope = 0.2679492f; // tangent of half the field of view
constexpr float SpinPerPixel = 0.35f;
constexpr float TapReach = 1.35f;      // a tap hits the hero within this many times its radius
constexpr float WideHero = 2.6352f;    // width of the hero with the brim of its hat, in world units
constexpr float WideHeroShare = 0.72f; // fraction of the free width that the hero fills
constexpr float GuestShare = 0.83f;    // guests stay inside this fraction of the picture's width, between the buttons
constexpr float LeastBand = 0.2f;      // the part of the screen without controls counts as at least this fraction of it

// Height of a point on the screen, from 0 (bottom) to 1. The point is relative to the camera.
float ViewY(Vec3 local) { return local.y * 0.5f / (std::max(local.z, 0.05f) * Slope) + 0.5f; }

struct Span {
    float Height; // distance between two points on the screen, as a fraction of its height
    Vec3 Aim;     // point at which the camera must look to centre them
};

// How much of the screen's height lies between two points at this camera distance, and the camera target that centres
// them at the height `middle`.
Span HomeSpan(Vec3 low, Vec3 high, float distance, float middle) {
    const Quat turn = Euler(LobbyStage::HomePitch, 0, 0), back = glm::conjugate(turn);
    const Vec3 ahead = turn * Forward;
    Span span{0, {low.x, low.y + 1.5f, (low.z + high.z) * 0.5f}};
    for (int pass = 0; pass < 6; ++pass) {
        const Vec3 eye = span.Aim - ahead * distance;
        const float bottom = ViewY(back * (low - eye)), top = ViewY(back * (high - eye));
        span.Height = top - bottom;
        span.Aim.y += ((bottom + top) * 0.5f - middle) * 2 * distance * Slope / ahead.z;
    }
    return span;
}

// The direction of the camera's view on the home screen.
Vec3 HomeAhead() { return Euler(LobbyStage::HomePitch, 0, 0) * Forward; }

// True if both edges of the screen area for the hero have moved too little to notice.
bool IsSame(float a, float b, float c, float d) { return std::abs(a - b) < 0.002f && std::abs(c - d) < 0.002f; }
} // namespace

Camera* LobbyStage::Cam() const { return rig ? Camera::Main() : nullptr; }

void LobbyStage::SetShot(LobbyShot newShot, bool instant) {
    shot = newShot;
    pushIn = 0;
    ApplyShot(instant);
}

void LobbyStage::SetHomeBand(float bottom, float top) {
    if (IsSame(bottom, homeBottom, top, homeTop)) return;
    homeBottom = bottom;
    homeTop = top;
    if (shot == LobbyShot::Home) ApplyShot(false);
}

void LobbyStage::SetFocusArea(float left, float right) {
    if (IsSame(left, focusLeft, right, focusRight)) return;
    focusLeft = left;
    focusRight = right;
    if (shot == LobbyShot::Wardrobe) ApplyShot(false);
}

void LobbyStage::ApplyShot(bool instant) {
    if (!rig) return;
    const Vec3 stand = Ground::ToWorld(HeroSpot);
    const auto film = [&](Vec3 aim, float distance, float pitch, float sharpness) {
        rig->Shot(aim, distance, pitch, 0, HomeFov, instant, sharpness);
    };
    switch (shot) {
    case LobbyShot::Home: {
        Vec3 aim;
        const float distance = HomeFraming(stand, aim);
        homeEye = aim - HomeAhead() * distance;
        return film(aim, distance, HomePitch, 2.8f);
    }
    case LobbyShot::Wardrobe: {
        const float aspect = Cam() && Camera::Aspect() > 0.1f ? Camera::Aspect() : 16.0f / 9;
        const float free = std::max(focusRight - focusLeft, LeastBand);
        const float distance = Clamp(WideHero / (aspect * 2 * WideHeroShare * free * Slope), 8.6f, 14);
        const float aside = aspect * (1 - focusLeft - focusRight) * distance * Slope;
        return film({stand.x + aside, 1.25f, stand.z}, distance, 16, 3.2f);
    }
    case LobbyShot::Page:
        return film({stand.x, 1.6f, stand.z + 2}, 12, 26, 2.6f);
    case LobbyShot::Matchmaking:
        return film({stand.x, 0.55f - 0.1f * pushIn, stand.z}, 9.6f - 1.1f * pushIn, 18, 1.8f);
    }
}

// Moves the camera as close as possible while the hero fits the free band, from its feet to the tip of its hat.
float LobbyStage::HomeFraming(Vec3 heroWorld, Vec3& aim) const {
    constexpr float Spare = 0.2f; // space kept free above the hat
    float front = -0.85f, top = 2;
    if (const NorbleRenderer* look = HeroLook()) {
        front = -0.85f * HeroScale * look->VisualRadius();
        top = HeroScale * (look->HatHeight() + look->CurrentHeight() / std::max(look->HeightSquash(), 0.5f)) + Spare;
    }
    const Vec3 low = heroWorld + Forward * front, high = heroWorld + Up * top;
    const float middle = (homeBottom + homeTop) * 0.5f, band = std::max(homeTop - homeBottom, LeastBand);
    const auto look = [&](float distance) {
        const Span span = HomeSpan(low, high, distance, middle);
        aim = span.Aim;
        return span.Height;
    };
    if (look(HomeMinDistance) <= band) return HomeMinDistance;
    float near = HomeMinDistance, far = HomeMaxDistance;
    for (int step = 0; step < 18; ++step) {
        const float distance = (near + far) * 0.5f;
        (look(distance) > band ? near : far) = distance;
    }
    look(far);
    return far;
}

float LobbyStage::HomeReach(const NorbleBody& guest) const {
    const float away = glm::dot(Ground::ToWorld(guest.Position) - homeEye, HomeAhead());
    const float radius = guest.Visual ? guest.Visual->VisualRadius() : 1;
    return away * Slope * Camera::Aspect() * GuestShare - radius;
}

void LobbyStage::StepAside(NorbleBody& guest, float dt) const {
    constexpr float Room = 2.6f, Speed = 4; // distance from the line behind the hero, and how fast a guest leaves it
    const Vec3 eye = Cam()->Object().WorldPosition();
    const Vec2 ahead = Normalized(HeroSpot - Ground::ToPlane(eye)), right(ahead.y, -ahead.x);
    const Vec2 off = guest.Position - HeroSpot;
    const float aside = glm::dot(off, right);
    if (glm::dot(off, ahead) <= 0 || std::abs(aside) >= Room) return;
    guest.Position += right * std::copysign(std::min(Room - std::abs(aside), Speed * dt), aside);
}

Vec2 LobbyStage::HeroScreenPoint(float& radiusPixels) const {
    radiusPixels = 0;
    const Camera* camera = Cam();
    const NorbleRenderer* look = HeroLook();
    if (!camera || !look) return Vec2(0.0f);
    const Vec3 middle = hero->Object().WorldPosition() + Up * (HeroScale * look->CurrentHeight() * 0.5f);
    const Vec3 aside = camera->Object().WorldRotation() * Right * (HeroScale * look->VisualRadius());
    const Vec3 point = camera->ToScreen(middle);
    radiusPixels = std::abs(camera->ToScreen(middle + aside).x - point.x);
    return Vec2(point);
}

Vec2 LobbyStage::HeroTagScreenPoint() const {
    const Camera* camera = Cam();
    const NorbleRenderer* look = HeroLook();
    if (!camera || !look || !look->VisualRoot()) return Vec2(0.0f);
    const Vec3 top = look->TopLocal() + Up * (look->HatHeight() + 0.08f);
    return Vec2(camera->ToScreen(Vec3(look->VisualRoot()->WorldMatrix() * Vec4(top, 1))));
}

void LobbyStage::OnTap(Vec2 point) {
    NorbleRenderer* look = HeroLook();
    if (!look) return;
    float radius = 0;
    const Vec2 center = HeroScreenPoint(radius), way = point - center;
    if (glm::length(way) > TapReach * radius) return LookToward(point, center);
    // Pokes the hero from the front, wherever on the body the player taps.
    const Vec2 contact =
        Plane::LengthSquared(way) > 1 ? glm::normalize(Vec2(way.x, -10 - std::abs(way.y))) : Vec2(0, -1);
    look->Poke(contact, 6);
    look->OnBump(contact, 5, false);
    look->Hop(Random::Range(6.0f, 8.5f));
    look->Cheer(1.2f);
    Haptics::Selection();
    Sfx::Play(SfxId::HeroTap, 0.9f, Sfx::Vary(90));
}

void LobbyStage::LookToward(Vec2 point, Vec2 center) {
    const float reach = std::max(0.35f * static_cast<float>(Display::Height()), 1.0f);
    const Vec2 way = (point - center) / reach;
    HeroLook()->LookOverride = Plane::AtMostUnit({way.x, way.y * 0.6f});
    lookTimer = 1.6f;
}

void LobbyStage::OnDrag(float delta) {
    dragging = true;
    spin += SpinPerPixel * delta;
    spinVelocity = SpinPerPixel * delta / std::max(Clock::UnscaledDelta(), 0.001f);
}
