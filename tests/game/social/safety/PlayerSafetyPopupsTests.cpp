/*
 * Tests the popups for reporting and blocking other players, by touch and against a test server.
 * Taps go to whatever popup is on top, so each test follows the player's path from the list of
 * actions to the question or form behind it. Reports are checked by the requests that the server
 * received, blocks by asking PlayerSafety.
 */
#include "game/social/safety/PlayerSafetyPopups.h"

#include "engine/ui/Label.h"
#include "game/online/PlayerSafety.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/online/OnlineGame.h"
#include "tests/game/support/UiStage.h"

#include <fmt/format.h>

namespace {
struct SafetyPopups : testing::Test {
    OnlineGame game{true};
    UiStage stage;

    // The popup is looked up anew for each tap, and the 0.6 s afterwards let the next one open or
    // the old one close.
    void Tap(std::string_view name) {
        stage.Tap(*UiPopups::Top()->Object().FindDeep(name));
        stage.Run(0.6f);
    }
    // Counts refused requests as well, so a failed report and its repetition make two.
    int Reports() const { return static_cast<int>(game.Server.Received("POST /api/reports").size()); }
};
const MetPlayer Rude{"somebody", "Rude", "room"};
} // namespace

TEST_F(SafetyPopups, SendAReportOnceAndOnlyWithAReason) {
    game.Start();
    PlayerSafetyPopups::OpenActions(Rude);
    stage.Run(0.6f);
    Tap("Report");
    UiButton& send = *UiPopups::Top()->Footer().Object().Find("Button1")->Get<UiButton>();
    // No reason has been chosen yet, so this tap must do nothing.
    Tap("Button1");
    EXPECT_FALSE(send.IsInteractable());
    Tap("Reason1");
    // The first report is answered late and with an error. Until then, changing the reason and
    // tapping again must not send a second one. The reason goes to 2 and back to 1, so the
    // repeated report should still name the first choice.
    game.Server.Fail({.Where = "POST /api/reports", .Delay = 1});
    stage.Tap(send.Object());
    Tap("Reason2");
    Tap("Reason1");
    stage.Tap(send.Object());
    ASSERT_TRUE(game.Until([&] { return send.IsInteractable(); })) << "it can be tried again";
    EXPECT_EQ(Reports(), 1);
    stage.Tap(send.Object());
    EXPECT_TRUE(game.Until([] { return !UiPopups::AnyOpen(); }));
    ASSERT_EQ(Reports(), 2);
    // The body must carry both the chosen reason and the room where the players met.
    const std::string body = game.Server.Received("POST /api/reports").back().Body;
    EXPECT_NE(body.find("\"cheating\""), std::string::npos) << body;
    EXPECT_NE(body.find("\"room\""), std::string::npos) << body;
}

TEST_F(SafetyPopups, AskBeforeBlockingButNotBeforeUnblocking) {
    PlayerSafetyPopups::OpenActions(Rude);
    stage.Run(0.6f);
    Tap("Block");
    EXPECT_FALSE(PlayerSafety::IsBlocked(Rude.PlayerId));
    Tap("Button1");
    EXPECT_TRUE(PlayerSafety::IsBlocked(Rude.PlayerId));
    PlayerSafetyPopups::OpenActions(Rude);
    stage.Run(0.6f);
    // The same button now unblocks, at once and without a question, so no popup may be left.
    Tap("Block");
    EXPECT_FALSE(PlayerSafety::IsBlocked(Rude.PlayerId));
    EXPECT_FALSE(UiPopups::AnyOpen());
}

TEST_F(SafetyPopups, ListBlockedPlayersFiveAtATime) {
    // Six players are one more than the list shows at first, so it offers More. The first has no
    // name and appears under a masked form of the id.
    for (int player = 0; player < 6; ++player)
        PlayerSafety::Block(fmt::format("player{}", player), player ? "Rude" : "");
    UiPopup& list = PlayerSafetyPopups::OpenBlockedList();
    stage.Run(0.6f);
    const auto name = [&](int row) {
        return list.Body().Object().Find(fmt::format("Row{}/Name", row))->Get<Label>()->Text();
    };
    EXPECT_EQ(name(0), PlayerSafety::Masked("player0"));
    EXPECT_TRUE(list.Body().Object().Find("More"));
    // Unblocking moves the others up, so Row0 is always the next one. After the first tap five are
    // left, which fit without More, and after the sixth the list says that it is empty.
    for (int left = 5; left >= 0; --left) {
        stage.Tap(*list.Body().Object().Find("Row0/Unblock"));
        stage.Run(0.1f);
        EXPECT_EQ(PlayerSafety::Blocked().size(), left);
        EXPECT_FALSE(list.Body().Object().Find("More"));
    }
    EXPECT_TRUE(list.Body().Object().Find("Empty"));
}
