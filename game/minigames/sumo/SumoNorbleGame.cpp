/*
 * Runs a match on the shrinking island: it announces and drops rings on schedule and eliminates
 * bodies that leave the ground. The host does this in Tick. A replica skips the schedule and the
 * eliminations and catches up in NetRead, which goes through the same Warn and DropRing, so that
 * messages, sounds and shaking come along. The counters here and the arena's rings have to agree,
 * which is why ResetLevel resets both.
 */
#include "game/minigames/sumo/SumoNorbleGame.h"

#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/net/NetRecord.h"
#include "game/scene/CameraRig.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>

namespace {
// State that the host sends to its clients.
struct SumoState {
    int ShrinksDone = 0;
    bool Warned = false, SuddenDeath = false;
    float Elapsed = 0; // seconds since play began

    // The order of these calls is the layout of the message, so host and clients must have the
    // same one.
    void Describe(NetFields& field) {
        field.Byte(ShrinksDone);
        field.Bool(Warned);
        field.Bool(SuddenDeath);
        field.Float(Elapsed, 0, NetFields::Day);
    }
};
} // namespace

IArenaInfo* SumoNorbleGame::Arena() { return arena; }

void SumoNorbleGame::Build() {
    // ResetLevel calls this again, so an existing arena is kept.
    if (!arena) arena = &SceneObject::Create("SumoArena", &Object()).Add<SumoArena>();
}

void SumoNorbleGame::ResetLevel() {
    Build();
    arena->ResetArena();
    warned = suddenDeath = false;
    elapsed = 0;
    shrinksDone = 0;
}

Vec2 SumoNorbleGame::GetSpawnPoint(int index, int count) const {
    // Few players start closer together: two at 4.6 * 0.7 = 3.22 units from the centre, four at
    // 3.91, more at 4.6.
    return OnStartCircle(index, count, SpawnRadius * (count <= 2 ? 0.7f : count <= 4 ? 0.85f : 1.0f));
}

void SumoNorbleGame::Tick(float dt, const NorbleList& norbles) {
    const bool playing = Round()->IsPlaying();
    if (playing && !Replica) TickSchedule(dt);
    // Replicas run this too, because rings that fall in sudden death are not counted in the host's
    // state.
    if (playing || Round()->AliveCount() == 0) arena->Tick(dt); // after the round, the ground under the winner stays
    if (Replica) return;
    for (NorbleBody* norble : norbles) {
        if (!norble->Collides()) continue;
        // A body of radius 0.5 falls once its centre is more than 0.075 units past the edge.
        if (glm::length(norble->Position) <= arena->CurrentRadius() + norble->Radius * EdgeTolerance) continue;
        norble->FallBehind = norble->Position.y > 0.3f;
        norble->BeginFall();
        Round()->Eliminate(norble);
    }
}

void SumoNorbleGame::TickSchedule(float dt) {
    elapsed += dt;
    if (suddenDeath || !arena->CanShrink()) return;
    // Counting from the start of play keeps delays from adding up. The first ring is announced at
    // 12.5 seconds and falls at 15, the second at 27.5 and 30, and the fifth falls at 75.
    const float next = ShrinkInterval * static_cast<float>(shrinksDone + 1);
    if (!warned && elapsed >= next - WarningTime) Warn();
    if (elapsed >= next) DropRing();
}

void SumoNorbleGame::Warn() {
    warned = true;
    arena->BeginWarning();
    if (Round()) Round()->Hud().ShowMessageKey("sumo.shrinking", 1.5f, HudView::WarningColor);
    Sfx::Play(SfxId::Shrink, 0.9f);
}

void SumoNorbleGame::DropRing() {
    arena->DropOuterRing();
    warned = false;
    ++shrinksDone;
    if (Round()) Round()->Rig().Shake(0.3f);
    Sfx::Play(SfxId::RingDrop);
    ScreenFx::Punch(0.5f);
}

TimeUpAction SumoNorbleGame::OnTimeUp() {
    suddenDeath = true;
    arena->StartSuddenDeath();
    return TimeUpAction::SuddenDeath;
}

void SumoNorbleGame::OnRoundEnded() { arena->EndWarning(); }

void SumoNorbleGame::FrameCamera(CameraRig& rig, bool instant) {
    // The lower limit keeps the camera from closing in further as the last ring shrinks to
    // nothing.
    if (arena) rig.FrameCircle(arena->Center(), std::max(3.0f, arena->CurrentRadius()), instant);
}

// Tells bots where there is ground. A ring that is about to fall no longer counts.
bool SumoNorbleGame::IsGround(Vec2 point) const { return !arena || glm::length(point) < arena->SafeRadius(); }

void SumoNorbleGame::NetWrite(NetWriter& state) const {
    NetRecord::Write(state, SumoState{shrinksDone, warned, suddenDeath, elapsed});
}

void SumoNorbleGame::NetRead(NetReader& state) {
    const auto told = NetRecord::Read<SumoState>(state);
    elapsed = told.Elapsed;
    if (!arena) return;
    while (shrinksDone < told.ShrinksDone && arena->CanShrink()) DropRing();
    // The host's state still holds the last warning after the round has ended.
    if (told.Warned && !warned && Round()->Phase() < RoundPhase::Ending) Warn();
    // Must happen once only, since StartSuddenDeath resets the drop timer.
    if (told.SuddenDeath && !suddenDeath) {
        suddenDeath = true;
        arena->StartSuddenDeath();
    }
}
