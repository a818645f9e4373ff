/*
 * Runs the rules of the hill game: the circle moves on a timer, creatures off the island fall, and
 * the one nearest to the circle's center earns points. Tick makes these decisions only on the
 * host. Clients get the outcome through NetWrite and NetRead, and pass it through the same HopTo,
 * Announce, SetPoints and SetOwner, which therefore also hold the messages and effects. The
 * circle's motion and the sparkles run on both sides. ResetLevel must run before play, because it
 * sizes the list of points.
 */
#include "game/minigames/koth/KingHillGame.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/koth/HillLook.h"
#include "game/minigames/koth/KingHillPlanner.h"
#include "game/net/NetRecord.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/CameraRig.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float SpawnRadius = 5.2f, CornerSpawn = 4.6f;
constexpr float EdgeTolerance = 0.15f; // share of a body's radius that may hang over the edge
constexpr float FallDelay = 1.5f;      // seconds between the end of a creature's fall and its respawn
constexpr float MessagePause = 4;      // seconds after a message in which no other one is shown

// State that the host sends to its clients. Bodies are given by their index among the round's participants.
struct HillState {
    int Spot = 0, NextSpot = 0;
    bool Announced = false;
    int Owner = -1;
    bool Contested = false;
    std::vector<int> Tenths; // each participant's points, in tenths

    void Describe(NetFields& field) {
        field.Index(Spot, HillZone::SpotCount);
        field.Index(NextSpot, HillZone::SpotCount);
        field.Bool(Announced);
        field.Index(Owner);
        field.Bool(Contested);
        field.List(Tenths, [&](int& earned) { field.UShort(earned); });
    }
};

// Converts points to tenths, for clients. Never rounds up to a full point that is not earned yet.
int Tenths(float points) { return std::min(RoundToInt(points * 10), static_cast<int>(points) * 10 + 9); }
} // namespace

std::unique_ptr<IBotPlanner> KingHillGame::CreateBotPlanner(NorbleBody&) {
    return std::make_unique<KingHillPlanner>(*this);
}

void KingHillGame::Build() {
    // ResetLevel calls this each time, and a filled outline shows that the look was already added.
    if (!outline.empty()) return;
    outline = ArenaKit::RoundedRect(Vec2(0.0f), IslandHalf, IslandCorner, 10);
    // Without a scene environment nothing is drawn, but the rules still have their outline.
    if (SceneEnvironment::Instance()) Object().Add<HillLook>(*this);
}

void KingHillGame::ResetLevel() {
    Build();
    zone.Reset();
    // One entry per participant, in the order that IndexOf and BodyAt use.
    points.assign(Round() ? Round()->Norbles().size() : 0, 0.0f);
    owner = nullptr;
    contested = false;
    zoneTimer = messageCooldown = 0;
    celebrated = 0;
    if (SceneEnvironment* environment = SceneEnvironment::Instance())
        environment->SetIslandBox(Vec2(0.0f), IslandHalf, IslandCorner);
}

Vec2 KingHillGame::GetSpawnPoint(int index, int count) const { return OnStartCircle(index, count, SpawnRadius); }

// A random place in one of the corners, usually the one farthest from the circle.
Vec2 KingHillGame::GetRespawnPoint(NorbleBody&) const {
    Vec2 best{0.0f};
    float most = -1;
    for (const Vec2 side : {Vec2(-1, -1), Vec2(1, -1), Vec2(-1, 1), Vec2(1, 1)}) {
        const Vec2 point = side * CornerSpawn + Random::InCircle() * 0.6f;
        // The random part only decides between corners at similar distances. With the circle in
        // the middle, all four are about 6.5 units away and any can win. With it at (3.5, 3.3),
        // the opposite corner is about 11.3 away and the next one 8.2, too far behind to catch up.
        const float score = Plane::Distance(point, zone.Center()) + Random::Range(0.0f, 1.5f);
        if (score <= most) continue;
        most = score;
        best = point;
    }
    return best;
}

