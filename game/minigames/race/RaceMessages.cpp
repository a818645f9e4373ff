/*
 * Carries the race from the host to its clients. NetWrite packs the state and NetRead merges it
 * into the client's own simulation, while NetEvent handles single announcements as they happen: a
 * coming boulder or a racer's finish. Racers and sweepers are matched by their position in the
 * lists, so both ends must keep the same order.
 */
#include "game/minigames/race/RaceMessages.h"

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/minigames/race/RaceGame.h"

#include <algorithm>
#include <cmath>

namespace {
// A client moves doors and sweepers by itself. It corrects them only when they differ from the host's by more than
// this.
constexpr float TimeTolerance = 0.12f, AngleTolerance = Radians(4);
} // namespace

void RaceGame::NetWrite(NetWriter& state) const {
    RaceState told{.HurryLeft = hurryLeft, .TrackTime = track->Time};
    for (const RaceTrack::Sweeper& sweeper : track->Sweepers()) told.SweeperAngles.push_back(sweeper.Angle);
    for (const Racer& racer : racers)
        told.Racers.push_back({racer.Best, racer.Checkpoint, racer.FinishTime >= 0, racer.FinishTime});
    for (const NorbleBody* norble : finishOrder) told.FinishOrder.push_back(IndexOf(norble));
    NetRecord::Write(state, told);
}

void RaceGame::NetRead(NetReader& state) {
    const auto told = NetRecord::Read<RaceState>(state);
    hurryLeft = told.HurryLeft;
    if (std::abs(track->Time - told.TrackTime) > TimeTolerance) track->Time = told.TrackTime;
    for (std::size_t index = 0; index < std::min(told.SweeperAngles.size(), track->Sweepers().size()); ++index) {
        float& angle = track->Sweepers()[index].Angle;
        // Angles grow without wrapping, so compare them on the circle: 6.3 against 0.02 differs by
        // 6.28, which is nearly a whole turn and leaves the bar alone.
        if (std::abs(std::remainder(told.SweeperAngles[index] - angle, Tau)) > AngleTolerance)
            angle = told.SweeperAngles[index];
    }
    for (std::size_t index = 0; index < std::min(told.Racers.size(), racers.size()); ++index) {
        const RaceState::Racer& record = told.Racers[index];
        Racer& racer = racers[index];
        // Compare before the record overwrites Checkpoint, or a newly reached one would never be
        // shown.
        if (racer.Checkpoint < record.Checkpoint && Round()->IsPlaying())
            ShowCheckpoint(*BodyAt(static_cast<int>(index)));
        racer.Best = record.Best;
        racer.Checkpoint = record.Checkpoint;
        // An unfinished record leaves the time alone, so a finish already learned from NetEvent
        // isn't undone.
        if (record.Finished) racer.FinishTime = record.FinishTime;
    }
    finishOrder.clear();
    for (const int index : told.FinishOrder)
        if (NorbleBody* norble = BodyAt(index); norble && !Contains(finishOrder, norble)) finishOrder.push_back(norble);
}

void RaceGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    if (kind == static_cast<int>(RaceEvent::Boulder)) {
        const auto told = NetRecord::Read<BoulderAnnounced>(event);
        if (told.Boulder >= 0) track->Warn(told.Boulder, told.Lane, told.FromRight ? 1.0f : -1.0f);
    }
    if (kind != static_cast<int>(RaceEvent::Finish)) return;
    const auto told = NetRecord::Read<RacerFinished>(event);
    NorbleBody* norble = BodyAt(told.Racer);
    // Places count from 1. The null test must come before told.Racer is used as an index below.
    if (!norble || told.Place < 1 || told.Place > static_cast<int>(racers.size())) return;
    if (!Contains(finishOrder, norble)) finishOrder.push_back(norble);
    Racer& racer = racers[static_cast<std::size_t>(told.Racer)];
    // The client's own play time serves until a state record brings the host's.
    if (racer.FinishTime < 0) racer.FinishTime = Round()->PlayTime();
    CrossLine(*norble, told.Place);
}
