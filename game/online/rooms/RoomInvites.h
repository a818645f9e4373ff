#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/backend/ILobbyService.h"

#include <vector>

// Invitations to other players' rooms. They are asked for in the menu, while somebody there would show them.
namespace RoomInvites {
const std::vector<RoomInvite>& Pending(); // the oldest first
extern bool Paused;                       // asks for no more
extern Event<const RoomInvite&> Arrived;
extern Event<> Changed; // Pending

Task<bool> AcceptAsync(RoomInvite invite); // true in the room
Task<> DeclineAsync(RoomInvite invite);

void PollSoon();
void Tick(float seconds, bool inMenu);
void ResetStatics();
} // namespace RoomInvites
