#pragma once

#include "game/backend/ILobbyService.h"

class MockBackend;
class SeededRandom;

// Creates rooms hosted by simulated players.
namespace PretendRooms {
PublicRoomList Public(const MockBackend& world);
// Creates the room with this code, before the player enters it. The same code always gives the same members.
LobbyInfo Behind(const MockBackend& world, const std::string& code, const PublicRoomInfo* listed);
// Creates an invitation, from one of the player's friends if there are any.
RoomInvite Invite(MockBackend& world);

LobbyMember Member(const MockBackend& world, const std::string& playerId, SeededRandom& random, bool isHost);
} // namespace PretendRooms
