// What clients are told of a drop hunt.

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/minigames/DropGrabGame.h"
#include "game/net/NetCodec.h"

#include <algorithm>

namespace {
constexpr int MostDrops = 255; // in one state, and on a client at any time

struct DropRecord {
    int Id;
    int State, Value;
    Vec2 Position;
    int Collector;
};
} // namespace

void DropGrabGame::NetWrite(NetWriter& state) const {
    state.WriteBool(downpour);
    const NorbleList none;
    const NorbleList& norbles = Round() ? Round()->Norbles() : none;
    state.WriteByte(static_cast<int>(norbles.size()));
    for (const NorbleBody* norble : norbles) state.WriteByte(std::min(Score(*norble), 255));

    const auto& drops = field->Drops();
    const auto live =
        std::count_if(drops.begin(), drops.end(), [](auto& drop) { return drop.State != DropState::Gone; });
    int left = static_cast<int>(std::min<std::ptrdiff_t>(live, MostDrops));
    state.WriteByte(left);
    for (const DropField::Drop& drop : drops) {
        if (drop.State == DropState::Gone || left-- <= 0) continue;
        state.WriteUShort(drop.Id);
        state.WriteByte(static_cast<int>(drop.State));
        state.WriteByte(drop.Value);
        state.WriteQVector2(drop.Position);
        state.WriteSByte(IndexOf(drop.Collector.Get()));
    }
}

void DropGrabGame::NetRead(NetReader& state) {
    const bool pours = state.ReadBool();
    std::vector<int> scores(static_cast<std::size_t>(state.ReadByte()));
    for (int& score : scores) score = state.ReadByte();
    std::vector<DropRecord> records(static_cast<std::size_t>(state.ReadByte()));
    for (DropRecord& record : records) {
        record.Id = state.ReadUShort();
        record.State = state.ReadByte();
        record.Value = std::clamp(state.ReadByte(), 1, DropField::GoldenValue);
        record.Position = state.ReadQVector2();
        record.Collector = state.ReadSByte();
    }

    if (pours && !downpour && Round()) BeginDownpour();
    downpour = pours;
    for (std::size_t index = 0; index < scores.size(); ++index)
        if (const NorbleBody* norble = BodyAt(static_cast<int>(index))) PurseOf(*norble).Drops = scores[index];

    for (const DropRecord& record : records) {
        if (record.State > static_cast<int>(DropState::Collected)) continue;
        const auto told = static_cast<DropState>(record.State);
        DropField::Drop* drop = field->Find(record.Id);
        if (!drop) {
            if (told == DropState::Collected) continue;
            drop = &field->Rain(record.Position, record.Value);
            drop->Id = record.Id;
            if (told == DropState::Landed) field->ForceLanded(*drop, record.Position);
        } else if (told == DropState::Collected && drop->State != DropState::Collected) {
            NorbleBody* collector = BodyAt(record.Collector);
            if (collector)
                Swallow(*drop, *collector);
            else
                field->Hide(*drop);
        } else if (told == DropState::Landed && drop->State == DropState::Falling) {
            field->ForceLanded(*drop, record.Position);
        }
    }
    for (DropField::Drop& drop : field->Drops())
        if (drop.State != DropState::Collected
            && std::none_of(records.begin(), records.end(), [&](auto& record) { return record.Id == drop.Id; }))
            field->Hide(drop);
}

void DropGrabGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    if (kind == static_cast<int>(DropGrabEvent::Spill)) ReadSpill(event);
    if (kind == static_cast<int>(DropGrabEvent::Lost)) ReadLost(event);
}

void DropGrabGame::ReadLost(NetReader& event) {
    const NorbleBody* norble = BodyAt(event.ReadByte());
    const int lost = event.ReadByte();
    if (norble && lost > 0) ShowLost(*norble, lost);
}

void DropGrabGame::ReadSpill(NetReader& event) {
    const NorbleBody *victim = BodyAt(event.ReadByte()), *hitter = BodyAt(event.ReadByte());
    const int lost = event.ReadByte(), count = event.ReadByte();
    event.Need(count * 8);
    if (!victim || !hitter) return;
    const auto& drops = field->Drops();
    auto live = std::count_if(drops.begin(), drops.end(), [](auto& drop) { return drop.State != DropState::Gone; });
    for (int spilled = 0; spilled < count; ++spilled) {
        const int id = event.ReadUShort();
        const int value = std::clamp(event.ReadByte(), 1, DropField::GoldenValue);
        const Vec2 direction = event.ReadAngle();
        const float speed = event.ReadQ(), lift = event.ReadQ();
        if (field->Find(id) || live++ >= MostDrops) continue;
        SprayFrom(*victim, direction, speed, lift, value).Id = id;
    }
    ShowSpilled(*hitter, *victim, lost);
}
