/*
 * Moves a mascot along a vertical line with simple physics and shows the motion through a squash
 * spring, its shadow and its face. Each Update first counts down a planned drop; once none is
 * waiting it moves the body, steps the spring, considers an idle hop and updates the face. Layout
 * comes last and turns the state into scales, positions and tints. A drop and a hop both end in
 * Land, which resets the motion before telling the listener.
 */
#include "game/ui/art/BootMascot.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/ui/CanvasGroup.h"
#include "game/ui/Ui.h"
#include "game/ui/art/MascotFace.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <cmath>

namespace {
// A hop at speed 520 rises 520 * 520 / (2 * 5200) = 26 units and lasts about 0.2 seconds.
constexpr float Gravity = 5200; // layout units per second squared
constexpr float CrouchSeconds = 0.085f;
constexpr Color SilhouetteColor{0.16f, 0.1f, 0.34f, 0.92f};
} // namespace

BootMascot::BootMascot() = default;
// Defined here because the header only declares MascotFace, and destroying the unique_ptr needs
// the complete type.
BootMascot::~BootMascot() = default;

BootMascot& BootMascot::Create(std::string name, RectTransform& parent, MascotKind kind, float size, Vec2 ground) {
    RectTransform& root = Ui::CreateRect(
        std::move(name), parent,
        {.Pivot = {0.5f, 0}, .Position = ground, .Size = {size * BootArt::BodyWidth, size * BootArt::BodyHeight}});
    BootMascot& mascot = root.Object().Add<BootMascot>();
    mascot.root = root;
    mascot.kind = kind;
    mascot.size = size;
    mascot.Tint = BootArt::Tint(kind);
    // Build reads kind and size, so both must be set before it.
    mascot.Build();
    return mascot;
}

BootMascot& BootMascot::Create(std::string name, RectTransform& parent, Sprite* body, Color tint, float size,
                               Vec2 ground) {
    BootMascot& mascot = Create(std::move(name), parent, MascotKind::Blue, size, ground);
    // A null body leaves the blue picture in place but still applies the tint. Kind() reports Blue
    // for these mascots.
    mascot.SetBody(body, tint);
    return mascot;
}

void BootMascot::Build() {
    group = root->Object().Add<CanvasGroup>();
    group->SetCatchesPointers(false);
    group->SetInteractable(false);
    const float wide = 1.08f * size * BootArt::BodyWidth;
    shadow = Ui::CreateImage("Shadow", *root, BootArt::ContactShadow(), Color::White,
                             {.Anchor = {0.5f, 0}, .Position = {0, 0.012f * size}, .Size = {wide, 0.3f * wide}});
    const Vec2 feet{0.5f, BootArt::BodyBottom};
    // With the pivot at the feet, squashing the body keeps it on the ground.
    bodyImage = Ui::CreateImage("Body", *root, BootArt::Mascot(kind), Color::White,
                                {.Anchor = {0.5f, 0}, .Pivot = feet, .Size = Vec2(size)});
    body = bodyImage->Rect();
    face = std::make_unique<MascotFace>(*body, feet, size);
    // Random starts keep several mascots from hopping and swaying in step.
    idleTimer = Random::Range(0.6f, 2.5f);
    swayPhase = Random::Range(0.0f, 10.0f);
    Layout();
}

float BootMascot::Alpha() const { return group->Alpha(); }
void BootMascot::SetAlpha(float alpha) { group->SetAlpha(alpha); }

void BootMascot::SetBody(Sprite* sprite, Color tint) {
    if (sprite) bodyImage->SetSprite(sprite);
    Tint = tint;
}

void BootMascot::SetSilhouette(bool on) {
    silhouette = on;
    bodyImage->SetTint(on ? SilhouetteColor : Color::White);
    face->SetVisible(!on);
    ShowHat();
}

// A silhouette must not be recognised by its hat, even by one put on later.
void BootMascot::ShowHat() {
    if (hat) hat->Object().SetActive(!silhouette && hat->Art());
}

void BootMascot::SetOutfit(const CosmeticLook& outfit) {
    Sprite* worn = CosmeticCatalog::Worn(outfit.Def(CosmeticSlot::Hat));
    if (worn && !hat) {
        hat = Ui::CreateImage("Hat", *body, worn, Color::White, {.Anchor = {0.5f, 0}, .Pivot = {0.5f, 0}});
        hat->Rect().SetAnchors({0, 0}, {1, 0}); // as wide as the body's picture, and twice as high
        hat->Rect().SetOffsets({0, 0}, {0, 2 * size});
    }
    // A null picture is stored too, so that ShowHat sees an empty hat and hides it.
    if (hat) hat->SetSprite(worn);
    ShowHat();
    face->SetOutfit(outfit);
    // A step of zero seconds shows the new eyes and mouth without advancing the timers.
    face->Update(0, velocity, StarEyes);
}

