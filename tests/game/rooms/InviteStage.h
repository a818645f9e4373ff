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

#include <functional>
#include <initializer_list>

// The menu of a player whose friends and rooms are pretended ones.
class InviteStage : public ScreenPlayer {
public:
    explicit InviteStage(Int2 pixels = {1600, 900}, std::string_view language = "en") : ScreenPlayer(pixels, language) {
        OnlineServices::SimulateWorld = true;
        OnlineServices::MockSpeed = 8;
        Menu = MainMenu::Create(UiRoot::Host());
        Menu->Show(true);
        OnlineServices::StartAsync().Detach();
        Until([] { return FriendsHub::Loaded() && !FriendsHub::Busy(); });
    }
    ~InviteStage() { Backend::Shutdown(); }

    // False when it did not come true within some seconds.
    bool Until(const std::function<bool()>& condition, float most = 12) {
        for (float time = 0; !condition(); time += FrameTime) {
            if (time > most) return false;
            RoomInvites::Tick(FrameTime, true);
            Frame();
        }
        return true;
    }
    bool OpenRoom() {
        const Task<bool> room = RoomSession::CreateAsync();
        return Until([&] { return room.Done(); }) && room.Result();
    }
    void MakeFriends(std::initializer_list<const char*> names) {
        for (const char* name : names) {
            const Task<FriendAddResult> asked = FriendsHub::AddAsync(name);
            Until([&] { return asked.Done(); });
        }
        Clock::FreezeUtc((Clock::UtcSeconds() + 12) * 1000); // time to think about it
        FriendsHub::RefreshAsync().Detach();
        Until([&] { return FriendsHub::FriendCount() == static_cast<int>(names.size()); });
    }

    Ref<MainMenu> Menu;
};
