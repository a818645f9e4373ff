#pragma once

class MainMenu;

// What the player hears of his room wherever he is in the menu: that it is gone, and who comes to it.
namespace RoomNews {
void Tell(MainMenu& menu);
}
