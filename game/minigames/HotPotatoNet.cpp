// What clients are told of the bombs.

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/minigames/BombEffects.h"
#include "game/minigames/HotPotatoGame.h"
#include "game/net/NetCodec.h"
#include "game/scene/Ground.h"
#include "game/scene/Sfx.h"

#include <cmath>

namespace {
constexpr float FuseTolerance = 0.25f; // seconds a replica may differ from its host
}

struct HotPotatoGame::BombRecord {
    bool Lit;
    int Holder;
    float Fuse, FuseTotal;
};

HotPotatoGame::Bomb* HotPotatoGame::BombAt(int index) {
    if (!Round() || index >= static_cast<int>(Round()->Norbles().size())) return nullptr; // nobody holds two
    while (static_cast<int>(bombs.size()) <= index) bombs.emplace_back();
    return &bombs[static_cast<std::size_t>(index)];
}

void HotPotatoGame::NetWrite(NetWriter& state) const {
    state.WriteFloat(breakTimer);
    state.WriteByte(static_cast<int>(bombs.size()));
    for (const Bomb& bomb : bombs) {
        state.WriteBool(bomb.Lit);
        state.WriteSByte(bomb.Lit ? IndexOf(bomb.Holder.Get()) : -1);
        state.WriteFloat(bomb.Fuse);
        state.WriteFloat(bomb.FuseTotal);
    }
}

void HotPotatoGame::NetRead(NetReader& state) {
    const float hostBreak = state.ReadFloat(0, BreakTime, breakTimer);
    std::vector<BombRecord> records(static_cast<std::size_t>(state.ReadByte()));
    for (BombRecord& record : records) {
        record.Lit = state.ReadBool();
        record.Holder = state.ReadSByte();
        record.Fuse = state.ReadFloat(0, FuseMax, 0);
        record.FuseTotal = state.ReadFloat(0, FuseMax, 0);
    }
    breakTimer = hostBreak;
    for (std::size_t index = 0; index < records.size(); ++index)
        if (Bomb* bomb = BombAt(static_cast<int>(index))) Follow(*bomb, records[index]);
}

void HotPotatoGame::Follow(Bomb& bomb, const BombRecord& host) {
    if (!host.Lit) return Disarm(bomb);
    NorbleBody* holder = BodyAt(host.Holder);
    if (!bomb.Lit) {
        bomb.Flight = 0;
        bomb.From = bomb.Position = Ground::ToWorld(holder ? holder->Position : Vec2(0.0f), DropHeight);
    }
    if (!bomb.Lit || bomb.Holder.Get() != holder) {
        bomb.Lit = true;
        bomb.Holder = holder;
        bomb.LastGiver = nullptr;
        bomb.SinceReceived = 0;
    }
    bomb.FuseTotal = host.FuseTotal;
    if (std::abs(bomb.Fuse - host.Fuse) > FuseTolerance) bomb.Fuse = host.Fuse;
}

void HotPotatoGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    switch (static_cast<HotPotatoEvent>(kind)) {
    case HotPotatoEvent::Lit:
        return ReadLit(event);
    case HotPotatoEvent::Passed:
        return ReadPassed(event);
    case HotPotatoEvent::Exploded:
        return ReadExploded(event);
    case HotPotatoEvent::Break:
        return BeginBreak();
    }
}

void HotPotatoGame::ReadLit(NetReader& event) {
    const int count = event.ReadByte();
    event.Need(count * 6);
    for (int lit = 0; lit < count; ++lit) {
        Bomb* bomb = BombAt(event.ReadByte());
        NorbleBody* holder = BodyAt(event.ReadByte());
        const float fuse = event.ReadFloat(0, FuseMax, FuseMin);
        if (bomb && holder) Light(*bomb, *holder, fuse);
    }
    Round()->Hud().ShowMessageKey("hotpotato.lit", 1.1f, HudView::DangerColor);
    Sfx::Play(SfxId::BombLit);
}

void HotPotatoGame::ReadPassed(NetReader& event) {
    event.Need(3);
    Bomb* bomb = BombAt(event.ReadByte());
    NorbleBody *giver = BodyAt(event.ReadByte()), *holder = BodyAt(event.ReadByte());
    if (!bomb || !holder) return;
    const Vec3 from = bomb->Lit ? bomb->Position : Ground::ToWorld(holder->Position, 2);
    BombEffects::Passed(from);
    Hand(*bomb, *holder, giver, from);
}

void HotPotatoGame::ReadExploded(NetReader& event) {
    Bomb* bomb = BombAt(event.ReadByte());
    const NorbleBody* victim = BodyAt(event.ReadByte());
    const Vec2 ground = event.ReadQVector2();
    const Vec3 center = bomb && bomb->Lit ? bomb->Position : Ground::ToWorld(ground, 1.6f);
    if (bomb) Disarm(*bomb);
    Blast(center, ground, victim);
}
