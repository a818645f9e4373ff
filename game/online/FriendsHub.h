#pragma once

#include <string>

// Friends, and the code by which others find this player.
namespace FriendsHub {
inline int FriendCount() { return 0; } // the list is empty until it was fetched
std::string MyCodeRaw();
std::string MyCode(); // as it is shown
} // namespace FriendsHub