void KingHillGame::FrameCamera(CameraRig& rig, bool instant) {
    rig.FrameRect(Rect::FromCorners(-IslandHalf, IslandHalf), instant);
}

bool KingHillGame::IsGround(Vec2 point) const { return ArenaKit::Inside(outline, point, 0.12f); }

float KingHillGame::PointsOf(const NorbleBody& norble) const {
    const int index = IndexOf(&norble);
    return index >= 0 && index < static_cast<int>(points.size()) ? points[static_cast<std::size_t>(index)] : 0;
}

// Cuts off the fraction: 3.9 points count as 3.
int KingHillGame::Score(const NorbleBody& norble) const { return static_cast<int>(PointsOf(norble)); }

std::optional<std::string> KingHillGame::ResultLine(const NorbleBody& norble) const {
    return Loc::Format("koth.result", {Score(norble)});
}

// What happens during play: the circle's hops, points and falls

void KingHillGame::Tick(float dt, const NorbleList& norbles) {
    messageCooldown -= dt;
    // A replica takes hops, owner and points from the host, and must not work them out a second
    // time.
    if (!Replica) {
        if (Round()->IsPlaying()) TickZone(dt);
        DropThoseOffIsland(norbles);
        TakeHill(dt, norbles);
    }
    if (Round()->IsPlaying()) Sparkle(dt);
    // Runs on clients too, where it plays the hop that NetRead started, and outside play, so that
    // a hop in progress still finishes.
    zone.Tick(dt);
}

void KingHillGame::TickZone(float dt) {
    zoneTimer += dt;
    // The flag limits the warning to one per hop, as the condition stays true until the circle
    // moves.
    if (!zone.Announced && zoneTimer >= MoveInterval - WarnTime) Announce();
    if (zoneTimer < MoveInterval) return;
    // After this call the old NextSpot is the current Spot, so the loop below draws at least once,
    // and repeats until the two differ.
    HopTo(zone.NextSpot);
    while (zone.NextSpot == zone.Spot) zone.NextSpot = Random::Range(0, HillZone::SpotCount);
}

void KingHillGame::Announce() {
    zone.Announced = true;
    Round()->Hud().ShowMessageKey("koth.moving", 1.4f, HudView::WarningColor);
}

void KingHillGame::HopTo(int spot) {
    zoneTimer = 0;
    zone.HopTo(spot);
    Round()->Rig().Shake(0.12f);
}

void KingHillGame::DropThoseOffIsland(const NorbleList& norbles) {
    for (NorbleBody* norble : norbles) {
        // The negative margin widens the outline: a body with a radius of 0.6 may stand 0.09 units
        // outside before it falls.
        if (!norble->Collides() || ArenaKit::Inside(outline, norble->Position, -EdgeTolerance * norble->Radius))
            continue;
        norble->FallBehind = norble->Position.y > 0.3f;
        if (Round()->IsPlaying())
            Round()->FallAndRespawn(norble, FallDelay);
        else
            norble->BeginFall(); // after the round, creatures still fall, but don't respawn
    }
}

void KingHillGame::TakeHill(float dt, const NorbleList& norbles) {
    NorbleBody* nearest = nullptr;
    int inside = 0;
    float least = 1e30f;
    for (NorbleBody* norble : norbles) {
        if (!norble->Collides() || !zone.Contains(norble->Position)) continue;
        ++inside;
        const float distance = Plane::Distance(norble->Position, zone.Center());
        if (distance >= least) continue;
        least = distance;
        nearest = norble;
    }
    // With two or more inside, the nearest one still earns points, but at ContestedRate instead of
    // one point per second.
    const bool shared = inside >= 2;
    if (nearest && Round()->IsPlaying()) {
        const int index = IndexOf(nearest);
        SetPoints(index, points[static_cast<std::size_t>(index)] + dt * (shared ? ContestedRate : 1));
    }
    // Also called with nobody inside, which clears the owner, for instance during a hop.
    SetOwner(nearest, shared);
}

