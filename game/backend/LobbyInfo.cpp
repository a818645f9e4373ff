/*
 * Searches a lobby's seats and members one by one; the pointers returned point into its vectors
 * and are valid until those change.
 */
#include "game/backend/LobbyInfo.h"

#include <algorithm>

// Compares the seat's own Index, not its position in the vector.
const LobbySeat* LobbyInfo::Seat(int index) const {
    const auto found = std::ranges::find(Seats, index, &LobbySeat::Index);
    return found == Seats.end() ? nullptr : &*found;
}

int LobbyInfo::BotSeats() const {
    return static_cast<int>(std::ranges::count(Seats, LobbySeat::Bot, &LobbySeat::State));
}

const LobbyMember* LobbyInfo::Find(std::string_view playerId) const {
    const auto found = std::ranges::find(Members, playerId, &LobbyMember::PlayerId);
    return found == Members.end() ? nullptr : &*found;
}
