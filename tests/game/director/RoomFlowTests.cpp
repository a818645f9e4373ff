/*
 * Takes private rooms from the home screen into a match and back. The fixture looks up buttons by
 * object name and taps their centres, so a button that is missing or disabled fails the test as it
 * would stop a player. What no button offers, such as a room that closes from the other side, goes
 * straight to the backend or to RoomSession::StartHandler. After a match, LeaveMatch waits for the
 * menu, and AuditState tells which page the player came back to.
 */
#include "game/director/RoomFlow.h"
#include "game/player/ModeCatalog.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/backend/Backend.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendRow.h"
#include "game/online/FriendsHub.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/online/rooms/RoomStart.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/RunningGame.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace {
// Plays the whole game with simulated players, by pressing visible buttons.
struct RoomRoad : testing::Test {
    RunningGame game{{"-offline", "-mockworld", "-fastmock"}, RunningGame::Beginning::Menu};
    MainMenu& menu = *MainMenu::Instance();

    // While a popup is open, only the top one is searched, so buttons of the menu behind it are
    // not found. The result is null for a disabled button too.
    UiButton* Find(std::string_view name) const {
        std::vector<UiButton*> buttons;
        (UiPopups::AnyOpen() ? UiPopups::Top()->Object() : menu.Object()).Collect(buttons, false);
        const auto found = std::ranges::find_if(buttons, [&](const UiButton* button) {
            return button->Object().Name() == name && button->IsInteractable();
        });
        return found == buttons.end() ? nullptr : *found;
    }
    // Waits until a button can be pressed, then presses it.
    void Press(std::string_view name) {
        const auto canPress = [&] {
            // Runs at each check while waiting, so a broken menu is reported together with the
            // button that was wanted, and the wait goes on.
            if (menu.AuditState().starts_with("BROKEN")) ADD_FAILURE() << menu.AuditState() << " before " << name;
            return Find(name) != nullptr;
        };
        // A failed ASSERT leaves only this method. The test itself goes on with its next step.
        ASSERT_TRUE(game.RunUntil(canPress, 40)) << name;
        game.Screen.Frame(40); // until the screen stops moving
        // Looked up again, because the button may have been replaced or covered during those 40
        // frames.
        const UiButton* button = Find(name);
        ASSERT_TRUE(button) << name;
        game.Screen.Tap(button->Root().ScreenRect().Center());
        game.Screen.Frame(10);
    }
    bool Reaches(GameBootstrap::Flow flow) {
        return game.RunUntil([&] { return game.Director().CurrentFlow() == flow; }, 40);
    }
    // A multiset keeps equal names apart, so its size is the number of opponents even when two
    // bots share a name.
    std::multiset<std::string> Opponents() const {
        std::multiset<std::string> names;
        for (const NorbleBody* body : game.Director().Matches().Current()->Norbles)
            if (!body->IsPlayer) names.insert(body->DisplayName());
        return names;
    }
    void MakeFriend(std::string name) {
        const Task<FriendAddResult> asked = FriendsHub::AddAsync(std::move(name));
        ASSERT_TRUE(game.RunUntil([&] { return asked.Done(); }));
        // UtcSeconds counts seconds and FreezeUtc takes milliseconds: at second 1000 the clock is
        // set to 1012000.
        Clock::FreezeUtc((Clock::UtcSeconds() + 12) * 1000); // gives the simulated player time to decide
        FriendsHub::RefreshAsync().Detach();
        ASSERT_TRUE(game.RunUntil([] { return FriendsHub::FriendCount() == 1; }));
    }
    void LeaveMatch() {
        game.Director().Matches().ReturnToMenu();
        ASSERT_TRUE(Reaches(GameBootstrap::Flow::Menu));
        game.Screen.Frame(60);
    }
};

