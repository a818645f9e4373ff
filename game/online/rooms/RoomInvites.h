#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/backend/ILobbyService.h"

#include <cstdint>
#include <string>
#include <vector>

// Invitations to other players' rooms. They are asked for in the menu, while somebody there would show them.
namespace RoomInvites {
const std::vector<RoomInvite>& Pending(); // the oldest first
extern bool Paused;                       // asks for no more
extern Event<const RoomInvite&> Arrived;
extern Event<> Changed;                        // Pending
std::string TimeLeft(std::int64_t expiresUtc); // "4:59"

Task<bool> AcceptAsync(RoomInvite invite); // true in the room
Task<> DeclineAsync(RoomInvite invite);

void PollSoon();
void Tick(float seconds, bool inMenu);
void ResetStatics();
} // namespace RoomInvites
