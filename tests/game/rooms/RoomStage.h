#pragma once

#include "game/backend/Backend.h"
#include "game/backend/ILobbyService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/menu/MainMenu.h"
#include "game/online/OnlineServices.h"
#include "game/online/PublicLook.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "tests/game/rooms/HeldLobbies.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <algorithm>

// The menu of a player who is connected to a simulated server. The test decides when and how the server answers.
class RoomStage : public ScreenPlayer {
public:
    explicit RoomStage(Int2 pixels = {1600, 900}, std::string_view language = "en") : ScreenPlayer(pixels, language) {
        ApiClient::Configure("", true);
        Backend::RegisterOnlineProvider([server = Server] { return std::make_unique<HeldServer>(server); });
        Get(OnlineServices::StartAsync());
        Until([] { return !OnlineServices::PlayerId().empty(); });
        Menu.Show(true);
        // Waits for the toast about the cloud save, and removes it.
        Until([] { return UiRoot::ToastLayer().Object().FindDeep("Toast") != nullptr; }, 3);
        UiToasts::Clear();
        Run(0.6f);
    }
    ~RoomStage() { Backend::Shutdown(); }

    const std::shared_ptr<HeldLobbies> Server = std::make_shared<HeldLobbies>();
    MainMenu& Menu = MainMenu::Create(UiRoot::Host());

    static LobbyMember Player(std::string id, const std::string& name, PublicLook look = {}, bool ready = true) {
        LobbyMember member{.PlayerId = std::move(id)};
        look.Write(member.Data);
        member.Data.Set("name", name);
        member.Data.Set(RoomSession::KeyReady, ready ? "1" : "0");
        return member;
    }
    // A room with every kind of seat: the host, two guests, an invited player, two bots, a free seat and a locked one.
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
    // Names that are hard to show: very wide, with markup, and written from right to left.
    static constexpr const char* Names[] = {"WWWWWWWWWWWWWWWWWW", "<size=90><b>Momo", "محمد الفاتح العظيم"};
    static LobbyInfo WithNames(LobbyInfo room) {
        room.Members[1].Data.Set("name", Names[0]);
        room.Members[2].Data.Set("name", Names[1]);
        room.Seats[3].InviteeName = Names[2];
        return room;
    }
    void Enter(const LobbyInfo& room) {
        Server->Room = room;
        const Task<bool> entered = RoomSession::JoinAsync(room.Code);
        Server->Answer();
        Get(entered);
        Server->Asked.clear();
    }
    void Tell(const LobbyInfo& room) const {
        Server->Room = room;
        Server->Updated(room);
    }

    // Returns the visible button with this name, or null.
    UiButton* Button(std::string_view name) const {
        std::vector<UiButton*> buttons;
        const UiPopup* popup = UiPopups::Top();
        (popup ? popup->Object() : Menu.Object()).Collect(buttons, false);
        const auto found = std::ranges::find_if(buttons, [&](UiButton* one) { return one->Object().Name() == name; });
        return found == buttons.end() ? nullptr : *found;
    }
};
