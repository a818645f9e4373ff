#pragma once

#include "game/core/AbilityKind.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/net/MessageNames.h"
#include "game/net/NetRecord.h"

// Messages between the host and the clients of a match. They refer to bodies by seat; -1 means none.
namespace NetProtocol {
// Seconds between two snapshots, two states of the round, and two messages with a player's input.
inline constexpr float SnapshotInterval = 0.05f, StateInterval = 0.125f, InputInterval = 1 / 30.0f;
inline constexpr float BuildWait = 6; // seconds that the countdown waits for players whose device is still loading

inline constexpr int MostSeats = 12;
// The strongest impact that clients are told of; harder hits are sent with this value.
inline constexpr float StrongestImpact = 25;

// Whether a message arrived late, after a newer one. Messages are numbered; the numbers start again after 65,535, and 0
// means that none has arrived yet.
constexpr bool IsOld(int number, int last) { return last != 0 && static_cast<std::uint16_t>(number - last) > 32000; }

// The line with the winner for the log. Both host and clients write it, so that their logs can be compared.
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

// Messages that clients send

struct NetInput {
    int Number = 0; // number of the message; counts up and skips 0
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
    int Kind = 0; // an ActKind, or a value that only newer versions of the game know
    Vec2 Aim{0.0f};

    void Describe(NetFields& field) {
        field.Byte(Kind);
        field.Angle(Aim);
    }
};

// Snapshots, which the host sends 20 times a second

struct NetSnapshot {
    struct Body {
        NorbleState State = NorbleState::Active;
        NorbleMotion Motion;
        bool NoCollide = false, Shielded = false;
        float Radius = 0;
        // Seconds until the ability is ready again, and for which it stays active.
        float AbilityCooldown = 0, AbilityActive = 0;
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
    std::vector<Body> Bodies; // states of all creatures, in the order of their seats
    std::vector<Prop> Props;

    void Describe(NetFields& field) {
        field.UShort(Number);
        field.List(Bodies, NetProtocol::MostSeats);
        field.List(Props);
    }
};

// The state of the round. The host sends it eight times a second and after every change. The minigame's own state
// follows in the same message.
struct NetRoundState {
    int Generation = 0;
    RoundPhase Phase = RoundPhase::Countdown;
    // Seconds since the phase began, left in the round, and played so far.
    float PhaseTime = 0, TimeLeft = 0, PlayTime = 0;
    bool TimeUp = false;
    TimeUpAction Action = TimeUpAction::SuddenDeath;
    bool Held = false; // the countdown stands still, waiting for players

    void Describe(NetFields& field) {
        field.Int(Generation);
        field.Enum(Phase, RoundPhase::Results);
        for (float* time : {&PhaseTime, &TimeLeft, &PlayTime}) field.Float(*time, 0, NetFields::Day);
        field.Bool(TimeUp);
        field.Enum(Action, TimeUpAction::Finish);
        field.Bool(Held);
    }
};
