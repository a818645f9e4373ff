/*
 * Carries the game from the host to its clients in two ways. The state, written by NetWrite and
 * applied by NetRead, lists the scores and the drops that aren't gone, and it overrides what the
 * client has. Events tell of spills and losses as they happen, so that the client can show them.
 * Drops are matched by the host's id, creatures by their index.
 */
#include "game/minigames/drops/DropGrabMessages.h"

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/minigames/drops/DropGrabGame.h"

#include <algorithm>

namespace {
constexpr int MostDrops = 255; // the most drops that a client shows at a time
} // namespace

void DropGrabGame::NetWrite(NetWriter& state) const {
    DropGrabState told{.Downpour = downpour};
    if (Round())
        for (const NorbleBody* norble : Round()->Norbles()) told.Scores.push_back(Score(*norble));
    for (const DropField::Drop& drop : field->Drops())
        if (drop.State != DropState::Gone)
            told.Drops.push_back({drop.Id, drop.State, drop.Value, drop.Position, IndexOf(drop.Collector.Get())});
    NetRecord::Write(state, told);
}

void DropGrabGame::NetRead(NetReader& state) {
    const auto told = NetRecord::Read<DropGrabState>(state);
    // Compared before the flag is overwritten, so that the announcement comes only when the
    // downpour starts and not with each state.
    if (told.Downpour && !downpour && Round()) BeginDownpour();
    downpour = told.Downpour;
    for (std::size_t index = 0; index < told.Scores.size(); ++index)
        if (const NorbleBody* norble = BodyAt(static_cast<int>(index))) SetDrops(*norble, told.Scores[index]);

    for (const DropGrabState::Drop& record : told.Drops) {
        DropField::Drop* drop = field->Find(record.Id);
        if (!drop) {
            // An unknown drop that is already being collected is skipped, because Rain would let
            // it fall from the sky once more.
            if (record.State == DropState::Collected) continue;
            drop = &field->Rain(record.Position, record.Value);
            // Replaces the local id with the host's, by which later states find this drop.
            drop->Id = record.Id;
            if (record.State == DropState::Landed) field->ForceLanded(*drop, record.Position);
        } else if (record.State == DropState::Collected && drop->State != DropState::Collected) {
            if (NorbleBody* collector = BodyAt(record.Collector))
                Swallow(*drop, *collector);
            else
                field->Hide(*drop);
        } else if (record.State == DropState::Landed && drop->State == DropState::Falling) {
            field->ForceLanded(*drop, record.Position);
        }
    }
    // Hides what the host no longer lists, but lets a collected drop finish its short flight to
    // the mouth.
    for (DropField::Drop& drop : field->Drops())
        if (drop.State != DropState::Collected
            && std::none_of(told.Drops.begin(), told.Drops.end(), [&](auto& record) { return record.Id == drop.Id; }))
            field->Hide(drop);
}

void DropGrabGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    if (kind == static_cast<int>(DropGrabEvent::Spill)) Follow(NetRecord::Read<DropsSpilled>(event));
    if (kind == static_cast<int>(DropGrabEvent::Lost)) Follow(NetRecord::Read<DropsLost>(event));
}

void DropGrabGame::Follow(const DropsLost& told) {
    const NorbleBody* norble = BodyAt(told.Victim);
    if (norble && told.Lost > 0) ShowLost(*norble, told.Lost);
}

void DropGrabGame::Follow(const DropsSpilled& told) {
    const NorbleBody *victim = BodyAt(told.Victim), *hitter = BodyAt(told.Hitter);
    if (!victim || !hitter) return;
    const auto& drops = field->Drops();
    auto live = std::count_if(drops.begin(), drops.end(), [](auto& drop) { return drop.State != DropState::Gone; });
    for (const DropsSpilled::Drop& drop : told.Drops) {
        // A state may have brought this drop already. The count goes up only for drops that aren't
        // known yet: with 254 live, one more is sprayed and the next is left out.
        if (field->Find(drop.Id) || live++ >= MostDrops) continue;
        SprayFrom(*victim, drop.Direction, drop.Speed, drop.Lift, drop.Value).Id = drop.Id;
    }
    ShowSpilled(*hitter, *victim, told.Lost);
}
