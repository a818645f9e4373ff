#pragma once

#include "game/net/NetRecord.h"

// Messages from the host to its clients about bombs. Bodies are given by their index among the round's participants.

enum class HotPotatoEvent { Lit = 1, Passed, Exploded, Break };

struct HotPotatoState {
    struct Bomb {
        bool Lit = false;
        int Holder = -1;
        float Fuse = 0, FuseTotal = 0; // seconds until the explosion, and length of the whole fuse

        void Describe(NetFields& field) {
            field.Bool(Lit);
            field.Index(Holder);
            field.Float(Fuse, 0, NetFields::Day);
            field.Float(FuseTotal, 0, NetFields::Day);
        }
    };

    float BreakTimer = 0; // seconds until the next wave of bombs
    std::vector<Bomb> Bombs;

    void Describe(NetFields& field) {
        field.Float(BreakTimer, 0, NetFields::Day);
        field.List(Bombs);
    }
};

struct BombsLit {
    static constexpr auto Kind = HotPotatoEvent::Lit;

    struct Bomb {
        int Index = -1, Holder = -1;
        float Fuse = 0; // seconds until the explosion

        void Describe(NetFields& field) {
            field.Index(Index);
            field.Index(Holder);
            field.Float(Fuse, 0, NetFields::Day);
        }
    };

    std::vector<Bomb> Bombs;

    void Describe(NetFields& field) { field.List(Bombs); }
};

struct BombPassed {
    static constexpr auto Kind = HotPotatoEvent::Passed;

    int Bomb = -1, Giver = -1, Holder = -1;

    void Describe(NetFields& field) {
        field.Index(Bomb);
        field.Index(Giver);
        field.Index(Holder);
    }
};

struct BombExploded {
    static constexpr auto Kind = HotPotatoEvent::Exploded;

    int Bomb = -1, Victim = -1;
    Vec2 Position{0.0f};

    void Describe(NetFields& field) {
        field.Index(Bomb);
        field.Index(Victim);
        field.QVector2(Position);
    }
};

// Tells clients that the next wave of bombs comes soon.
struct BombBreak {
    static constexpr auto Kind = HotPotatoEvent::Break;

    void Describe(NetFields&) {}
};
