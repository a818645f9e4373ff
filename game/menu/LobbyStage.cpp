/*
 * Fills an island with the player's creature and a few bots, and keeps it moving while the menu is
 * in use. Build spawns the bodies once. After that, Tick lets the bots steer, steps the physics
 * and then corrects the positions of the guests and the hero, in that order. Creature changes come
 * from PlayerLook or from a preview and meet in ApplyLook, while outfits have a preview state of
 * their own. Destroyed takes the guests out of the shared world again.
 */
#include "game/menu/LobbyStage.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/BotBrain.h"
#include "game/core/BotRoster.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/diagnostics/Performance.h"
#include "game/look/NorbleDecor.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/player/PlayerLook.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>
#include <utility>

namespace {
constexpr float GuestSkill = 0.5f;
// Least distance of guests from the hero, and largest distance from the middle of the island.
constexpr float HeroRoom = 2.4f, GuestRange = 6.2f;
constexpr Vec2 LookDown(0, -0.25f); // the hero's default gaze: towards the camera

// Damping of about 12.6 (twice the root of 40) would stop the hero without overshoot; 9 lets it
// swing slightly past the camera before it settles.
constexpr float SpinStiffness = 40, SpinDamping = 9; // spring that turns the hero back to the camera
constexpr float FarthestSpin = 170;                  // how far the player can turn the hero, in degrees
constexpr float PushInSpeed = 0.25f; // share of the camera's way towards the hero per second, during matchmaking

// Moves a point inside the circle straight out to its rim. With radius 2.4, a point 1.2 to the
// right of the center ends up 2.4 to the right. A point at the center has no direction to follow,
// so it goes towards +y instead of being divided by zero.
void KeepOutside(Vec2& point, Vec2 center, float radius) {
    const Vec2 way = point - center;
    const float distance = glm::length(way);
    if (distance < radius) point = center + (distance > 0.001f ? way / distance : Vec2(0, 1)) * radius;
}
// Needs no guard against a zero distance: a point farther away than a radius of zero or more
// cannot be at the center.
void KeepInside(Vec2& point, Vec2 center, float radius) {
    const Vec2 way = point - center;
    const float distance = glm::length(way);
    if (distance > radius) point = center + way / distance * radius;
}

// Adds the decorations for the creature's level.
void Adorn(NorbleRenderer& look, int level) { NorbleDecor::Apply(look, level, look.Style().AccentColor); }
} // namespace

// The spots lie about 4.6 to 5.4 from the middle, inside GuestRange and well clear of HeroRoom, so
// neither circle check shifts a guest at the start. NameKey also selects the guest's outfit in
// BotRoster.
const std::array<LobbyStage::Guest, 4> LobbyStage::Guests{{
    {"bot.fistik", "jelly", "green", 1, {-4.6f, 0.6f}},
    {"bot.galaksi", "galaxy", "", 4, {-2.7f, 4.3f}},
    {"bot.lav", "lava", "", 3, {2.9f, 4.5f}},
    {"bot.zozu", "pearl", "", 1, {4.3f, 1.9f}},
}};

LobbyStage::Look LobbyStage::Look::OfPlayer() {
    return {PlayerLook::StyleId(), PlayerLook::ColorId(), PlayerLook::Level(), PlayerLook::Variant()};
}

// Defined here, where BotBrain is a complete type; the header only declares it, and the
// unique_ptrs in `brains` need the full type to delete it.
LobbyStage::~LobbyStage() = default;

LobbyStage& LobbyStage::Create(SceneObject& parent, NorbleWorld& world, CameraRig& rig) {
    LobbyStage& stage = SceneObject::Create("Mode_Lobby", &parent).Add<LobbyStage>();
    stage.Build(world, rig);
    return stage;
}

