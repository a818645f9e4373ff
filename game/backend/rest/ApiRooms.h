#pragma once

#include "engine/store/Json.h"
#include "game/backend/ILobbyService.h"

#include <optional>

// Reads rooms and invites from the server's JSON answers.
namespace ApiRooms {
struct Snapshot {
    LobbyInfo Room;
    int Version = 0; // differs whenever the room has changed
};

std::optional<Snapshot> Read(const JsonValue& answer); // none if the answer contains no room
PublicRoomList ReadPublic(const JsonValue& answer);
std::vector<RoomInvite> ReadInvites(const JsonValue& answer);
} // namespace ApiRooms
