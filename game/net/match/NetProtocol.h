#pragma once

#include "game/core/AbilityKind.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/net/MessageNames.h"
#include "game/net/NetRecord.h"

// What host and clients of a match tell each other. Bodies are named by their seat in the lineup: -1 is nobody.
namespace NetProtocol {
// Seconds.
inline constexpr float SnapshotInterval = 0.05f, StateInterval = 0.125f, InputInterval = 1 / 30.0f;
inline constexpr float BuildWait = 6; // the countdown waits so long for those who still build their island

inline constexpr int MostSeats = 12;
inline constexpr float StrongestImpact = 25; // as it is told

// Numbers of messages that may come out of order run round. 0 is none yet.
constexpr bool IsOld(int number, int last) { return last != 0 && static_cast<std::uint16_t>(number - last) > 32000; }

// Both sides log who won, so that one can compare them.
std::string ResultLine(int winnersSeat);

enum class ActKind { Dash = 1, Ability = 2 };

enum class Ev {
    Eliminated = 1,
    Fell,
    Ending,
    DashStarted,
    FallStarted,
    Vanished,
    Respawned,
    Ability,
    MeteorLaunched,
    Zone,
    Impact,
    ShieldBlocked,
    WallImpact,
    ObstacleImpact,
    Game,
    BotTakeover,
    Hit,
};
} // namespace NetProtocol

// From a client

struct NetInput {
    int Number = 0; // never 0 on the wire
    Vec2 Move{0.0f};
    bool Thin = false;

    void Describe(NetFields& field) {
        field.UShort(Number);
        field.Axis(Move.x);
        field.Axis(Move.y);
        field.Bool(Thin);
    }
};

struct NetAct {
    int Kind = 0; // an ActKind, or one that only newer clients know
    Vec2 Aim{0.0f};

    void Describe(NetFields& field) {
        field.Byte(Kind);
        field.Angle(Aim);
    }
};

// Twenty times a second

struct NetSnapshot {
    struct Body {
        NorbleState State = NorbleState::Active;
        NorbleMotion Motion;
        bool NoCollide = false, Shielded = false;
        float Radius = 0;
        float AbilityCooldown = 0, AbilityActive = 0; // seconds left
        bool Charging = false;
        Vec2 Aim{0, -1};

        void Describe(NetFields& field) {
            field.Flags(State, NorbleState::Gone, 2, Motion.Dashing, Motion.Thin, Motion.Control, Motion.Celebrating,
                        NoCollide, Shielded);
            field.QVector2(Motion.Position);
            field.QVector2(Motion.Velocity);
            field.Angle(Motion.Facing);
            field.Tenths(Motion.DashCooldown);
            field.Tenths(Motion.Stun);
            field.Tenths(Motion.Ghost);
            field.Unit(Radius, 2);
            field.Tenths(AbilityCooldown);
            field.Tenths(AbilityActive);
            field.Bool(Charging);
            field.Angle(Aim);
        }
    };
    struct Prop {
        bool Active = false, Falling = false;
        Vec2 Position{0.0f}, Velocity{0.0f};

        void Describe(NetFields& field) {
            field.Flags(Active, Falling);
            field.QVector2(Position);
            field.QVector2(Velocity);
        }
    };

    int Number = 0;
    std::vector<Body> Bodies; // by seat
    std::vector<Prop> Props;

    void Describe(NetFields& field) {
        field.UShort(Number);
        field.List(Bodies, NetProtocol::MostSeats);
        field.List(Props);
    }
};

// Eight times a second, and whenever it changes. The game's own state follows.
struct NetRoundState {
    int Generation = 0;
    RoundPhase Phase = RoundPhase::Countdown;
    float PhaseTime = 0, TimeLeft = 0, PlayTime = 0; // seconds
    bool TimeUp = false;
    TimeUpAction Action = TimeUpAction::SuddenDeath;
    bool Held = false; // the countdown

    void Describe(NetFields& field) {
        field.Int(Generation);
        field.Enum(Phase, RoundPhase::Results);
        for (float* time : {&PhaseTime, &TimeLeft, &PlayTime}) field.Float(*time, 0, NetFields::Day);
        field.Bool(TimeUp);
        field.Enum(Action, TimeUpAction::Finish);
        field.Bool(Held);
    }
};
