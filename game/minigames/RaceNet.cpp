// What clients are told of a race.

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/minigames/RaceGame.h"
#include "game/minigames/RaceTrack.h"
#include "game/net/NetCodec.h"

#include <algorithm>
#include <cmath>

namespace {
// A client's doors and bars run by themselves. They jump only when they are clearly off.
constexpr float TimeTolerance = 0.12f, AngleTolerance = Radians(4);
constexpr float LongestMatch = 86400;       // seconds that a host may claim
constexpr float WidestAngle = LongestMatch; // radians, likewise
} // namespace

void RaceGame::NetWrite(NetWriter& state) const {
    state.WriteFloat(hurryLeft);
    state.WriteFloat(track->Time);
    state.WriteByte(static_cast<int>(track->Sweepers().size()));
    for (const RaceTrack::Sweeper& sweeper : track->Sweepers()) state.WriteFloat(sweeper.Angle);
    state.WriteByte(static_cast<int>(racers.size()));
    for (const Racer& racer : racers) {
        state.WriteQ(racer.Best);
        state.WriteByte(racer.Checkpoint);
        state.WriteBool(racer.FinishTime >= 0);
        state.WriteTime(racer.FinishTime);
    }
    state.WriteByte(static_cast<int>(finishOrder.size()));
    for (const NorbleBody* norble : finishOrder) state.WriteByte(IndexOf(norble));
}

void RaceGame::NetRead(NetReader& state) {
    const float hurry = state.ReadFloat(-1, HurryTime, hurryLeft);
    const float time = state.ReadFloat(0, LongestMatch, track->Time);
    std::vector<float> angles(static_cast<std::size_t>(state.ReadByte()));
    for (float& angle : angles) angle = state.ReadFloat();
    std::vector<Racer> told(static_cast<std::size_t>(state.ReadByte()));
    for (Racer& racer : told) {
        racer.Best = state.ReadQ();
        racer.Checkpoint = std::min(state.ReadByte(), static_cast<int>(RaceTrack::Checkpoints().size()) - 1);
        const bool finished = state.ReadBool();
        const float finishTime = state.ReadTime();
        if (finished) racer.FinishTime = finishTime;
    }
    std::vector<int> order(static_cast<std::size_t>(state.ReadByte()));
    for (int& index : order) index = state.ReadByte();

    hurryLeft = hurry;
    if (std::abs(track->Time - time) > TimeTolerance) track->Time = time;
    for (std::size_t index = 0; index < std::min(angles.size(), track->Sweepers().size()); ++index) {
        RaceTrack::Sweeper& sweeper = track->Sweepers()[index];
        if (!(std::abs(angles[index]) < WidestAngle)) continue; // no number either
        if (std::abs(std::remainder(angles[index] - sweeper.Angle, Tau)) > AngleTolerance)
            sweeper.Angle = angles[index];
    }
    for (std::size_t index = 0; index < std::min(told.size(), racers.size()); ++index) {
        Racer& racer = racers[index];
        if (racer.Checkpoint < told[index].Checkpoint && Round()->IsPlaying())
            ShowCheckpoint(*BodyAt(static_cast<int>(index)));
        racer.Best = told[index].Best;
        racer.Checkpoint = told[index].Checkpoint;
        if (told[index].FinishTime >= 0) racer.FinishTime = told[index].FinishTime;
    }
    finishOrder.clear();
    for (const int index : order)
        if (NorbleBody* norble = BodyAt(index); norble && !Contains(finishOrder, norble)) finishOrder.push_back(norble);
}

void RaceGame::NetEvent(NetReader& event) {
    if (event.ReadByte() != static_cast<int>(RaceEvent::Finish) || !Round()) return;
    const int index = event.ReadByte(), place = event.ReadByte();
    NorbleBody* norble = BodyAt(index);
    if (!norble || place < 1 || place > static_cast<int>(racers.size())) return;
    if (!Contains(finishOrder, norble)) finishOrder.push_back(norble);
    Racer& racer = racers[static_cast<std::size_t>(index)];
    if (racer.FinishTime < 0) racer.FinishTime = Round()->PlayTime();
    CrossLine(*norble, place);
}
