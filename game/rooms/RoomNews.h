#pragma once

class MainMenu;

// Messages about the player's room, shown anywhere in the menu: that the room is gone, and how players answered
// invitations.
namespace RoomNews {
void Tell(MainMenu& menu);
}
