#pragma once

#include "engine/store/Json.h"
#include "game/backend/ILobbyService.h"

#include <optional>

// How rooms and invites stand in the server's answers.
namespace ApiRooms {
struct Snapshot {
    LobbyInfo Room;
    int Version = 0; // another one means that something has changed
};

std::optional<Snapshot> Read(const JsonValue& answer); // none without a room
PublicRoomList ReadPublic(const JsonValue& answer);
std::vector<RoomInvite> ReadInvites(const JsonValue& answer);
} // namespace ApiRooms
