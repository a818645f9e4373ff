#pragma once

#include "game/net/NetRecord.h"

// Messages from the host to its clients about a soccer match. Players are given by their index among the round's
// participants. The ball's position is sent along with the other props.

enum class SoccerEvent { Goal = 1, Kickoff = 2 };

struct SoccerState {
    struct Player {
        int Goals = 0, Touches = 0;

        void Describe(NetFields& field) {
            field.Byte(Goals);
            field.Byte(Touches);
        }
    };

    int Blue = 0, Red = 0;                  // goals of each team
    float PauseTimer = 0, KickoffTimer = 0; // remaining seconds of cheering, and of waiting for the kickoff
    bool Overtime = false;
    float OvertimeLeft = 0; // remaining seconds of overtime
    bool GoalInOvertime = false;
    int LastTouch = -1;
    std::vector<Player> Players;

    void Describe(NetFields& field) {
        field.Byte(Blue);
        field.Byte(Red);
        field.Float(PauseTimer, 0, NetFields::Day);
        field.Float(KickoffTimer, 0, NetFields::Day);
        field.Bool(Overtime);
        field.Float(OvertimeLeft, 0, NetFields::Day);
        field.Bool(GoalInOvertime);
        field.Index(LastTouch);
        field.List(Players);
    }
};

struct GoalScored {
    static constexpr auto Kind = SoccerEvent::Goal;

    int Team = -1, Scorer = -1;
    bool OwnGoal = false;
    Vec2 Ball{0.0f};

    void Describe(NetFields& field) {
        field.Index(Team, 2);
        field.Index(Scorer);
        field.Bool(OwnGoal);
        field.QVector2(Ball);
    }
};

struct KickoffCalled {
    static constexpr auto Kind = SoccerEvent::Kickoff;

    void Describe(NetFields&) {}
};