void LobbyStage::Build(NorbleWorld& physics, CameraRig& camera) {
    world = &physics;
    rig = &camera;
    SceneObject& island = SceneObject::Create("PartyIsland", &Object());
    arena = island.Add<SumoArena>(); // the island's arena, which also sets the shoreline of the water

    // The hero is not passed to world->Add as the guests are. TickHero holds it in place instead.
    NorbleBody& player = Spawn("Hero", "name.you", Look::OfPlayer(), PlayerLook::Outfit());
    hero = player;
    player.Object().SetScale(HeroScale);
    player.Position = HeroSpot;
    player.Facing = {0, -1};
    player.ControlEnabled = false;
    player.SyncTransform();

    guests.reserve(Guests.size());
    for (const Guest& guest : Guests) {
        NorbleBody& body = Spawn("Guest_" + std::string(guest.NameKey), guest.NameKey,
                                 {std::string(guest.Style), std::string(guest.Color), guest.Level, false},
                                 BotRoster::OutfitOf(guest.NameKey));
        body.Position = guest.Spot;
        body.SyncTransform();
        world->Add(body);
        guests.emplace_back(body);
        brains.push_back(std::make_unique<BotBrain>(body, *world, nullptr, BotMode::Passive, GuestSkill));
    }

    PlayerLook::Changed.Add(this, [this] { OnLookChanged(); });
    SetShot(LobbyShot::Home, true);
}

// Without a scene environment the body is set up headless and returned before `Visual` is touched.
// Code that animates a creature therefore has to check for a visual first.
NorbleBody& LobbyStage::Spawn(std::string objectName, std::string_view nameKey, const Look& look,
                              const CosmeticLook& outfit) {
    NorbleBody& body = SceneObject::Create(std::move(objectName), &Object()).Add<NorbleBody>();
    if (!SceneEnvironment::Instance()) {
        body.SetupHeadless(std::string(nameKey));
        return body;
    }
    body.Setup(std::string(nameKey), false,
               NorbleClasses::BuildStyle(look.Class, look.Color, look.Level, look.Variant));
    Adorn(*body.Visual, look.Level);
    body.Visual->SetOutfit(outfit);
    return body;
}

// Removes the guests from the physics world, which outlives the stage.
void LobbyStage::Destroyed() {
    // The brains go first because they were built around the guests' bodies and the world. The
    // erase then removes only this stage's guests, compared by address, and leaves other bodies in
    // the list. `world` is still null if Build never ran.
    brains.clear();
    if (world)
        std::erase_if(world->Norbles, [this](const NorbleBody* body) {
            return std::any_of(guests.begin(), guests.end(), [body](const auto& guest) { return guest.Get() == body; });
        });
}

NorbleRenderer* LobbyStage::HeroLook() const { return hero ? hero->Visual.Get() : nullptr; }

void LobbyStage::ApplyLook(const Look& look, bool react) {
    NorbleRenderer* visual = HeroLook();
    if (!visual) return;
    // The style has to be set before Adorn, which reads the accent color from the current style.
    visual->SetStyle(NorbleClasses::BuildStyle(look.Class, look.Color, look.Level, look.Variant));
    Adorn(*visual, look.Level);
    if (!react) return;
    visual->Hop(6.5f);
    visual->Cheer(1.1f);
}

// Each half is held back while its own preview is on: a saved creature does not replace a
// previewed one, nor a saved outfit a previewed outfit. The End functions bring in the saved look
// later.
void LobbyStage::ShowPlayer(bool react) {
    if (preview.Class.empty()) ApplyLook(Look::OfPlayer(), react);
    if (NorbleRenderer* visual = HeroLook(); visual && !previewingOutfit) visual->SetOutfit(PlayerLook::Outfit());
    FitHat();
}
void LobbyStage::OnLookChanged() { ShowPlayer(true); }
void LobbyStage::RefreshLook() { ShowPlayer(false); }

