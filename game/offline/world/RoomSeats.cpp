/*
 * Keeps the seats of a room and its list of members in step: Enter() and Leave() change both, the
 * other functions only seats. A seat's Index is its position in the list, which Row() sets and the
 * others preserve.
 */
#include "game/offline/world/RoomSeats.h"

#include <algorithm>

namespace {
// Turns every other state into open, including that of a taken seat: only Enter() can mark a seat
// as taken.
std::string_view Settled(std::string_view state) {
    return state == LobbySeat::Bot || state == LobbySeat::Locked ? state : LobbySeat::Open;
}
} // namespace

std::vector<LobbySeat> RoomSeats::Row(int count, const std::vector<std::string>& states) {
    std::vector<LobbySeat> seats(static_cast<std::size_t>(count));
    for (std::size_t index = 0; index < seats.size(); ++index) {
        seats[index].Index = static_cast<int>(index);
        if (index > 0 && index < states.size()) seats[index].State = Settled(states[index]);
    }
    return seats;
}

int RoomSeats::FirstOpen(const LobbyInfo& room) {
    const auto open = std::ranges::find(room.Seats, LobbySeat::Open, &LobbySeat::State);
    return open == room.Seats.end() ? -1 : open->Index;
}

void RoomSeats::Enter(LobbyInfo& room, LobbyMember member, int seat) {
    if (seat >= 0) {
        LobbySeat& taken = room.Seats[static_cast<std::size_t>(seat)];
        // Must come before the member is moved below, because it copies the id. Replacing the
        // whole seat also removes an invitation.
        taken = {.Index = seat, .State = std::string(LobbySeat::Member), .PlayerId = member.PlayerId};
    }
    room.Members.push_back(std::move(member));
}

void RoomSeats::Leave(LobbyInfo& room, std::string_view playerId) {
    std::erase_if(room.Members, [&](const LobbyMember& member) { return member.PlayerId == playerId; });
    for (LobbySeat& seat : room.Seats)
        if (seat.State == LobbySeat::Member && seat.PlayerId == playerId) Set(seat, LobbySeat::Open);
}

void RoomSeats::Set(LobbySeat& seat, std::string_view state) {
    seat = {.Index = seat.Index, .State = std::string(Settled(state))};
}
