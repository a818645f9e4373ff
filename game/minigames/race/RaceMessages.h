#pragma once

#include "game/minigames/race/RaceTrack.h"
#include "game/net/NetRecord.h"

// Messages from the host to its clients about a race. Racers are given by their index among the round's participants.

enum class RaceEvent { Finish = 1, Boulder };

struct RaceState {
    struct Racer {
        float Best = 0; // the farthest y that the racer reached on the ground
        int Checkpoint = 0;
        bool Finished = false;
        float FinishTime = 0; // seconds of play at which the racer finished

        void Describe(NetFields& field) {
            field.Q(Best);
            field.Byte(Checkpoint, 0, static_cast<int>(RaceTrack::Checkpoints().size()) - 1);
            field.Bool(Finished);
            field.Time(FinishTime);
        }
    };

    float HurryLeft = -1;             // seconds left for the others after the first finish; below 0 before it
    float TrackTime = 0;              // the track's clock in seconds, which moves the doors
    std::vector<float> SweeperAngles; // angle of each sweeper's first bar, in radians
    std::vector<Racer> Racers;
    std::vector<int> FinishOrder;

    void Describe(NetFields& field) {
        field.Float(HurryLeft, -1, NetFields::Day);
        field.Float(TrackTime, 0, NetFields::Day);
        field.List(SweeperAngles, [&](float& angle) { field.Float(angle, -NetFields::Day, NetFields::Day); });
        field.List(Racers);
        field.List(FinishOrder, [&](int& racer) { field.Index(racer); });
    }
};

struct RacerFinished {
    static constexpr auto Kind = RaceEvent::Finish;

    int Racer = -1, Place = 0;

    void Describe(NetFields& field) {
        field.Index(Racer);
        field.Byte(Place);
    }
};

// Tells clients that a boulder will come soon.
struct BoulderAnnounced {
    static constexpr auto Kind = RaceEvent::Boulder;

    int Boulder = -1;
    float Lane = 0; // y at which the boulder crosses the course
    bool FromRight = false;

    void Describe(NetFields& field) {
        field.Index(Boulder, RaceTrack::BoulderCount);
        field.Q(Lane);
        field.Bool(FromRight);
    }
};
