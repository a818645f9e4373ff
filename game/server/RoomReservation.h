#pragma once

#include "engine/base/Event.h"

#include <optional>
#include <string>

class JsonValue;
struct ModeDef;

// Friends in a room get a server to themselves for one match. The game's backend lends it to them with its answer to
// a heartbeat; from then on only they are let in.
class RoomReservation {
public:
    struct Room {
        std::string Match; // the reservation's id, and the match's
        std::string Code;
        const ModeDef* Mode;
        int Epoch;    // which start of the room it is
        int Expected; // players
        int Bots;     // -1: as the mode wants
        double Since; // real time
    };

    const std::optional<Room>& Held() const { return held; }
    bool IsFor(const std::string& match) const { return held && held->Match == match; }
    const std::string& Done() const { return done; } // the last match that ended; empty for none

    // What the backend says now, null for nothing. In the lobby it may take a reservation back; once players count
    // down it may only give another one, and in a match nothing at all.
    void ApplyReservation(const JsonValue& offer, bool inLobby, bool countsDown, int maxPlayers);
    void EndReservation();
    Event<> Ended;

private:
    void Take(Room room);

    std::optional<Room> held;
    std::string done;
};
