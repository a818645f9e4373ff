#pragma once

#include "game/backend/IFriendsService.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <cstdint>
#include <string>

// A friend or friend request as shown in the friend list.
struct FriendRow {
    std::string PlayerId, Name;
    std::string CodeRaw;
    std::string Style, Color; // the friend's creature class and colour
    int Level = 1;
    CosmeticLook Outfit;
    FriendState State = FriendState::Friend;
    ::Presence Presence = ::Presence::Offline;
    std::string Mode; // what the friend is doing: "menu" or "match"
    std::int64_t SinceUtc = 0;
    bool IsBot = false;

    std::string Code() const;
    bool IsOnline() const { return Presence != ::Presence::Offline; }
    bool InMatch() const { return Presence == ::Presence::Busy || Mode == "match"; }
    bool operator==(const FriendRow&) const = default;
};
