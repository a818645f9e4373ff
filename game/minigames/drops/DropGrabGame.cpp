/*
 * Runs a round in which creatures gather drops of water. On the host, Tick lets the rain fall,
 * credits the drops within reach and handles falls, and a strong hit makes the victim spill. On a
 * replica, Tick only advances the arena and sizes the creatures, while scores and drops come from
 * the host's state. Each creature's count sits in a purse beside its original radius, and
 * ApplySize derives size, speed and mass from it. Build has to run before Tick; ResetLevel calls
 * it too, so it does nothing once the arena exists.
 */
#include "game/minigames/drops/DropGrabGame.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/drops/DropFieldLook.h"
#include "game/minigames/drops/DropGrabMessages.h"
#include "game/minigames/drops/DropGrabPlanner.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/CameraRig.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr int FirstRain = 14;     // number of drops that fall when play begins
constexpr float FallDelay = 1.4f; // seconds between the end of a creature's fall and its respawn
constexpr float SpillImpact = 4.5f;
constexpr Color DownpourColor{0.45f, 0.8f, 1}, WaterLabel{0.45f, 0.82f, 1}, GoldLabel{1, 0.82f, 0.25f},
    SpillLabel{1, 0.45f, 0.5f}, LostLabel{1, 0.4f, 0.45f};

// Tries several random places and returns the one with the most room around it. `clearance` measures that room.
template <class Candidate, class Clearance> Vec2 Roomiest(int tries, Candidate candidate, Clearance clearance) {
    Vec2 best{0.0f};
    // Lower than any distance, so the first try is accepted; a later one wins only with strictly
    // more room.
    float most = -1;
    for (; tries > 0; --tries) {
        const Vec2 point = candidate();
        const float room = clearance(point);
        if (room <= most) continue;
        most = room;
        best = point;
    }
    return best;
}
} // namespace

IArenaInfo* DropGrabGame::Arena() { return arena; }

void DropGrabGame::Build() {
    if (arena) return;
    arena = &SceneObject::Create("DropArena", &Object()).Add<SumoArena>();
    field = &SceneObject::Create("Drops", &Object()).Add<DropField>();
    field->IsGround = [this](Vec2 point) { return IsGround(point); };
    if (SceneEnvironment::Instance()) field->Object().Add<DropFieldLook>(*field);
}

void DropGrabGame::Initialize(RoundManager& round) {
    Minigame::Initialize(round);
    World()->NorbleHit.Add(Ref<const Referable>(this),
                           [this](NorbleBody& hitter, NorbleBody& victim, float impact, bool burst) {
                               OnNorbleHit(hitter, victim, impact, burst);
                           });
}

void DropGrabGame::ResetLevel() {
    Build();
    arena->ResetArena();
    field->ClearAll();
    rainOwed = 0;
    downpour = false;
    // Empties each purse but keeps its base radius. The loop below uses that to shrink grown
    // creatures at once, not over several frames as ApplySize would.
    for (Purse& purse : purses) purse = {purse.Owner, 0, purse.BaseRadius};
    if (!Round()) return;
    for (NorbleBody* norble : Round()->Norbles()) norble->Radius = PurseOf(*norble).BaseRadius;
}

void DropGrabGame::OnRoundStarted() {
    if (Replica) return; // only the host creates drops; clients receive them with its state
    for (int drop = 0; drop < FirstRain; ++drop) RainOne();
}

Vec2 DropGrabGame::GetSpawnPoint(int index, int count) const { return OnStartCircle(index, count, SpawnRadius); }

// Of ten random points within 3.2 of the origin, picks the one farthest from its nearest creature.
// The returning creature and those that don't collide are left out. If nobody else counts, each
// point scores 99 and the first is kept.
Vec2 DropGrabGame::GetRespawnPoint(NorbleBody& norble) const {
    return Roomiest(
        10, [] { return Random::InCircle() * 3.2f; },
        [&](Vec2 point) {
            float nearest = 99;
            for (const NorbleBody* other : Round()->Norbles())
                if (other != &norble && other->Collides())
                    nearest = std::min(nearest, Plane::Distance(point, other->Position));
            return nearest;
        });
}

