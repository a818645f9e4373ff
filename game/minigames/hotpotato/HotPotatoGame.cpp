/*
 * Runs rounds in which lit bombs change hands by touch and eliminate whoever holds one when its
 * fuse ends. LightBombs hands out a wave, TickWave burns, passes and explodes it, and once no bomb
 * is lit TickBreak counts down to the next. These decisions fall only where Replica is false and
 * go out as events; a replica's Tick just burns fuses and moves bombs. Entries of the bomb list
 * are reused, not removed, because events, labels and props refer to bombs by index.
 */
#include "game/minigames/hotpotato/HotPotatoGame.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/hotpotato/BombEffects.h"
#include "game/minigames/hotpotato/HotPotatoBeach.h"
#include "game/minigames/hotpotato/HotPotatoMessages.h"
#include "game/minigames/hotpotato/HotPotatoPlanner.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/CameraRig.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
constexpr float SpawnRadius = 4.9f;
constexpr int FenceSegments = 28;
constexpr float FenceThickness = 0.2f;
constexpr int CrowdForTwo = 6; // from this many creatures on, two bombs are lit at a time
constexpr float TouchMargin = 0.12f;
constexpr float HeadHeight = 1.6f; // height at which a bomb rests if its holder is not drawn
constexpr float OverHead = 0.12f, FlightTime = 0.22f;
constexpr int FirstTag = 7000; // id of the first bomb's countdown label; the others follow
// Speed away from a blast at its centre and at its rim, in units per second.
constexpr float CenterPush = 13, RimPush = 5;
// Seconds that a blast stuns, and seconds before it in which the bomb ticks.
constexpr float BlastStun = 0.45f, LastTicks = 4;
constexpr Color HotLabel{1, 0.35f, 0.4f};

// Where a bomb rests: on top of the holder's jelly or hat. The drawn creature follows its body with a short delay, so
// only the offset from its foot to its top is used.
Vec3 CrownOf(const NorbleBody& holder) {
    const SceneObject* root = holder.Visual ? holder.Visual->VisualRoot() : nullptr;
    if (!root) return Ground::ToWorld(holder.Position, HeadHeight);
    const Vec3 top = holder.Visual->TopLocal() + Up * (holder.Visual->HatHeight() + OverHead);
    // The foot is taken on the ground, so a hop still lifts the bomb. Example: if the drawing
    // stands at x = 2 and its body at 2.3, top minus foot gives 0 and the bomb sits at 2.3.
    const Vec3 foot = Ground::ToWorld(Ground::ToPlane(root->WorldPosition()));
    return Ground::ToWorld(holder.Position) + Vec3(root->WorldMatrix() * Vec4(top, 1)) - foot;
}
} // namespace

std::unique_ptr<IBotPlanner> HotPotatoGame::CreateBotPlanner(NorbleBody&) {
    return std::make_unique<HotPotatoPlanner>(*this);
}

void HotPotatoGame::Build() {
    // The flag is set before the scene is checked, so later resets return here as well and the
    // beach is added at most once.
    if (std::exchange(isBuilt, true) || !SceneEnvironment::Instance()) return;
    Object().Add<HotPotatoBeach>(*this);
}

void HotPotatoGame::ResetLevel() {
    Build();
    // The world holds plain pointers to obstacles that this game owns. Its list is emptied first,
    // so that it never points to deleted ones.
    World()->Obstacles.clear();
    obstacles.clear();
    ArenaKit::AddFenceColliders(*World(), ArenaKit::Circle(Vec2(0.0f), FenceRadius, FenceSegments), true,
                                FenceThickness, obstacles);
    for (const Vec2 spot : RockSpots)
        World()->Obstacles.push_back(obstacles.emplace_back(std::make_unique<Obstacle>(spot, RockRadius)).get());
    for (Bomb& bomb : bombs) Disarm(bomb);
    // Zero means that no break is running; TickBreak then starts a new one.
    breakTimer = 0;
    if (SceneEnvironment* environment = SceneEnvironment::Instance())
        environment->SetIslandCircle(Vec2(0.0f), IslandRadius - 0.3f);
}

