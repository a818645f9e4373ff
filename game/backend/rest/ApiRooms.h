#pragma once

#include "engine/store/Json.h"
#include "game/backend/ILobbyService.h"

#include <optional>

// Reads rooms and invites from the server's JSON answers.
namespace ApiRooms {
struct Snapshot {
    LobbyInfo Room;
    int Version = 0; // the room's version number; differs whenever the room has changed
};

// Reads the room from the server's answer; none if it contains no room.
std::optional<Snapshot> Read(const JsonValue& answer);
PublicRoomList ReadPublic(const JsonValue& answer);
std::vector<RoomInvite> ReadInvites(const JsonValue& answer);
} // namespace ApiRooms