bool DropGrabGame::IsGround(Vec2 point) const {
    return !arena || Plane::Distance(point, arena->Center()) < arena->CurrentRadius() - 0.1f;
}

void DropGrabGame::FrameCamera(CameraRig& rig, bool instant) {
    if (arena) rig.FrameCircle(arena->Center(), std::max(arena->CurrentRadius(), 3.0f), instant);
}

// How many drops each creature has, and how big that makes it

DropGrabGame::Purse& DropGrabGame::PurseOf(const NorbleBody& norble) {
    // A new purse records the creature's radius at this moment as its base, so it must be made
    // before the creature grows. Adding one can move the others in memory: don't hold a reference
    // while asking for another creature's purse.
    const auto found = std::find_if(purses.begin(), purses.end(), [&](auto& purse) { return purse.Owner == &norble; });
    return found != purses.end() ? *found : purses.emplace_back(Purse{&norble, 0, norble.Radius});
}

int DropGrabGame::Score(const NorbleBody& norble) const {
    for (const Purse& purse : purses)
        if (purse.Owner == &norble) return purse.Drops;
    return 0;
}

// Negated so that the earlier time gives the higher lead: a score reached at 20 seconds gives -20,
// which beats -35.
double DropGrabGame::Lead(const NorbleBody& norble) const {
    for (const Purse& purse : purses)
        if (purse.Owner == &norble) return -purse.Since;
    return 0;
}

void DropGrabGame::SetDrops(const NorbleBody& norble, int drops) {
    Purse& purse = PurseOf(norble);
    // Only a real change renews the time. NetRead sets unchanged numbers again and again, and
    // those must not disturb the order of ties.
    if (purse.Drops != drops) purse.Since = Clock::Time();
    purse.Drops = drops;
}

void DropGrabGame::Add(const NorbleBody& norble, int amount) { SetDrops(norble, std::max(0, Score(norble) + amount)); }

std::optional<std::string> DropGrabGame::ResultLine(const NorbleBody& norble) const {
    return Loc::Format("drops.result", {Score(norble)});
}

void DropGrabGame::ApplySize(NorbleBody& norble) {
    const Purse& purse = PurseOf(norble);
    const auto drops = static_cast<float>(purse.Drops);
    // With 20 drops a creature grows by 20%, moves at 0.89 of its speed and has 1.3 times its
    // mass. The caps are reached at 30 drops for radius and speed, and at 34 for mass.
    const float grown = purse.BaseRadius * (1 + std::min(0.01f * drops, 0.3f));
    norble.Radius = MoveToward(norble.Radius, grown, 0.6f * Clock::Delta());
    if (!norble.Collides()) return;
    norble.GameSpeedScale = 1 - std::min(0.0055f * drops, 0.16f);
    norble.GameMassScale = 1 + std::min(0.015f * drops, 0.5f);
}

// What happens during play: rain, pickups, hits and falls

void DropGrabGame::Tick(float dt, const NorbleList& norbles) {
    arena->Tick(dt);
    const bool playing = Round()->IsPlaying();
    if (playing && !Replica) TickRain(dt);
    for (NorbleBody* norble : norbles) {
        ApplySize(*norble);
        if (Replica || !norble->Collides()) continue;
        if (playing) CollectFor(*norble); // no pickups after the end: they could put someone else above the winner
        // The creature's centre may pass the edge by 15% of its radius before it falls.
        const float edge = arena->CurrentRadius() + 0.15f * norble->Radius;
        if (Plane::Distance(norble->Position, arena->Center()) <= edge) continue;
        norble->FallBehind = norble->Position.y > 0.3f;
        if (playing)
            FellOff(*norble);
        else
            norble->BeginFall(); // after the round, creatures still fall, but don't respawn
    }
}