Vec2 HotPotatoGame::GetSpawnPoint(int index, int count) const { return OnStartCircle(index, count, SpawnRadius); }

void HotPotatoGame::FrameCamera(CameraRig& rig, bool instant) {
    rig.FrameCircle(Vec2(0.0f), FenceRadius + 0.4f, instant);
}

// Films a winner who stands behind a palm from the side.
bool HotPotatoGame::EndShot(CameraRig& rig, const NorbleList& winners) {
    constexpr float Leaves = 2.6f, Depth = 6, Side = -50; // the area behind a palm that it hides; yaw in degrees
    if (winners.size() != 1 || !winners.front()->Collides()) return false;
    const Vec2 place = winners.front()->Position;
    // A winner counts as hidden less than 2.6 to either side of a palm and less than 6 behind it.
    // With the palm at (0, 5), a winner at (2, 8) is filmed from the side, one at (3, 8) is not.
    const bool isHidden = std::ranges::any_of(Trees(), [&](Vec2 palm) {
        return std::abs(place.x - palm.x) < Leaves && place.y > palm.y && place.y < palm.y + Depth;
    });
    if (isHidden) rig.FrameBelowMessage(Ground::ToWorld(place, 0.5f), Side);
    return isHidden;
}

bool HotPotatoGame::IsGround(Vec2 point) const { return glm::length(point) < FenceRadius - 0.3f; }

std::vector<Vec2> HotPotatoGame::Trees() const {
    std::vector<Vec2> places;
    for (int palm = 0; palm < 6; ++palm) {
        // Six palms, 60 degrees apart and just outside the fence, so they need no obstacles.
        // Nothing here is random: the beach and EndShot get the same places from separate calls.
        const Vec2 place = Plane::OfAngle(Tau * (static_cast<float>(palm) + 0.3f) / 6 + 0.4f) * (FenceRadius + 0.55f);
        if (place.y >= -2) places.push_back(place); // leave out palms in front, which would hide the game
    }
    return places;
}

void HotPotatoGame::OnRoundStarted() {
    // Holders and fuses are drawn at random, so only one machine may choose them.
    if (!Replica) LightBombs();
}

void HotPotatoGame::OnRoundEnded() {
    for (Bomb& bomb : bombs) Disarm(bomb);
}

// The time that the round's timer shows: seconds until the next explosion, or until the next wave of bombs.
float HotPotatoGame::TimerOverride() const {
    const Bomb* hottest = nullptr;
    for (const Bomb& bomb : bombs)
        if (bomb.Lit && (!hottest || bomb.Fuse < hottest->Fuse)) hottest = &bomb;
    if (hottest) return hottest->Fuse;
    return Round() && Round()->IsPlaying() ? breakTimer : 0;
}

// Lighting, giving and removing bombs

float HotPotatoGame::FuseOf(const NorbleBody& norble) const {
    // The first match is enough, as nobody holds two bombs: LightBombs picks different holders and
    // CanReceive turns holders away.
    for (const Bomb& bomb : bombs)
        if (bomb.Lit && bomb.Holder.Get() == &norble) return bomb.Fuse;
    return SafeFuse;
}

// Adding an entry can move the whole list in memory. References to other bombs must not be kept
// across this call, and it must not run inside a loop over the bombs.
HotPotatoGame::Bomb& HotPotatoGame::UnlitBomb() {
    const auto found = std::find_if(bombs.begin(), bombs.end(), [](const Bomb& bomb) { return !bomb.Lit; });
    return found != bombs.end() ? *found : bombs.emplace_back();
}

// Position and fuse stay as they are; Explode still uses the position afterwards.
void HotPotatoGame::Disarm(Bomb& bomb) {
    bomb.Lit = false;
    bomb.Holder = nullptr;
}

// There is no giver, so FeelReceived leaves out the sound, the feed entry and the statistic of a
// pass.
void HotPotatoGame::Light(Bomb& bomb, NorbleBody& holder, float fuse) {
    bomb.Fuse = bomb.FuseTotal = fuse;
    Hand(bomb, holder, nullptr, Ground::ToWorld(holder.Position, DropHeight));
}

