/*
 * Keeps the bombs of clients in step with the host's. NetWrite packs the break timer and the whole
 * bomb list into a snapshot, and NetRead applies it, while NetEvent handles single moments that
 * also bring messages, sounds and effects. Both paths look bombs up through BombAt, so a bomb's
 * place in the list is its identity and has to match on both sides. The snapshot sets right
 * whatever the events left different.
 */
#include "game/minigames/hotpotato/HotPotatoMessages.h"

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/minigames/hotpotato/BombEffects.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/scene/Ground.h"
#include "game/scene/sound/Sfx.h"

#include <cmath>

namespace {
// Seconds by which a client's fuses may differ from the host's before they are corrected.
constexpr float FuseTolerance = 0.25f;
} // namespace

// The pointer leads into the vector, so a later call that grows the list can invalidate it. Finish
// with one bomb before asking for the next. Index 2 on an empty list creates three bombs.
HotPotatoGame::Bomb* HotPotatoGame::BombAt(int index) {
    if (!Round() || index < 0 || index >= static_cast<int>(Round()->Norbles().size()))
        return nullptr; // refuse the index: nobody holds two bombs, so there are never more bombs than participants
    while (static_cast<int>(bombs.size()) <= index) bombs.emplace_back();
    return &bombs[static_cast<std::size_t>(index)];
}

void HotPotatoGame::NetWrite(NetWriter& state) const {
    HotPotatoState told{.BreakTimer = breakTimer};
    // Unlit bombs are written too, with holder -1, because leaving one out would shift the index
    // of those after it.
    for (const Bomb& bomb : bombs)
        told.Bombs.push_back({bomb.Lit, bomb.Lit ? IndexOf(bomb.Holder.Get()) : -1, bomb.Fuse, bomb.FuseTotal});
    NetRecord::Write(state, told);
}

void HotPotatoGame::NetRead(NetReader& state) {
    const auto told = NetRecord::Read<HotPotatoState>(state);
    breakTimer = told.BreakTimer;
    for (std::size_t index = 0; index < told.Bombs.size(); ++index) {
        Bomb* bomb = BombAt(static_cast<int>(index));
        const auto& [lit, holder, fuse, fuseTotal] = told.Bombs[index];
        if (bomb && lit) Follow(*bomb, BodyAt(holder), fuse, fuseTotal);
        if (bomb && !lit) Disarm(*bomb);
    }
}

void HotPotatoGame::Follow(Bomb& bomb, NorbleBody* holder, float fuse, float fuseTotal) {
    // A bomb that was unlit here begins its fall above the holder, or above the middle if there is
    // no holder.
    if (!bomb.Lit) {
        bomb.Flight = 0;
        bomb.From = bomb.Position = Ground::ToWorld(holder ? holder->Position : Vec2(0.0f), DropHeight);
    }
    // Runs only on a change, or else each snapshot would restart SinceReceived and forget
    // LastGiver, which the snapshot doesn't carry.
    if (!bomb.Lit || bomb.Holder.Get() != holder) {
        bomb.Lit = true;
        bomb.Holder = holder;
        bomb.LastGiver = nullptr;
        bomb.SinceReceived = 0;
    }
    bomb.FuseTotal = fuseTotal;
    // With 5 seconds told, a local 5.2 stays, but 5.3 becomes 5.
    if (std::abs(bomb.Fuse - fuse) > FuseTolerance) bomb.Fuse = fuse;
}

void HotPotatoGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    switch (static_cast<HotPotatoEvent>(kind)) {
    case HotPotatoEvent::Lit:
        return Follow(NetRecord::Read<BombsLit>(event));
    case HotPotatoEvent::Passed:
        return Follow(NetRecord::Read<BombPassed>(event));
    case HotPotatoEvent::Exploded:
        return Follow(NetRecord::Read<BombExploded>(event));
    case HotPotatoEvent::Break:
        return BeginBreak();
    }
}

void HotPotatoGame::Follow(const BombsLit& told) {
    Round()->Hud().ShowMessageKey("hotpotato.lit", 1.1f, HudView::DangerColor);
    for (const BombsLit::Bomb& lit : told.Bombs) {
        Bomb* bomb = BombAt(lit.Index);
        NorbleBody* holder = BodyAt(lit.Holder);
        if (bomb && holder) Light(*bomb, *holder, lit.Fuse);
    }
    Sfx::Play(SfxId::BombLit);
}

void HotPotatoGame::Follow(const BombPassed& told) {
    Bomb* bomb = BombAt(told.Bomb);
    NorbleBody *giver = BodyAt(told.Giver), *holder = BodyAt(told.Holder);
    if (!bomb || !holder) return;
    // The position of an unlit bomb is out of date, so the flight then starts 2 units above the
    // new holder.
    const Vec3 from = bomb->Lit ? bomb->Position : Ground::ToWorld(holder->Position, 2);
    BombEffects::Passed(from);
    Hand(*bomb, *holder, giver, from);
}

void HotPotatoGame::Follow(const BombExploded& told) {
    Bomb* bomb = BombAt(told.Bomb);
    // Choose the center before Disarm, since the choice depends on Lit.
    const Vec3 center = bomb && bomb->Lit ? bomb->Position : Ground::ToWorld(told.Position, 1.6f);
    if (bomb) Disarm(*bomb);
    Blast(center, told.Position, BodyAt(told.Victim));
}
