/*
 * Tests which ranking lists the page asks for and what it shows of the answers. The fixture puts
 * the menu on a staged server that records each wanted list and can hold back or refuse its
 * answers; the tests then tap tabs and buttons like a player. They cover reuse of lists seen
 * before, late answers, retrying after errors and the player's own rank. The last test needs no
 * page and checks only the time left in the week.
 */
#include "game/social/leaderboards/LeaderboardPage.h"

#include "game/menu/MainMenu.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiTabs.h"
#include "tests/game/social/StagedServer.h"

namespace {
struct LeaderboardTest : testing::Test {
    OnlinePlayer stage;
    StagedBoards& boards = stage.Server->Ranks;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    // Null until the page is opened, so Find, Text and Choose may be used only after that.
    LeaderboardPage* page = nullptr;

    LeaderboardTest() { menu.Show(true); }
    void Open() {
        stage.GoOnline();
        page = menu.OpenPage<LeaderboardPage>();
        stage.Run(1);
    }
    SceneObject* Find(std::string_view name) const { return page->Object().FindDeep(name); }
    std::string Text(std::string_view row, std::string_view label) const {
        return Find(row)->FindDeep(label)->Get<Label>()->Text();
    }
    void Choose(std::string_view tabs, int tab) {
        stage.Tap(Find(tabs)->Get<UiTabs>()->TabRoot(tab).Object());
        stage.Run(0.3f);
    }
};
} // namespace

// Every step changes one choice, so it asks for exactly one new list: opening gives the weekly
// wins of everybody, then come two scopes, the other tab, the other board and the first scope
// again, six in all.
TEST_F(LeaderboardTest, RequestsTheChosenList) {
    Open();
    using enum LeaderboardScope;
    Choose("Scope", 1);
    Choose("Scope", 2);
    Choose("Tabs", 1);
    stage.Tap(*Find("Board"));
    stage.Run(0.3f);
    Choose("Scope", 0);
    const std::vector<std::pair<std::string, LeaderboardScope>> wanted{
        {"wins_weekly", Global}, {"wins_weekly", Friends}, {"wins_weekly", Around},
        {"wins_total", Around},  {"solo_total", Around},   {"solo_total", Global}};
    EXPECT_EQ(boards.Wanted, wanted);
    // Going back to the first board asks for the total wins of everybody, which is new and makes
    // seven. The scope chosen next was already loaded with this board, so it adds nothing, while
    // Refresh asks even for a list that is already there.
    stage.Tap(*Find("Board"));
    stage.Run(0.3f);
    Choose("Scope", 2);
    EXPECT_EQ(boards.Wanted.size(), 7) << "what was seen a moment ago is not asked for again";
    stage.Tap(*Find("Refresh"));
    stage.Run(0.3f);
    EXPECT_EQ(boards.Wanted.size(), 8);
}

TEST_F(LeaderboardTest, ShowsOnlyTheLatestChoice) {
    boards.Rank("Early", 1, 10);
    // The first request is still waiting when the second list is chosen, so the page must end with
    // the second list alone and not a mixture of both.
    boards.Server.Held = true;
    Open();
    boards.Page.Rows.clear();
    boards.Rank("Late", 1, 10);
    Choose("Tabs", 1);
    EXPECT_FALSE(page->Loaded());
    boards.Server.Held = false;
    stage.Run(0.5f);
    EXPECT_EQ(Text("Stand1", "Name"), "Late");
    EXPECT_EQ(Find("Stands")->ChildCount(), 1);
}

TEST_F(LeaderboardTest, CanRetryAfterAnError) {
    boards.Rank("Momo", 1, 10);
    boards.Server.Refusal = BackendErrorCode::Timeout;
    Open();
    // Loaded means that waiting is over, and so it is true after an error too.
    EXPECT_TRUE(page->Loaded());
    ASSERT_TRUE(Find("Error")->IsActive());
    boards.Server.Refusal.reset();
    stage.Tap(*Find("Retry"));
    stage.Run(0.5f);
    EXPECT_FALSE(Find("Error")->IsActive());
    EXPECT_TRUE(Find("Stand1"));
}

TEST_F(LeaderboardTest, GoesOnlineWhenTheServerAppearsLater) {
    boards.Rank("Momo", 1, 10);
    OnlineServices::ForceOffline = true;
    OnlineServices::StartAsync().Detach();
    // Opened directly, because Open would go online first and the page would never show the error.
    page = menu.OpenPage<LeaderboardPage>();
    stage.Run(1);
    ASSERT_TRUE(Find("Error")->IsActive());
    stage.Tap(*Find("Retry"));
    stage.Run(1);
    EXPECT_FALSE(Find("Error")->IsActive());
    EXPECT_TRUE(Find("Stand1"));
}

TEST_F(LeaderboardTest, ShowsThePlayersOwnRankAtEveryPlace) {
    Open();
    EXPECT_TRUE(Find("Empty")->IsActive());
    EXPECT_EQ(Text("Pinned", "Rank"), "—");
    EXPECT_EQ(Text("Pinned", "Hint"), Loc::Get("ranks.unranked"));
    // Adds ranks 1,234,560 to 1,234,569 and marks 1,234,567 as the player's own. The page has
    // already loaded its empty list, so another scope must be chosen to fetch them.
    for (int rank = 1'234'560; rank < 1'234'570; ++rank) boards.Rank("Somebody", rank, 5, rank == 1'234'567);
    Choose("Scope", 2);
    // The player's own rank is written with "#", the ranks in the list without.
    EXPECT_EQ(Text("Pinned", "Rank"), "#1,234,567");
    EXPECT_EQ(Text("Stand1234560", "Rank"), "1,234,560");
    EXPECT_FALSE(Find("Empty")->IsActive());
}

// The server sends the end of the week. If that time has passed, the week ends on the next Monday.
TEST(LeaderboardWeek, EndsOnMonday) {
    constexpr std::int64_t Hour = 3600, Day = 24 * Hour, Monday = 20738 * Day; // in seconds; Monday is 12 October 2026
    const struct {
        // On Wednesday a reset on Thursday leaves one day, but a reset of 0 has passed, so five
        // days remain until Monday. A reset at this very moment counts as passed too and gives a
        // full week. At 23:00 on Sunday one hour is left.
        std::int64_t Now, Resets, Left;
    } cases[] = {{Monday + 2 * Day, Monday + 3 * Day, Day},
                 {Monday + 2 * Day, 0, 5 * Day},
                 {Monday, Monday, 7 * Day},
                 {Monday + 6 * Day + 23 * Hour, 0, Hour}};
    for (const auto& [now, resets, left] : cases) {
        // The clock is set in milliseconds, while the table and WeekLeft use seconds.
        Clock::FreezeUtc(now * 1000);
        EXPECT_EQ(LeaderboardPage::WeekLeft(resets), left) << now;
    }
    Clock::FreezeUtc(-1);
}
