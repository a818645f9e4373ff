#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/backend/ILobbyService.h"

#include <cstdint>
#include <string>
#include <vector>

// Invitations to other players' rooms. The server is polled for them while the menu can show them.
namespace RoomInvites {
const std::vector<RoomInvite>& Pending(); // invitations not answered yet, oldest first
extern bool Paused;                       // set to stop asking the server for invitations
extern Event<const RoomInvite&> Arrived;
extern Event<> Changed;                        // raised when the list of open invitations changes
std::string TimeLeft(std::int64_t expiresUtc); // time left to answer an invitation, such as "4:59"

Task<bool> AcceptAsync(RoomInvite invite); // accepts an invitation; returns true once the player is in the room
Task<> DeclineAsync(RoomInvite invite);

void PollSoon();
void Tick(float seconds, bool inMenu);
void ResetStatics();
} // namespace RoomInvites
