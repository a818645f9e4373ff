#pragma once

#include "game/backend/ILobbyService.h"

class MockBackend;
class SeededRandom;

// Rooms that pretended players have opened.
namespace PretendRooms {
PublicRoomList Public(const MockBackend& world);
// The room as one finds it at the door. The same code always leads to the same people.
LobbyInfo Behind(const MockBackend& world, const std::string& code, const PublicRoomInfo* listed);
// From a friend, when there is one.
RoomInvite Invite(MockBackend& world);

LobbyMember Member(const MockBackend& world, const std::string& playerId, SeededRandom& random, bool isHost);
} // namespace PretendRooms
