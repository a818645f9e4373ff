/*
 * Follows an invitation from the server to the room page of the invited player. The inviting
 * player has no game of their own and exists only as requests that the test sends with a separate
 * access token. The invited one is a running game, which has to learn of the invitation from the
 * server and is then operated by a tap.
 */
#include "engine/base/Crypto.h"
#include "game/menu/MainMenu.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/invites/InviteToast.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/RunningGame.h"
#include "tests/game/support/UiStage.h"
#include "tools/apiserver/ApiServer.h"

#include <chrono>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <thread>

// Two players on one server: the other player opens a room and invites this one.
TEST(InviteRoad, LeadsFromTheBannerIntoTheRoom) {
    ApiServer server;
    RunningGame game({"-api", server.Address()}, RunningGame::Beginning::Menu);
    // Frames are stepped faster than real time passes, but the server answers in real time. The
    // short sleep before each check keeps the limit from running out too early.
    const auto until = [&](float most, const std::function<bool()>& condition) {
        return game.RunUntil(
            [&] {
                std::this_thread::sleep_for(std::chrono::milliseconds(2)); // gives the server time to answer
                return condition();
            },
            most);
    };
    // The player id is needed as well, because the invitation below is addressed to it.
    ASSERT_TRUE(until(10, [] { return OnlineServices::IsOnline() && !OnlineServices::PlayerId().empty(); }));
    UiPopups::CloseAll(); // questions that new players get

    // A new random secret signs in as a new guest, so the host is not the player in the game.
    const std::string host =
        server.Ask("POST", "/api/auth/guest", JsonValue::Object{{"deviceSecret", Crypto::Guid()}})["accessToken"]
            .Text();
    const ApiAnswer opened =
        server.Ask("POST", "/api/rooms",
                   JsonValue::Object{{"name", "Lokum"},
                                     {"maxPlayers", 8},
                                     {"seats", JsonValue::List{"open", "open", "open"}},
                                     {"data", JsonValue::Object{{"mode", "race"}, {"state", "waiting"}}},
                                     {"member", JsonValue::Object{{"name", "Lokum"}, {"ready", "1"}}}},
                   host);
    const JsonValue& room = opened["room"];
    const JsonValue guest = JsonValue::Object{{"id", OnlineServices::PlayerId()}, {"seat", 1}};
    ASSERT_TRUE(server.Ask("POST", fmt::format("/api/rooms/{}/invite", room["id"].Text()), guest, host).Ok());

    ASSERT_TRUE(until(6, [] { return InviteToast::Showing() != nullptr; }));
    // The condition is never true, so this runs for the full second. The button's place is
    // measured only afterwards, since a tap on a moving banner could miss.
    game.RunUntil([] { return false; }, 1); // until the banner stops moving
    game.Screen.Tap(UiStage::MiddleOf(*UiRoot::PopupLayer().Object().Find("InviteToast")->FindDeep("Join")));
    EXPECT_TRUE(until(5, [] { return MainMenu::Instance()->AuditState() == "page:CustomRoomPage"; }));
    // The page alone could belong to another room. The code proves that it is the one of the
    // invitation.
    EXPECT_EQ(RoomSession::Code(), room["code"].Text());
}
