/*
 * Cuts a running game off from its ApiServer and checks that a room outlives a short outage but
 * not a long one, after which a toast tells the player.
 */
#include "engine/ui/Label.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/RunningGame.h"
#include "tools/apiserver/ApiServer.h"

#include <algorithm>
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace {
bool IsTold(std::string_view text) {
    std::vector<Label*> toasts;
    UiRoot::ToastLayer().Object().Collect(toasts, false);
    return std::ranges::any_of(toasts, [&](const Label* toast) { return toast->Text().starts_with(text); });
}
} // namespace

// The player may be on any page of the menu.
TEST(RoomOutage, LosesTheRoomOnlyWhenItLastsLong) {
    ApiServer server;
    RunningGame game({"-api", server.Address()}, RunningGame::Beginning::Menu);
    // Each round is 0.1 of game time but only a few real milliseconds, so 10 takes about 100
    // frames. With a condition that must stay false, the whole span is played.
    const auto live = [&](float most, const std::function<bool()>& condition) {
        constexpr float Step = 0.1f;
        for (float passed = 0; passed < most && !condition(); passed += Step) {
            std::this_thread::sleep_for(std::chrono::milliseconds(3)); // gives the server time to answer
            game.Screen.Frame(1, Step);
        }
        return condition();
    };
    ASSERT_TRUE(live(30, [] { return OnlineServices::IsOnline() && !OnlineServices::PlayerId().empty(); }));
    RoomSession::CreateAsync().Detach();
    ASSERT_TRUE(live(10, RoomSession::InRoom));

    const auto isOut = [] { return !RoomSession::InRoom(); };
    // Names no route, so all requests fail, and a count of 0 keeps it so until Heal.
    const ApiFault outage{.Kind = ApiTrouble::Cut, .Count = 0};
    server.Fail(outage);
    EXPECT_FALSE(live(10, isOut));
    server.Heal();
    // Also rules out that the first outage is merely noticed late.
    EXPECT_FALSE(live(5, isOut));
    server.Fail(outage);
    EXPECT_TRUE(live(40, isOut));
    EXPECT_TRUE(live(1, [] { return IsTold("The room is out of reach"); }));
}
