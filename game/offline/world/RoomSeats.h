#pragma once

#include "game/backend/LobbyInfo.h"

// Places players on the seats of a room.
namespace RoomSeats {
// Creates a room's seats. The first is the host's; the others are open unless `states` says "bot" or "locked".
std::vector<LobbySeat> Row(int count, const std::vector<std::string>& states = {});
int FirstOpen(const LobbyInfo& room); // number of the first open seat, -1 if there is none

// Adds the member to the room. With seat -1 the member gets no seat.
void Enter(LobbyInfo& room, LobbyMember member, int seat);
void Leave(LobbyInfo& room, std::string_view playerId);
// Empties the seat, including any invitation to it, and sets its state.
void Set(LobbySeat& seat, std::string_view state);
} // namespace RoomSeats
