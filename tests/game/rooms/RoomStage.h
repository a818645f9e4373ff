#pragma once

#include "game/backend/Backend.h"
#include "game/backend/ILobbyService.h"
#include "game/menu/MainMenu.h"
#include "game/online/OnlineServices.h"
#include "game/online/PublicLook.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <functional>
#include <stdexcept>

// The menu of a player among pretended ones, and rooms as the test makes them up.
class RoomStage : public ScreenPlayer {
public:
    explicit RoomStage(Int2 pixels = {1600, 900}, std::string_view language = "en") : ScreenPlayer(pixels, language) {
        OnlineServices::ForceOffline = OnlineServices::SimulateWorld = true;
        Get(OnlineServices::StartAsync());
        Until([] { return !OnlineServices::PlayerId().empty(); });
        Menu.Show(true);
    }
    ~RoomStage() { Backend::Shutdown(); }

    MainMenu& Menu = MainMenu::Create(UiRoot::Host());

    bool Until(const std::function<bool()>& condition, float most = 20) {
        for (float passed = 0; !condition() && passed < most; passed += FrameTime) Frame();
        return condition();
    }
    template <class T> T Get(Task<T> task) {
        if (!Until([&] { return task.Done(); })) throw std::runtime_error("the task does not end");
        return task.Result();
    }

    static LobbyMember Player(std::string id, const std::string& name, PublicLook look = {}, bool ready = true) {
        LobbyMember member{.PlayerId = std::move(id)};
        look.Write(member.Data);
        member.Data.Set("name", name);
        member.Data.Set(RoomSession::KeyReady, ready ? "1" : "0");
        return member;
    }
    // Every kind of seat: the host, two guests, one who is invited, two bots, a free and a locked one.
    static LobbyInfo FullHouse(bool isHost) {
        const std::string me = OnlineServices::PlayerId();
        LobbyInfo room{.Id = "r1", .Code = "JELLY7", .HostId = isHost ? me : "p1", .MaxPlayers = 8, .IsPrivate = true};
        room.Members = {Player(me, "Wobbles", {}, isHost),
                        Player("p1", "Pudding", {.Style = "water", .Color = "blue", .Outfit = {"hat.wizard"}}),
                        Player("p2", "Momo", {.Style = "jelly", .Color = "green", .Outfit = {"hat.cap"}}, !isHost)};
        room.Data = {{"mode", "soccer"}, {"state", "waiting"}};
        room.LevelMin = 5;
        room.LevelMax = 20;
        room.Fill = "slots";
        const char* const states[] = {"member", "member", "member", "invited", "bot", "bot", "open", "locked"};
        for (int seat = 0; seat < 8; ++seat) {
            LobbySeat& made = room.Seats.emplace_back(LobbySeat{.Index = seat, .State = states[seat]});
            if (seat < 3) made.PlayerId = room.Members[static_cast<std::size_t>(seat)].PlayerId;
        }
        LobbySeat& invited = room.Seats[3];
        invited.InviteId = "i1";
        invited.InviteePlayerId = "p3";
        invited.InviteeName = "Splash";
        invited.InviteExpiresUtc = Clock::UtcSeconds() + 65;
        return room;
    }
    // The player is in that room, and nobody but the test changes it.
    void Enter(const LobbyInfo& room) {
        if (!RoomSession::InRoom()) {
            Get(RoomSession::CreateAsync());
            Get(Backend::Lobbies().LeaveAsync());
        }
        Tell(room);
    }
    static void Tell(const LobbyInfo& room) { Backend::Lobbies().Updated(room); }
};
