#pragma once

#include "game/minigames/drops/DropField.h"
#include "game/net/NetRecord.h"

// Messages from the host to its clients about a drop hunt. Bodies are given by their index among the round's
// participants.

enum class DropGrabEvent { Spill = 1, Lost = 2 };

struct DropGrabState {
    struct Drop {
        int Id = 0;
        DropState State = DropState::Falling;
        int Value = 1;
        Vec2 Position{0.0f};
        int Collector = -1;

        void Describe(NetFields& field) {
            field.UShort(Id);
            field.Enum(State, DropState::Collected);
            field.Byte(Value, 1, DropField::GoldenValue);
            field.QVector2(Position);
            field.Index(Collector);
        }
    };

    bool Downpour = false;
    std::vector<int> Scores;
    std::vector<Drop> Drops;

    void Describe(NetFields& field) {
        field.Bool(Downpour);
        field.List(Scores, [&](int& score) { field.Byte(score); });
        field.List(Drops);
    }
};

// Tells clients that a creature was hit, and that drops fly out of it.
struct DropsSpilled {
    static constexpr auto Kind = DropGrabEvent::Spill;

    struct Drop {
        int Id = 0, Value = 1;
        Vec2 Direction{0.0f};
        float Speed = 0, Lift = 0;

        void Describe(NetFields& field) {
            field.UShort(Id);
            field.Byte(Value, 1, DropField::GoldenValue);
            field.Angle(Direction);
            field.Q(Speed);
            field.Q(Lift);
        }
    };

    int Victim = -1, Hitter = -1;
    int Lost = 0; // points that the creature lost; a golden drop counts as several
    std::vector<Drop> Drops;

    void Describe(NetFields& field) {
        field.Index(Victim);
        field.Index(Hitter);
        field.Byte(Lost);
        field.List(Drops);
    }
};

// Tells clients that a creature fell off the island and lost some of its drops.
struct DropsLost {
    static constexpr auto Kind = DropGrabEvent::Lost;

    int Victim = -1, Lost = 0;

    void Describe(NetFields& field) {
        field.Index(Victim);
        field.Byte(Lost);
    }
};