// Starts the flight from the given point; Carry does the rest. The fuse is left alone, so a pass
// wins the new holder no time.
void HotPotatoGame::Hand(Bomb& bomb, NorbleBody& holder, NorbleBody* giver, Vec3 from) {
    bomb.Lit = true;
    bomb.Holder = holder;
    bomb.LastGiver = giver;
    bomb.SinceReceived = bomb.Flight = 0;
    bomb.From = bomb.Position = from;
    FeelReceived(holder, giver);
}

void HotPotatoGame::LightBombs() {
    NorbleList candidates = Round()->Norbles();
    // Works on a copy, so taking creatures out doesn't affect the round's own list.
    std::erase_if(candidates, [](const NorbleBody* norble) { return !norble->Collides(); });
    const auto alive = static_cast<int>(candidates.size());
    // One creature alone gets no bomb, two to five share one, and six or more get two.
    const int count = alive < 2 ? 0 : alive < CrowdForTwo ? 1 : 2;

    Round()->Hud().ShowMessageKey("hotpotato.lit", 1.1f, HudView::DangerColor); // replaced if the player gets a bomb
    BombsLit event;
    for (int lit = 0; lit < count; ++lit) {
        const auto chosen = candidates.begin() + Random::Range(0, static_cast<int>(candidates.size()));
        // Taken before the erase, which invalidates the iterator. The erase itself keeps a
        // creature from being drawn twice.
        NorbleBody& holder = **chosen;
        candidates.erase(chosen);
        Bomb& bomb = UnlitBomb();
        Light(bomb, holder, Random::Range(FuseMin, FuseMax));
        event.Bombs.push_back({IndexOfBomb(bomb), IndexOf(&holder), bomb.Fuse});
    }
    SendNetEvent(NetRecord::Event(event));
}

// What happens during play: fuses, passes and explosions

void HotPotatoGame::Tick(float dt, const NorbleList& norbles) {
    clock += dt;
    const bool playing = Round()->IsPlaying();
    const NorbleBody* player = Round()->Player();
    ScreenFx::SetDanger(playing && player && player->Collides() && Holds(*player) ? 0.55f : 0);
    if (!Replica)
        for (NorbleBody* norble : norbles)
            if (norble->Collides()) norble->GameSpeedScale = Holds(*norble) ? HolderSpeed : 1;
    if (playing && !Replica) TickWave(dt);
    for (Bomb& bomb : bombs) {
        if (!bomb.Lit) continue;
        // Where Replica is false, TickWave has already burned the fuse in this frame; doing it
        // here too would halve its time.
        if (playing && Replica) Burn(bomb, dt);
        Carry(bomb, dt);
    }
}

void HotPotatoGame::TickWave(float dt) {
    bool anyLit = false;
    for (Bomb& bomb : bombs) {
        if (!bomb.Lit) continue;
        // Set even if the bomb goes out further down, so a break starts in the next frame at the
        // earliest.
        anyLit = true;
        Burn(bomb, dt);
        // If the holder left play in another way, the bomb goes out without a blast. TryPass and
        // Explode both rely on a holder being there.
        if (!bomb.Holder || !bomb.Holder->Collides()) {
            Disarm(bomb);
            continue;
        }
        TryPass(bomb); // try this before the explosion: a touch at the last moment still saves the holder
        // A bomb passed on with its fuse at 0 explodes right here, on the new holder.
        if (bomb.Fuse <= 0) Explode(bomb);
    }
    // Stands after the loop because LightBombs may enlarge the list of bombs.
    if (!anyLit && Round()->AliveCount() >= 2) TickBreak(dt);
}

// The first call announces the break and sets the timer, and the following ones count down. Going
// back to 0 before lighting readies it for the next break.
void HotPotatoGame::TickBreak(float dt) {
    if (breakTimer <= 0) {
        breakTimer = BreakTime;
        BeginBreak();
        SendNetEvent(NetRecord::Event(BombBreak{}));
    }
    breakTimer -= dt;
    if (breakTimer > 0) return;
    breakTimer = 0;
    LightBombs();
}