void DropGrabGame::TickRain(float dt) {
    if (!downpour && Round()->TimeLeft() <= DownpourTime) {
        downpour = true;
        BeginDownpour();
    }
    // With the default values this reaches 1 after 60 seconds, just as the downpour begins. The
    // lower bound avoids dividing by zero or less when a round is no longer than its downpour.
    const float progress = Clamp01(Round()->PlayTime() / std::max(1.0f, Duration - DownpourTime));
    // The fraction carries over between frames: at 2.4 drops per second and 60 frames per second,
    // each frame adds 0.04 and a drop falls about every 25 frames. In the downpour the rate
    // reaches 3.4 * 1.9, about 6.5 per second.
    rainOwed += Lerp(RainStart, RainEnd, progress) * (downpour ? DownpourBoost : 1) * dt;
    for (; rainOwed >= 1; --rainOwed) RainOne();
}

void DropGrabGame::BeginDownpour() {
    Round()->Hud().ShowMessageKey("drops.downpour", 1.6f, DownpourColor);
    Sfx::Play(SfxId::Downpour);
    ScreenFx::Pulse(DownpourColor, 0.4f, 0.8f);
    Round()->Rig().Shake(0.15f);
}

void DropGrabGame::RainOne() {
    const auto& drops = field->Drops();
    const auto lying = std::count_if(drops.begin(), drops.end(), [](auto& drop) { return drop.OnGround(); });
    // Drops still falling count too, or the rain on its way would overshoot the limit. In the
    // downpour the limit is 47.6, so up to 48 can be there before rain is refused. A refused drop
    // isn't made up for later, because TickRain subtracts it anyway.
    if (static_cast<float>(MaxOnGround) * (downpour ? 1.4f : 1) <= static_cast<float>(lying)) return;

    const float reach = std::min(DropAreaRadius, arena->CurrentRadius() - 0.9f);
    const Vec2 place = Roomiest(
        5, [reach] { return Random::InCircle() * reach; },
        [&](Vec2 point) {
            float nearest = 99;
            for (const DropField::Drop& drop : drops)
                if (drop.State != DropState::Gone) nearest = std::min(nearest, Plane::Distance(point, drop.Position));
            return nearest;
        });
    const bool golden = Random::Chance(GoldChance * (downpour ? 2 : 1));
    field->Rain(place, golden ? DropField::GoldenValue : 1);
}

void DropGrabGame::CollectFor(NorbleBody& norble) {
    const float reach = norble.Radius + 0.3f;
    for (DropField::Drop& drop : field->Drops()) {
        if (!drop.Catchable() || Plane::LengthSquared(drop.Position - norble.Position) > reach * reach) continue;
        Add(norble, drop.Value);
        Swallow(drop, norble);
    }
}

// Shows the pickup but leaves the score alone: CollectFor has already added the value, and on a
// client NetRead has taken the scores from the host.
void DropGrabGame::Swallow(DropField::Drop& drop, NorbleBody& norble) {
    const Vec2 offset = drop.Position - norble.Position;
    field->Collect(drop, norble);
    if (norble.Visual) {
        // A zero vector can't be normalized, so a drop within 0.01 of the creature's centre gets a
        // fixed direction.
        norble.Visual->Poke(Plane::LengthSquared(offset) > 0.0001f ? glm::normalize(offset) : Vec2(0, 1),
                            drop.IsGolden() ? 3 : 1.6f);
        if (drop.IsGolden()) norble.Visual->Cheer(0.6f);
    }
    if (norble.IsPlayer) FeelPickup(drop, norble);
}

void DropGrabGame::FeelPickup(const DropField::Drop& drop, const NorbleBody& norble) {
    const bool golden = drop.IsGolden();
    if (Round())
        Round()->Hud().Labels().Pop(Ground::ToWorld(norble.Position, 1.9f), fmt::format("+{}", drop.Value),
                                    golden ? GoldLabel : WaterLabel, golden ? 1.15f : 0.85f);
    Haptics::Play(Haptics::Kind::Light);
    // A pickup less than 1.5 seconds after the last one continues the streak. Each step raises the
    // sound's last argument by 0.05, up to 1.35 from the eighth pickup on.
    pickupStreak = Clock::Time() - lastPickupTime < 1.5 ? pickupStreak + 1 : 0;
    lastPickupTime = Clock::Time();
    Sfx::Play(golden ? SfxId::PickupBig : SfxId::Pickup, 0.9f,
              1 + 0.05f * static_cast<float>(std::min(pickupStreak, 7)));
    Progression::Count(Stat::Drops, drop.Value);
    if (golden) Progression::Count(Stat::GoldenDrops);
}