void BootMascot::DropIn(float delay, float fromHeight, float speed) {
    // Counts as airborne during the delay too, so hops are refused while the mascot is still
    // hidden.
    airborne = true;
    height = fromHeight;
    velocity = 0;
    face->OnDrop();
    dropDelay = std::max(delay, 0.0f);
    // The sign of the given speed does not matter: the drop starts downwards.
    dropVelocity = -std::abs(speed);
    SetAlpha(0);
    Layout();
}

void BootMascot::Hop(float strength) {
    if (airborne || pendingHop > 0 || dropDelay >= 0) return;
    pendingHopStrength = strength;
    pendingHop = CrouchSeconds;
    squash.Velocity -= 3.2f;
}

void BootMascot::Happy(float seconds) { face->Happy(seconds); }
void BootMascot::Surprised(float seconds) { face->Surprised(seconds); }
void BootMascot::LookAt(Vec2 direction) { face->LookAt(direction); }
void BootMascot::ClearLook() { face->ClearLook(); }

bool BootMascot::Wait(float dt) {
    if (dropDelay < 0) return false;
    dropDelay -= dt;
    if (dropDelay >= 0) return true;
    velocity = dropVelocity;
    SetAlpha(1);
    return false;
}

void BootMascot::Fly(float dt) {
    // The countdown runs just while a hop is pending, so crossing zero triggers one take-off.
    if (pendingHop > 0 && (pendingHop -= dt) <= 0) {
        airborne = true;
        velocity = pendingHopStrength;
        squash.Velocity += 4;
    }
    if (!airborne) return;
    velocity -= Gravity * dt;
    height += velocity * dt;
    if (velocity < 0 && height <= 0) Land();
}

void BootMascot::Land() {
    const float speed = -velocity;
    airborne = false;
    height = velocity = 0;
    // A body stretched by the fall starts its squash from normal height at most, so the impact
    // shows at once.
    squash.Value = std::min(squash.Value, 1.0f);
    // Speed 520 gives a kick of 2.86; the limits apply below about 273 and above about 1636.
    squash.Velocity -= Clamp(0.0055f * speed, 1.5f, 9);
    face->OnLanding();
    // Works on a copy, so the callback may replace Landed while it runs. All state is settled
    // before the call and none is touched after it.
    if (const auto landed = Landed) landed(*this, speed); // the callback may start another drop
}

void BootMascot::HopByItself(float dt) {
    // The order of the tests matters: the timer runs down just while the mascot may hop.
    if (!IdleHops || !IsGrounded() || dropDelay >= 0 || (idleTimer -= dt) > 0) return;
    idleTimer = Random::Range(1.4f, 3.6f);
    Hop(IdleHopStrength * Random::Range(0.75f, 1.15f));
}

void BootMascot::Update() {
    const float dt = UiFx::FrameTime();
    if (!Wait(dt)) {
        Fly(dt);
        if (!root) return; // the Landed callback may have destroyed the mascot
        squash.Step(airborne ? 1 + std::min(0.00011f * std::abs(velocity), 0.22f) : 1, 300, 8.5f, dt);
        HopByItself(dt);
        face->Update(dt, velocity, StarEyes);
    }
    Layout();
}

void BootMascot::Layout() {
    const float sway = 0.012f * static_cast<float>(std::sin(2.1 * Clock::UnscaledTime() + swayPhase));
    // The lower limit keeps the root positive and the body visible. Width makes up for height: at
    // 0.64 high the body is 1.25 wide.
    const float high = std::max(squash.Value + sway, 0.45f), wide = 1 / std::sqrt(high);
    body->SetScale({wide, high});
    body->SetPosition({0, Lift()});
    // Reaches 1 at a height of 1.2 sizes, where the shadow has shrunk by 45% and kept 35% of its
    // opacity.
    const float away = Clamp01(height / (1.2f * size));
    shadow->Rect().SetScale(((wide - 1) * 0.6f + 1) * (1 - 0.45f * away));
    shadow->SetTint({1, 1, 1, dropDelay >= 0 ? 0 : 1 - 0.65f * away});
}