void HotPotatoGame::BeginBreak() {
    Round()->Hud().ShowMessageKey("hotpotato.next", 1.2f, HudView::WarningColor);
    Sfx::Play(SfxId::Break, 0.8f);
}

void HotPotatoGame::Burn(Bomb& bomb, float dt) {
    const float before = bomb.Fuse;
    bomb.Fuse = std::max(0.0f, bomb.Fuse - dt);
    bomb.SinceReceived += dt;
    // Ticks when the rounded-up seconds change: from 3.01 to 2.99 they go from 4 to 3. That gives
    // ticks at about 4, 3, 2 and 1 s, but none at 0, where the explosion follows.
    if (bomb.Fuse <= 0 || bomb.Fuse > LastTicks || std::ceil(bomb.Fuse) == std::ceil(before)) return;
    const NorbleBody* holder = bomb.Holder.Get();
    const bool mine = holder && holder->IsPlayer;
    Sfx::PlayAt(SfxId::FuseTick, holder ? Ground::ToWorld(holder->Position, 1.2f) : Vec3(0.0f), mine ? 1 : 0.5f,
                1 + (LastTicks - bomb.Fuse) * 0.08f);
    if (mine) Haptics::Selection();
}

// Needs a bomb with a holder. Turns away creatures out of play, ghosts and those who already hold
// a bomb, and for a while the one who just gave it, so that a pair in contact doesn't swap it back
// and forth.
bool HotPotatoGame::CanReceive(const Bomb& bomb, const NorbleBody& norble) const {
    const NorbleBody& giver = *bomb.Holder;
    if (&norble == &giver || !norble.Collides() || norble.GhostTimer > 0 || Holds(norble)) return false;
    if (&norble == bomb.LastGiver.Get() && bomb.SinceReceived < NoPassBack) return false;
    // Two creatures with a radius of 0.5 pass at a distance of up to 1.12. Comparing squares
    // avoids the root.
    const float reach = giver.Radius + norble.Radius + TouchMargin;
    return Plane::LengthSquared(norble.Position - giver.Position) <= reach * reach;
}

void HotPotatoGame::TryPass(Bomb& bomb) {
    if (bomb.SinceReceived < PassCooldown) return;
    const NorbleList& norbles = Round()->Norbles();
    // Takes the first match in the round's order, not the nearest creature.
    const auto receiver = std::find_if(norbles.begin(), norbles.end(),
                                       [&](const NorbleBody* norble) { return CanReceive(bomb, *norble); });
    if (receiver == norbles.end()) return;
    // Read before Hand, which overwrites the holder.
    NorbleBody* giver = bomb.Holder.Get();
    BombEffects::Passed(bomb.Position);
    Hand(bomb, **receiver, giver, bomb.Position);
    SendNetEvent(NetRecord::Event(BombPassed{IndexOfBomb(bomb), IndexOf(giver), IndexOf(*receiver)}));
}

void HotPotatoGame::FeelReceived(NorbleBody& holder, const NorbleBody* giver) {
    if (holder.Visual) holder.Visual->OnBump({0, 1}, 4, false);
    if (holder.IsPlayer) {
        Round()->Hud().ShowMessageKey("hotpotato.you_have", 1.1f, HudView::DangerColor);
        Haptics::Impact(true);
        ScreenFx::Pulse({1, 0.35f, 0.2f}, 0.5f, 0.5f);
    }
    // What follows belongs to passes only; a freshly lit bomb has no giver.
    if (!giver) return;
    Sfx::PlayAt(SfxId::BombPass, Ground::ToWorld(holder.Position, 1), holder.IsPlayer || giver->IsPlayer ? 1 : 0.6f,
                Sfx::Vary(60));
    Round()->Hud().AddFeed(Loc::Format("hotpotato.passed", {NameOf(*giver), NameOf(holder)}));
    if (!giver->IsPlayer) return;
    Haptics::Impact(false);
    Progression::Count(Stat::PotatoPass);
}

