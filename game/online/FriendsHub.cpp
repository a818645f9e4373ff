#include "game/online/FriendsHub.h"

#include "game/backend/FriendCodes.h"
#include "game/player/GuestAccount.h"

std::string FriendsHub::MyCodeRaw() {
    const PlayerProfile* profile = GuestAccount::Current();
    return FriendCodes::FromPlayerId(profile ? profile->Id : std::string());
}

std::string FriendsHub::MyCode() { return FriendCodes::Pretty(MyCodeRaw()); }