void LobbyStage::Preview(std::string_view classId, std::string_view colorId, int level, bool variant) {
    Look wanted{std::string(classId), std::string(colorId), level, variant};
    // Compared before `wanted` is moved from. Showing the same creature again applies its style
    // but does not make the hero hop.
    const bool isNew = wanted != preview;
    preview = std::move(wanted);
    ApplyLook(preview, isNew);
}

// Can be called with no preview on. The style is rebuilt only if the hero wears something other
// than the player's own look, so nothing changes when the previewed creature has meanwhile become
// the player's.
void LobbyStage::EndPreview() {
    const Look shown = std::exchange(preview, {});
    if (const Look own = Look::OfPlayer(); !shown.Class.empty() && shown != own) ApplyLook(own, false);
}

void LobbyStage::PreviewOutfit(const CosmeticLook& outfit, bool react) {
    NorbleRenderer* visual = HeroLook();
    if (!visual) return;
    // The flag, not the stored outfit, tells whether a preview is on. The first preview thus
    // counts as new even if it equals the outfit left over from an earlier one.
    const bool isNew = !previewingOutfit || outfit != previewOutfit;
    previewingOutfit = true;
    previewOutfit = outfit;
    visual->SetOutfit(outfit);
    if (!react || !isNew) return;
    visual->Hop(6);
    visual->Cheer(1);
}

void LobbyStage::EndOutfitPreview() {
    previewingOutfit = false;
    if (NorbleRenderer* visual = HeroLook()) visual->SetOutfit(PlayerLook::Outfit());
    FitHat();
}

// Moves the camera so that a tall hat fits into the picture.
void LobbyStage::FitHat() {
    if (shot == LobbyShot::Home) ApplyShot(false);
}

void LobbyStage::Celebrate(float seconds) {
    NorbleRenderer* visual = HeroLook();
    if (!visual) return;
    visual->Cheer(seconds);
    visual->Hop(8.5f);
}

void LobbyStage::SetPartyMode(bool on) {
    if (hero) hero->Celebrating = on;
}

void LobbyStage::Confetti() {
    constexpr float Radius = 4;
    constexpr int Pieces = 90;
    // HeroSpot is (0, -3), so adding (0, 3) puts the burst over the middle of the island, behind
    // the hero.
    FxKit::Confetti(Ground::ToWorld(HeroSpot + Vec2(0, 3), 1.5f), Radius, Pieces);
    Sfx::Play(SfxId::Celebrate);
}

void LobbyStage::Tick(float dt) {
    Sparkle(dt);
    // The brains steer before the step so that their input counts in the same frame. The position
    // fixes come after it, or the physics would move the bodies away again.
    for (const auto& brain : brains) brain->Drive(dt);
    world->Step(dt);
    if (arena) arena->Tick(dt);
    TickGuests(dt);
    TickHero(dt);
    if (shot != LobbyShot::Matchmaking) return;
    // At 0.25 per second the push-in takes four seconds, then stays at 1.
    pushIn = std::min(pushIn + PushInSpeed * dt, 1.0f);
    ApplyShot(false);
}

// Adds glittering dust to the sunlight.
void LobbyStage::Sparkle(float dt) {
    if (!Performance::AmbientParticles() || !FxKit::Ready()) return;
    // The timer stands still while particles are off. Waits of 0.12 to 0.3 seconds give about five
    // sparks a second, and at most one per frame.
    sparkleTimer -= dt;
    if (sparkleTimer > 0) return;
    sparkleTimer = Random::Range(0.12f, 0.3f);
    const Vec3 place = Ground::ToWorld(HeroSpot + Random::InCircle() * 6.5f, Random::Range(0.3f, 2.2f));
    const Vec3 drift(Random::Range(-0.2f, 0.2f), Random::Range(0.25f, 0.6f), Random::Range(-0.2f, 0.2f));
    const float size = Random::Range(0.08f, 0.16f), life = Random::Range(1.2f, 2.2f);
    FxKit::Spark(place, drift, size, life,
                 Random::Chance(0.5f) ? Color(1, 0.95f, 0.7f, 0.85f) : Color(0.75f, 0.9f, 1, 0.8f));
}