TEST_F(RoomRoad, LeadsFromTheirOwnRoomIntoItsMatchAndBack) {
    MakeFriend("pudding");
    Press("PrivateGame");
    Press("Create");
    Press("Button1");
    ASSERT_TRUE(game.RunUntil(RoomSession::InRoom));
    // Just one of these two choices puts a bot on its seat, which is why BotSeats is 1 further
    // down.
    for (const auto& [seat, choice] : {std::pair("Slot7", "Seat_1"), std::pair("Slot6", "Seat_2")}) {
        game.Screen.Frame(60);
        game.Screen.Tap(menu.Object().FindDeep(seat)->Get<RectTransform>()->ScreenRect().Center());
        Press(choice);
        game.Screen.Frame(60);
    }
    // Both buttons have the same name. The first opens a popup, and from then on Find searches
    // that popup, so the second press reaches the friend's row.
    Press("Invite");
    Press("Invite"); // invites this friend
    const std::string friendId = FriendsHub::Rows().front().PlayerId;
    ASSERT_TRUE(game.RunUntil([&] { return RoomSession::IsInvited(friendId); }));
    // The mode button belongs to the menu, and Find would not see it behind an open popup.
    UiPopups::CloseAll();
    game.Screen.Frame(40);
    Press("Mode_race");
    ASSERT_TRUE(game.RunUntil([] { return RoomSession::ModeId() == "race"; }));
    EXPECT_EQ(RoomSession::BotSeats(), 1);
    Press("Kick"); // kicks the first guest who came
    Press("Button1");
    ASSERT_TRUE(game.RunUntil([] { return RoomSession::Members().size() > 1 && RoomSession::AllReady(); }, 60));
    // A copy from before the start, to compare with the names in the match.
    std::vector<RoomMember> members = RoomSession::Members();
    Press("Start");
    ASSERT_TRUE(Reaches(GameBootstrap::Flow::Match));

    const std::multiset<std::string> names = Opponents();
    // The members include the player, who is no opponent, but the bot makes up for that: with 3
    // members there are 2 guests and 1 bot, so 3 names.
    EXPECT_GE(names.size(), members.size()) << "the guests and a bot";
    for (const RoomMember& member : members)
        if (!member.IsMe) EXPECT_TRUE(names.contains(member.Name)) << member.Name;
    EXPECT_TRUE(names.contains("Galaxy")) << "the bot on the last seat";
    EXPECT_EQ(game.Director().Matches().Mode()->Id, "race");
    EXPECT_FALSE(game.Director().Matches().Restart()) << "the others want to play too";

    LeaveMatch();
    EXPECT_EQ(menu.AuditState(), "page:CustomRoomPage");
    EXPECT_TRUE(game.RunUntil([] { return !RoomSession::IsStarting(); }));
}

TEST_F(RoomRoad, LeadsAGuestIntoTheMatchOfAnOpenRoom) {
    Press("PrivateGame");
    Press("FindButton");
    Press("Join");
    ASSERT_TRUE(game.RunUntil(RoomSession::InRoom));
    game.Screen.Frame(60);
    EXPECT_EQ(menu.AuditState(), "page:CustomRoomPage");
    Press("Ready");
    ASSERT_TRUE(Reaches(GameBootstrap::Flow::Match));
    EXPECT_GE(Opponents().size(), 1u);
    LeaveMatch();
    EXPECT_EQ(menu.AuditState(), "page:CustomRoomPage");
    // Press needs an enabled button, so this also shows that the guest can use the room again
    // after a match.
    Press("Ready"); // ready for another match
}

// The player is told after the match, because nobody reads during it.
TEST_F(RoomRoad, EndsAtHomeWhenTheRoomIsGone) {
    // Accepts a toast with any text, so older ones must be gone before the room closes.
    const auto isTold = [] { return UiRoot::ToastLayer().Object().FindDeep("Toast") != nullptr; };
    Press("PrivateGame");
    Press("FindButton");
    Press("Join");
    Press("Ready");
    ASSERT_TRUE(Reaches(GameBootstrap::Flow::Match));
    game.Screen.Frame(300); // until earlier messages are gone
    Backend::Lobbies().Left("closed");
    game.Screen.Frame(30);
    EXPECT_FALSE(isTold());
    LeaveMatch();
    EXPECT_EQ(menu.AuditState(), "home");
    EXPECT_TRUE(game.RunUntil(isTold, 2));
}

TEST_F(RoomRoad, StartsOnlyFromTheMenuAndReplacesUnknownModes) {
    // There is no mode with this id, and "sumo" takes its place. One player in the lineup and 2
    // bots make the 3 opponents below, and the equals sign is not part of the name that is shown.
    const RoomStart start{.ModeId = "tournament", .Lineup = {{.NameKey = "=Momo", .Style = "water"}}, .Bots = 2};
    ASSERT_TRUE(RoomSession::StartHandler(start));
    EXPECT_FALSE(RoomSession::StartHandler(start)) << "on the way already";
    ASSERT_TRUE(Reaches(GameBootstrap::Flow::Match));
    EXPECT_FALSE(RoomSession::StartHandler(start));
    EXPECT_EQ(game.Director().Matches().Mode()->Id, "sumo");
    EXPECT_EQ(Opponents().size(), 3u);
    EXPECT_TRUE(Opponents().contains("Momo"));
    LeaveMatch();
    EXPECT_EQ(menu.AuditState(), "home") << "he is in no room";
    menu.PressPlay();
    ASSERT_TRUE(Reaches(GameBootstrap::Flow::Match));
    // Quick play has its usual 7 opponents again, so nothing of the room's lineup of 3 is left
    // over.
    EXPECT_EQ(Opponents().size(), 7u);
}
} // namespace
