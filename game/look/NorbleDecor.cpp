/*
 * Updates a creature's level decorations and animates them. Apply finds or adds the component,
 * links it to the renderer and passes the level to Set, which switches the star eyes and the aura.
 * LateUpdate then advances one clock for the aura and two countdowns for the sparks, which appear
 * while the body is active.
 */
#include "game/look/NorbleDecor.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/AbilityTextures.h"
#include "game/look/NorbleRenderer.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RenderKit.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float LongestStep = 0.05f; // longest animation step, in seconds
constexpr int AuraOrder = SortOrder::Marker - 1;

using Random::Range;

// Mixes a colour with white, then brightens it.
Color Glowing(Color color, float pale, float strength) {
    // The result can exceed 1: 0.5 with a paleness of 0.4 and a strength of 1.8 becomes 0.7 * 1.8
    // = 1.26.
    const auto channel = [=](float value) { return (value + (1 - value) * pale) * strength; };
    return {channel(color.R), channel(color.G), channel(color.B)};
}
} // namespace

// Defined here because the header only declares Material, and unique_ptr needs the full type to
// delete it.
NorbleDecor::NorbleDecor() = default;
NorbleDecor::~NorbleDecor() = default;

NorbleDecor& NorbleDecor::Apply(NorbleRenderer& visual, int level, Color accent) {
    NorbleDecor& decor = visual.Object().GetOrAdd<NorbleDecor>();
    // Must be set before Set, which passes the star eyes on to it.
    decor.visual = visual;
    decor.Set(level, accent);
    return decor;
}

void NorbleDecor::Set(int newLevel, Color newAccent) {
    level = newLevel;
    accent = newAccent;
    if (visual) visual->SetStarEyes(NorbleClasses::HasStarEyes(level));
    const bool hasAura = NorbleClasses::HasAura(level);
    // The aura is created when a level first needs it and is afterwards just switched on or off.
    // This object owns its material.
    if (hasAura && !aura) {
        auraLook = RenderKit::CreateUnlit(Ref<Texture>(AbilityTextures::Aura()), Color::White);
        aura = RenderKit::CreateGroundQuad("Aura", &Object(), auraLook.get(), AuraOrder).Object();
        aura->SetPosition({0, 0.035f, 0});
    }
    if (aura) aura->SetActive(hasAura);
}

void NorbleDecor::LateUpdate() {
    if (!visual || !visual->Body()) return;
    // The limit keeps the animation from jumping after a long frame.
    const float dt = std::min(Clock::Delta(), LongestStep);
    clock += dt;
    const bool isActive = visual->Body()->State == NorbleState::Active;
    // Runs for inactive bodies too, since that is what fades the ring to zero alpha.
    if (aura && aura->IsSwitchedOn()) ShowAura(isActive);
    if (!isActive || !FxKit::Ready()) return;
    // Sparks are placed in the world, so they need the object's scale. The aura is a child and
    // inherits it.
    const float size = Object().Scale().x;
    if (NorbleClasses::HasAura(level)) RaiseMotes(dt, size);
    if (NorbleClasses::HasGlow(level)) Twinkle(dt, size);
}

void NorbleDecor::ShowAura(bool isActive) {
    // The ring pulses by 4%: a radius of 0.5 gives a size between 1.49 and 1.61.
    const float size = visual->VisualRadius() * 3.1f * (1 + 0.04f * std::sin(3 * clock));
    aura->SetScale({size, size, 1});
    aura->SetRotation(Ground::Flat() * glm::angleAxis(Radians(40 * clock), Forward));
    const auto channel = [](float value) { return 1.7f * value + 0.15f; };
    // While active, the alpha swings between 0.5 and 1.
    auraLook->Set(Material::ColorId, Color(channel(accent.R), channel(accent.G), channel(accent.B),
                                           isActive ? 0.75f + 0.25f * std::sin(2.4f * clock) : 0));
}

void NorbleDecor::RaiseMotes(float dt, float size) {
    // Releases at most one spark per frame, about six per second.
    if ((untilMote -= dt) > 0) return;
    untilMote = 0.16f;
    const float turn = Range(0.0f, Tau), out = 1.35f * visual->VisualRadius() * size;
    const float rise = Range(0.8f, 1.6f), width = Range(0.12f, 0.22f), life = Range(0.7f, 1.1f);
    FxKit::Spark(Object().WorldPosition() + Vec3(std::cos(turn), 0.1f, std::sin(turn)) * out, Up * rise, width, life,
                 Glowing(accent, 0.4f, 1.8f));
}

void NorbleDecor::Twinkle(float dt, float size) {
    if ((untilTwinkle -= dt) > 0) return;
    untilTwinkle = Range(0.35f, 0.8f);
    // These latitudes keep twinkles off the foot and the very top.
    const float azimuth = Range(0.0f, Tau), latitude = Range(2.0f, 6.5f), width = size * Range(0.18f, 0.3f);
    // The surface point is relative to the visual root, whose matrix takes it into the world.
    const Vec3 place(visual->VisualRoot()->WorldMatrix() * Vec4(visual->SurfacePoint(azimuth, latitude), 1));
    FxKit::Spark(place, Up * 0.2f, width, 0.35f, Glowing(accent, 0.6f, 2));
}