void KingHillGame::SetPoints(int index, float value) {
    points[static_cast<std::size_t>(index)] = value;
    const NorbleBody& norble = *BodyAt(index);
    // Going from 2.95 to 3.05 points raises the score to 3 and shows one label. Remembering the
    // highest score shown keeps it from popping up again on later calls.
    if (!norble.IsPlayer || Score(norble) <= celebrated) return;
    celebrated = Score(norble);
    Round()->Hud().Labels().Pop(Ground::ToWorld(norble.Position, 2), "+1", {1, 0.85f, 0.3f}, 0.9f);
}

void KingHillGame::SetOwner(NorbleBody* newOwner, bool newContested) {
    const NorbleBody* player = Round()->Player();
    // Everything in this block compares the new owner with the old one, so the fields may change
    // only after it.
    if (Round()->IsPlaying()) {
        const bool yours = newOwner && newOwner == player && !newContested;
        // Also false when a contest just ended, so a player who wins one can get the message
        // again.
        const bool wasYours = owner == newOwner && !contested;
        const auto tell = [this](std::string_view key, float seconds, Color tone, SfxId sound, float volume) {
            Round()->Hud().ShowMessageKey(key, seconds, tone);
            Sfx::Play(sound, volume);
            messageCooldown = MessagePause;
        };
        if (yours && !wasYours && messageCooldown <= 0)
            tell("koth.yours", 0.9f, HudView::AccentColor, SfxId::ZoneYours, 0.9f);
        // Tells the player only about the start of a contest, and only when standing in the
        // circle.
        if (newContested && !contested && player && player->Collides() && zone.Contains(player->Position)
            && messageCooldown <= 0)
            tell("koth.contested", 0.8f, HudView::DangerColor, SfxId::ZoneContested, 0.8f);
        if (newOwner && newOwner != owner && !newContested && newOwner->Visual) newOwner->Visual->Cheer(0.6f);
    }
    owner = newOwner;
    contested = newContested;
}

void KingHillGame::Sparkle(float dt) const {
    // Scaling by dt gives about 10 sparks per second at any frame rate, or 4 while contested.
    if (!owner || !owner->Collides() || !Random::Chance((contested ? 4 : 10) * dt)) return;
    const Vec3 offset(Random::Range(-0.6f, 0.6f), Random::Range(0.4f, 1.4f), Random::Range(-0.6f, 0.6f));
    FxKit::Spark(Ground::ToWorld(owner->Position) + offset, Up * 1.5f, 0.25f, 0.5f, {2, 1.7f, 0.6f});
}

// Sending the state to clients, and applying it there

void KingHillGame::NetWrite(NetWriter& state) const {
    HillState told{zone.Spot, zone.NextSpot, zone.Announced, IndexOf(owner), contested};
    for (const float earned : points) told.Tenths.push_back(Tenths(earned));
    NetRecord::Write(state, told);
}

void KingHillGame::NetRead(NetReader& state) {
    const auto told = NetRecord::Read<HillState>(state);
    if (!Round()) return;
    // The two lists can differ in length, so only the shared part is applied.
    for (std::size_t index = 0; index < std::min(told.Tenths.size(), points.size()); ++index)
        SetPoints(static_cast<int>(index), static_cast<float>(told.Tenths[index]) / 10);
    // The hop comes first because it clears Announced. Done after Announce, it would hide the
    // marker of the next spot again.
    if (told.Spot >= 0 && told.Spot != zone.Spot) {
        HopTo(told.Spot);
        Sfx::Play(SfxId::ZoneMove, 0.9f);
    }
    if (told.NextSpot >= 0) zone.NextSpot = told.NextSpot;
    // Snapshots repeat the flag, so only its change to true shows the message.
    if (told.Announced && !zone.Announced) Announce();
    SetOwner(BodyAt(told.Owner), told.Contested);
}
