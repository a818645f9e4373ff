#include "engine/base/Clock.h"
#include "engine/ui/InputField.h"
#include "game/backend/FriendCodes.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendsHub.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/ui/UiTabs.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
// The whole game among pretended players.
struct SocialRoad : testing::Test {
    RunningGame game{{"-offline", "-mockworld", "-fastmock"}, RunningGame::Beginning::Menu};
    MainMenu& menu = *MainMenu::Instance();

    void Tap(SceneObject* within, std::string_view name) {
        SceneObject* object = within->FindDeep(name);
        ASSERT_TRUE(object) << name;
        game.Screen.Tap(object->Get<RectTransform>()->ScreenRect().Center());
        game.Screen.Frame(60);
        EXPECT_FALSE(menu.AuditState().starts_with("BROKEN"));
    }
    // Pretended players go by the calendar.
    bool Wait(const std::function<bool()>& condition) {
        constexpr int Hurry = 1000; // milliseconds a frame
        return game.RunUntil(
            [&] {
                Clock::FreezeUtc(Clock::UtcMilliseconds() + Hurry);
                return condition();
            },
            60);
    }
    SceneObject* Page() const { return &menu.CurrentPage()->Object(); }
};

TEST_F(SocialRoad, LeadsFromACodeToAFriend) {
    Tap(&menu.Object(), "Social");
    ASSERT_EQ(menu.AuditState(), "page:FriendsPage");
    Page()->FindDeep("Field")->Get<InputField>()->SetText(FriendCodes::Pretty(FriendCodes::FromPlayerId("pamuk")));
    Tap(Page()->FindDeep("Code"), "Add");
    ASSERT_TRUE(Wait([] { return FriendsHub::FriendCount() == 1; })) << "he says yes";
    ASSERT_TRUE(Wait([] { return FriendsHub::IncomingCount() > 0; })) << "somebody asks";
    game.Screen.Frame(60);
    Tap(Page()->FindDeep("Row0"), "Accept");
    EXPECT_TRUE(game.RunUntil([] { return FriendsHub::FriendCount() == 2; }));
    Tap(Page(), "Back");
    EXPECT_EQ(menu.AuditState(), "home");
}

TEST_F(SocialRoad, ShowsEveryBoard) {
    Tap(&menu.Object(), "Crowns");
    ASSERT_EQ(menu.AuditState(), "page:LeaderboardPage");
    auto& page = static_cast<LeaderboardPage&>(*menu.CurrentPage());
    for (int choice = 0; choice < 12; ++choice) {
        const bool isTotal = choice / 3 % 2;
        Page()->FindDeep("Tabs")->Get<UiTabs>()->OnTabClicked(isTotal);
        Page()->FindDeep("Scope")->Get<UiTabs>()->OnTabClicked(choice % 3);
        if (choice == 6) Tap(Page(), "Board");
        ASSERT_TRUE(game.RunUntil([&] { return page.Loaded(); }));
        EXPECT_FALSE(Page()->FindDeep("Error")->IsActive()) << choice;
        EXPECT_GT(Page()->FindDeep("Pinned")->ChildCount(), 0) << choice;
    }
}
} // namespace
