#pragma once

#include "game/backend/LobbyInfo.h"

// Who sits where in a room.
namespace RoomSeats {
// The first seat is the host's. The others are open unless their state says "bot" or "locked".
std::vector<LobbySeat> Row(int count, const std::vector<std::string>& states = {});
int FirstOpen(const LobbyInfo& room); // -1 when there is none

// Without a seat he stands.
void Enter(LobbyInfo& room, LobbyMember member, int seat);
void Leave(LobbyInfo& room, std::string_view playerId);
// Empties the seat; whoever was invited to it no longer is.
void Set(LobbySeat& seat, std::string_view state);
} // namespace RoomSeats
