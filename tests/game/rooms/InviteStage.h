#pragma once

#include "game/offline/world/MockWorld.h"
#include "game/online/FriendsHub.h"
#include "game/online/rooms/RoomInvites.h"
#include "tests/game/rooms/RoomStage.h"

#include <initializer_list>

// A player whom others ask into their rooms, and who has friends to ask into his own.
class InviteStage : public RoomStage {
public:
    using RoomStage::RoomStage;

    // False when it did not arrive.
    bool Receive() {
        const std::size_t before = RoomInvites::Pending().size();
        MockWorld::QueueInvite();
        RoomInvites::PollSoon();
        return Until([&] {
            RoomInvites::Tick(FrameTime, true);
            return RoomInvites::Pending().size() > before;
        });
    }

    void MakeFriends(std::initializer_list<const char*> names) {
        for (const char* name : names) Get(FriendsHub::AddAsync(name));
        Clock::FreezeUtc((Clock::UtcSeconds() + 12) * 1000); // time to think about it
        Get(FriendsHub::RefreshAsync());
    }
};
