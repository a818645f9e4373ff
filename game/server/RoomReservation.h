#pragma once

#include "engine/base/Event.h"

#include <optional>
#include <string>

class JsonValue;
struct ModeDef;

// Reserves the server for one match of a room, so that friends play among themselves. The backend sends the reservation
// in its answer to a heartbeat; from then on only the room's players may join.
class RoomReservation {
public:
    struct Room {
        std::string Match; // id of the reservation, and of the match it is for
        std::string Code;
        const ModeDef* Mode;
        int Epoch;    // how often the room has started a match; distinguishes this start from earlier ones
        int Expected; // number of players that the room will send
        int Bots;     // number of bots in the match; -1 leaves it to the mode
        double Since; // when the reservation began, in seconds since the program started
    };

    const std::optional<Room>& Held() const { return held; }
    bool IsFor(const std::string& match) const { return held && held->Match == match; }
    const std::string& Done() const { return done; } // id of the last match that ended, or empty

    // Applies the backend's current reservation, null if there is none. In the lobby it can be set, replaced or
    // removed. During the countdown it can only be set or replaced, and during a match it can't change.
    void ApplyReservation(const JsonValue& offer, bool inLobby, bool countsDown, int maxPlayers);
    void EndReservation();
    Event<> Ended;

private:
    void Take(Room room);

    std::optional<Room> held;
    std::string done;
};