void DropGrabGame::FellOff(NorbleBody& norble) {
    // Integer division rounds in the creature's favour: of 7 drops it loses 3. A single drop is
    // kept, and then no loss is shown or sent.
    const int score = Score(norble), lost = score / 2;
    Add(norble, -lost);
    if (score >= 2) {
        ShowLost(norble, lost);
        SendNetEvent(NetRecord::Event(DropsLost{.Victim = IndexOf(&norble), .Lost = lost}));
    }
    Round()->FallAndRespawn(&norble, FallDelay);
}

void DropGrabGame::ShowLost(const NorbleBody& norble, int lost) {
    HudView& hud = Round()->Hud();
    if (!norble.IsPlayer) return hud.AddFeed(Loc::Format("drops.lost", {norble.DisplayName(), lost}));
    hud.AddFeed(Loc::Format("drops.you_lost", {lost}));
    hud.Labels().Pop(Ground::ToWorld(norble.Position, 1.6f), fmt::format("-{}", lost), LostLabel, 1);
}

void DropGrabGame::OnNorbleHit(NorbleBody& hitter, NorbleBody& victim, float impact, bool burst) {
    if (!Round() || impact < SpillImpact || !Round()->IsPlaying() || Score(victim) == 0) return;
    const float share = burst ? 0.32f : 0.2f;
    // With 20 drops, a plain hit costs 4 and a burst 6. The lower bound makes a creature lose even
    // its only drop; the upper one limits the loss of a rich creature.
    const int lost = std::clamp(RoundToInt(share * static_cast<float>(Score(victim))), 1, burst ? 12 : 8);
    Add(victim, -lost);

    // Of the drops that a hit creature spills, a golden one replaces three plain ones.
    const bool golden = lost >= 6;
    // Keeps the spilled value equal to the loss: 6 lost drops become one golden one worth 3 and
    // three plain ones, 4 in all.
    const int count = golden ? lost - (DropField::GoldenValue - 1) : lost;
    DropsSpilled event{.Victim = IndexOf(&victim), .Hitter = IndexOf(&hitter), .Lost = lost};
    const Vec2 away = Normalized(victim.Position - hitter.Position);
    for (int spilled = 0; spilled < count; ++spilled) {
        const Vec2 direction = BotBrain::Rotate(away, Random::Range(-75.0f, 75.0f));
        const float speed = Random::Range(2.2f, 4.6f), lift = Random::Range(4.5f, 7.0f);
        const DropField::Drop& drop =
            SprayFrom(victim, direction, speed, lift, golden && spilled == 0 ? DropField::GoldenValue : 1);
        // Clients repeat the throw from these numbers, so whatever was chosen at random has to be
        // sent along with the id.
        event.Drops.push_back({drop.Id, drop.Value, direction, speed, lift});
    }
    SendNetEvent(NetRecord::Event(event));
    ShowSpilled(hitter, victim, lost);
}

// Shared by the host's hits and by clients that follow them. The drop starts at height 0.8 and
// takes a quarter of the victim's velocity with it.
DropField::Drop& DropGrabGame::SprayFrom(const NorbleBody& victim, Vec2 direction, float speed, float lift, int value) {
    const Vec3 velocity = Ground::Dir(direction * speed + victim.Velocity * 0.25f) + Up * lift;
    return field->Spray(Ground::ToWorld(victim.Position, 0.8f), velocity, value);
}

void DropGrabGame::ShowSpilled(const NorbleBody& hitter, const NorbleBody& victim, int lost) {
    if (victim.IsPlayer || hitter.IsPlayer)
        Round()->Hud().Labels().Pop(Ground::ToWorld(victim.Position, 2), fmt::format("-{}", lost), SpillLabel, 1);
}
