#pragma once

#include "game/net/match/NetProtocol.h"

// Events that a host sends to its clients, each once and in order. The match's generation and the kind of event are
// sent before the record. Crediter, Owner and Attacker are -1 if there is none.
namespace NetEvents {
using NetProtocol::Ev;

struct Eliminated {
    static constexpr Ev Kind = Ev::Eliminated;
    int Body = -1;
    std::string YouKey, OtherKey; // text keys of the line in the event feed
    int Crediter = -1;

    void Describe(NetFields& field) {
        constexpr int LongestKey = 64;
        field.Index(Body);
        field.String(YouKey, LongestKey);
        field.String(OtherKey, LongestKey);
        field.Index(Crediter);
    }
};

struct Fell {
    static constexpr Ev Kind = Ev::Fell;
    int Body = -1, Crediter = -1;

    void Describe(NetFields& field) {
        field.Index(Body);
        field.Index(Crediter);
    }
};

struct Ending {
    static constexpr Ev Kind = Ev::Ending;
    std::vector<int> Ranking, Winners;

    void Describe(NetFields& field) {
        for (std::vector<int>* list : {&Ranking, &Winners}) field.List(*list, [&](int& body) { field.Index(body); });
    }
};

struct DashStarted {
    static constexpr Ev Kind = Ev::DashStarted;
    int Body = -1;
    Vec2 Direction{0.0f};

    void Describe(NetFields& field) {
        field.Index(Body);
        field.Angle(Direction);
    }
};

struct FallStarted {
    static constexpr Ev Kind = Ev::FallStarted;
    int Body = -1;
    bool Behind = false;
    Vec2 Position{0.0f}, Velocity{0.0f};

    void Describe(NetFields& field) {
        field.Index(Body);
        field.Bool(Behind);
        field.QVector2(Position);
        field.QVector2(Velocity);
    }
};

struct Respawned {
    static constexpr Ev Kind = Ev::Respawned;
    int Body = -1;
    Vec2 Position{0.0f};
    float Ghost = 0; // seconds without collisions after the respawn

    void Describe(NetFields& field) {
        field.Index(Body);
        field.QVector2(Position);
        field.Tenths(Ghost);
    }
};

struct Ability {
    static constexpr Ev Kind = Ev::Ability;
    int Body = -1;
    Vec2 Aim{0.0f};

    void Describe(NetFields& field) {
        field.Index(Body);
        field.Angle(Aim);
    }
};

// Events that only name the body they happened to.
template <Ev Which> struct Moment {
    static constexpr Ev Kind = Which;
    int Body = -1;

    void Describe(NetFields& field) { field.Index(Body); }
};
using Vanished = Moment<Ev::Vanished>;
using MeteorLaunched = Moment<Ev::MeteorLaunched>;
using BotTakeover = Moment<Ev::BotTakeover>;

struct Zone {
    static constexpr Ev Kind = Ev::Zone;
    AbilityKind Ability = AbilityKind::BlackHole;
    int Owner = -1;
    Vec2 Center{0.0f};
    float Radius = 0, Power = 0, Extra = 0;
    float Life = 0; // how long the zone lasts, in seconds

    void Describe(NetFields& field) {
        constexpr float Largest = 100, ShortestLife = 0.01f, LongestLife = 60;
        field.Enum(Ability, AbilityKind::InkPool);
        field.Index(Owner);
        field.QVector2(Center);
        field.Float(Radius, 0, Largest);
        field.Float(Power, -Largest, Largest);
        field.Float(Extra, -Largest, Largest);
        field.Float(Life, ShortestLife, LongestLife);
    }
};

struct Impact {
    static constexpr Ev Kind = Ev::Impact;
    int A = -1, B = -1;
    Vec2 Normal{1, 0}; // direction from A to B
    float Strength = 0;
    bool Burst = false;

    void Describe(NetFields& field) {
        field.Index(A);
        field.Index(B);
        field.Angle(Normal);
        field.Tenths(Strength, NetProtocol::StrongestImpact);
        field.Bool(Burst);
    }
};

struct ShieldBlocked {
    static constexpr Ev Kind = Ev::ShieldBlocked;
    int Holder = -1, Attacker = -1;

    void Describe(NetFields& field) {
        field.Index(Holder);
        field.Index(Attacker);
    }
};

struct WallImpact {
    static constexpr Ev Kind = Ev::WallImpact;
    int Body = -1;
    float Strength = 0;

    void Describe(NetFields& field) {
        field.Index(Body);
        field.Tenths(Strength, NetProtocol::StrongestImpact);
    }
};

struct ObstacleImpact {
    static constexpr Ev Kind = Ev::ObstacleImpact;
    int Body = -1;
    float Strength = 0;
    Vec2 Outward{0, 1}; // direction from the obstacle to the body

    void Describe(NetFields& field) {
        field.Index(Body);
        field.Tenths(Strength, NetProtocol::StrongestImpact);
        field.Angle(Outward);
    }
};

// An event of the minigame itself, in its own format.
struct Game {
    static constexpr Ev Kind = Ev::Game;
    std::vector<std::uint8_t> Payload;

    void Describe(NetFields& field) { field.Bytes(Payload); }
};

struct Hit {
    static constexpr Ev Kind = Ev::Hit;
    int Hitter = -1, Victim = -1;
    float Strength = 0;
    bool Burst = false;

    void Describe(NetFields& field) {
        field.Index(Hitter);
        field.Index(Victim);
        field.Tenths(Strength, NetProtocol::StrongestImpact);
        field.Bool(Burst);
    }
};
} // namespace NetEvents