void LobbyStage::TickGuests(float dt) {
    for (const auto& guest : guests) {
        if (!guest) continue;
        // Later limits win over earlier ones. A guest at (6, 4) is 7.2 from the middle and is
        // pulled in to about (5.2, 3.4); the width of the picture may then reduce x further.
        // SyncTransform comes last so that the scene shows the corrected position.
        KeepOutside(guest->Position, HeroSpot, HeroRoom);
        KeepInside(guest->Position, Vec2(0.0f), GuestRange);
        if (Cam()) {
            // Never less than HeroRoom, so even a narrow picture leaves a guest 2.4 to either
            // side.
            const float reach = std::max(HomeReach(*guest), HeroRoom);
            guest->Position.x = Clamp(guest->Position.x, -reach, reach);
            if (shot == LobbyShot::Wardrobe) StepAside(*guest, dt);
        }
        guest->SyncTransform();
    }
    guestHopTimer -= dt;
    if (guestHopTimer > 0 || guests.empty()) return;
    guestHopTimer = Random::Range(1.2f, 3.2f);
    const auto& chosen = guests[static_cast<std::size_t>(Random::Range(0, static_cast<int>(guests.size())))];
    NorbleRenderer* visual = chosen ? chosen->Visual.Get() : nullptr;
    if (!visual) return;
    visual->Hop(Random::Range(5.0f, 7.5f));
    if (Random::Chance(0.5f)) visual->Cheer(0.8f);
}

void LobbyStage::TickHero(float dt) {
    NorbleRenderer* visual = HeroLook();
    if (!visual) return;
    // Idle runs before Glance because it may start the timer that Glance counts down.
    Idle(*visual, dt);
    Glance(*visual, dt);
    Turn(dt);
    hero->Position = HeroSpot;
    hero->Velocity = Vec2(0.0f);
    hero->SyncTransform();
}

void LobbyStage::Idle(NorbleRenderer& look, float dt) {
    idleTimer -= dt;
    if (idleTimer > 0) return;
    idleTimer = Random::Range(2.2f, 4.5f);
    // For evenly spread values this gives 45% hops, 35% glances and 20% cheers. A glance lasts at
    // most 1.6 seconds and the next move is at least 2.2 seconds away, so the two do not overlap.
    const float mood = Random::Value();
    if (mood < 0.45f) {
        look.Hop(Random::Range(4.5f, 6.5f));
    } else if (mood < 0.8f) {
        look.LookOverride = Vec2(Random::Range(-0.9f, 0.9f), Random::Range(-0.4f, 0.5f));
        lookTimer = Random::Range(0.8f, 1.6f);
    } else {
        look.Cheer(0.9f);
    }
}

// Returns the gaze to LookDown once, on the frame when the timer runs out. With no timer running,
// it only fills in a missing gaze and leaves an existing one alone.
void LobbyStage::Glance(NorbleRenderer& look, float dt) {
    if (lookTimer > 0) {
        lookTimer -= dt;
        if (lookTimer <= 0) look.LookOverride = LookDown;
    } else if (!look.LookOverride) {
        look.LookOverride = LookDown;
    }
}

// Turns the hero while it is dragged. When released, it springs back to face the camera.
void LobbyStage::Turn(float dt) {
    if (!dragging) {
        // The velocity is updated first and then used for the angle. From rest at 90 degrees with
        // dt 0.02, it becomes -72 degrees per second and the angle drops to 88.56.
        spinVelocity += (-SpinStiffness * spin - SpinDamping * spinVelocity) * dt;
        spin += spinVelocity * dt;
    }
    spin = Clamp(spin, -FarthestSpin, FarthestSpin);
    hero->Object().SetRotation(Euler(0, -spin, 0));
}