void HotPotatoGame::Explode(Bomb& bomb) {
    // Must be fetched before Disarm clears the holder.
    NorbleBody& victim = *bomb.Holder;
    Disarm(bomb);
    SendNetEvent(NetRecord::Event(BombExploded{IndexOfBomb(bomb), IndexOf(&victim), victim.Position}));
    Blast(bomb.Position, victim.Position, &victim);
    victim.Vanish();
    Round()->Eliminate(&victim, "hotpotato.you_boom", "hotpotato.boom");
    Haptics::Impact(true);
}

void HotPotatoGame::Blast(Vec3 center, Vec2 ground, const NorbleBody* victim) {
    const bool mine = victim && victim->IsPlayer;
    BombEffects::Exploded(center, ground, BlastRadius);
    Round()->Rig().Shake(0.5f);
    Sfx::PlayAt(SfxId::Explosion, center, 1, Sfx::Vary(40));
    ScreenFx::Flash({1, 0.8f, 0.5f}, mine ? 0.6f : 0.3f, 0.3f);
    ScreenFx::Punch(mine ? 1 : 0.5f);
    // Elsewhere Explode gives this impact itself, so it isn't doubled here.
    if (Replica && mine) Haptics::Impact(true);

    for (NorbleBody* norble : Round()->Norbles()) {
        const float distance = Plane::Distance(norble->Position, ground);
        if (norble == victim || !norble->Collides() || distance > BlastRadius) continue;
        // Almost at the centre there is no usable direction, and dividing by the distance could
        // yield NaN, so a random one is taken.
        const Vec2 away =
            distance > 0.01f ? (norble->Position - ground) / distance : Plane::OfAngle(Random::Range(0.0f, Tau));
        if (!Replica) {
            // The push falls evenly from 13 at the centre to 5 at the rim, so it is 9 halfway. A
            // replica shows just the bump and leaves speed and stun alone.
            norble->Velocity += away * Lerp(CenterPush, RimPush, distance / BlastRadius);
            norble->Stun(BlastStun);
        }
        if (norble->Visual) norble->Visual->OnBump(-away, 9, distance < 2);
    }
}

// How bombs move and pulse above their holders' heads

float HotPotatoGame::Pulse(const Bomb& bomb) const {
    // The rate rises from 2 at a fuse of 8 s or more to 8 at the end. As the sine's sign is
    // dropped, beats come about every 1.6 s at first and every 0.4 s at last. The sixth power
    // narrows them to short peaks: 0.7 becomes 0.12.
    const float rate = (16 - 12 * Clamp01(bomb.Fuse / 8)) * 0.5f;
    return std::pow(std::abs(std::sin(clock * rate)), 6.0f);
}

float HotPotatoGame::Scale(const Bomb& bomb) const {
    // A beat enlarges the bomb by 5 % while the fuse has 6 s or more, and by up to 18 % when it
    // runs out.
    return 1.15f * (1 + Pulse(bomb) * (0.18f - 0.13f * Clamp01(bomb.Fuse / 6)));
}

void HotPotatoGame::Carry(Bomb& bomb, float dt) {
    if (!bomb.Holder) return;
    bomb.Flight = std::min(1.0f, bomb.Flight + dt / FlightTime);
    const Vec3 head = CrownOf(*bomb.Holder);
    // Moves from the starting point to the head, which may itself be moving, with an arc that is
    // 1.6 high halfway. Once Flight reaches 1, start and arc drop out and the bomb sticks to the
    // head.
    bomb.Position = bomb.From + (head - bomb.From) * bomb.Flight + Up * (std::sin(bomb.Flight * Pi) * 1.6f);

    const bool hot = bomb.Fuse < 3.5f;
    // Each bomb has its own label id, so two countdowns don't replace each other. The distance
    // grows with the scale to keep the label above the swelling bomb, and rounding up shows 1
    // until the fuse is empty.
    Round()->Hud().Labels().Tag(FirstTag + IndexOfBomb(bomb), bomb.Position + Up * (1.9f * Scale(bomb)),
                                Loc::Culture().Show(static_cast<int>(std::ceil(bomb.Fuse))),
                                hot ? HotLabel : Color::White, hot ? 1 + 0.25f * Pulse(bomb) : 0.85f);
}
