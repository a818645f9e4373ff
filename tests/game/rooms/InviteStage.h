#pragma once

#include "game/backend/Backend.h"
#include "game/menu/MainMenu.h"
#include "game/offline/world/MockWorld.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <initializer_list>

// The menu of a player with simulated friends, who can be invited, and who send invitations.
class InviteStage : public ScreenPlayer {
public:
    explicit InviteStage(Int2 pixels = {1600, 900}, std::string_view language = "en") : ScreenPlayer(pixels, language) {
        OnlineServices::ForceOffline = OnlineServices::SimulateWorld = true;
        Get(OnlineServices::StartAsync());
        Until([] { return !OnlineServices::PlayerId().empty(); });
        Menu.Show(true);
    }
    ~InviteStage() { Backend::Shutdown(); }

    MainMenu& Menu = MainMenu::Create(UiRoot::Host());

    // Waits for a new invitation. Returns false if none arrives.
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
        Clock::FreezeUtc((Clock::UtcSeconds() + 12) * 1000); // gives the simulated players time to accept
        Get(FriendsHub::RefreshAsync());
    }
};
