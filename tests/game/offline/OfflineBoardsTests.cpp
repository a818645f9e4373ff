/*
 * Requests pages of the solo_total board and reports solo matches to a backend that simulates the
 * other players, then compares the answers with fixed values. Page and Report use the fixture's
 * Await, so a test sees plain results. Options take effect when Start hands them to a new backend,
 * so a test changes them before that call.
 */
#include "game/backend/ILeaderboardService.h"
#include "tests/game/offline/OfflineDevice.h"

namespace {
struct OfflineBoards : OfflineDevice {
    LeaderboardPageData Page(int limit, LeaderboardScope scope = LeaderboardScope::Global) {
        return Await(backend->Leaderboards().GetPageAsync("solo_total", limit, scope));
    }
    SoloMatchResult Report(int placement) {
        return Await(backend->Leaderboards().ReportSoloMatchAsync({"sumo", placement, 8, 60}));
    }
};
} // namespace

TEST_F(OfflineBoards, ShowTheSameRivalsEveryTime) {
    Start();
    const LeaderboardPageData page = Page(50);
    const std::tuple<double, const char*> best[] = {
        {901, "Sparkly Lokum88"}, {865, "Sparkly Fistik83"}, {832, "Squishy Fistik34"}, {798, "Squishy Fistik18"}};
    ASSERT_EQ(page.Rows.size(), 50u);
    for (std::size_t place = 0; place < std::size(best); ++place)
        EXPECT_EQ(std::tuple(page.Rows[place].Score, page.Rows[place].Name), best[place]);
    EXPECT_EQ(page.Rows[3].Rank, 4);
    EXPECT_EQ(page.Rows[3].PlayerId, "m_rank_solo_total_3");
    EXPECT_EQ(page.Period, "all");
    EXPECT_EQ(page.Total, 1200);
    EXPECT_TRUE(page.HasMe);
    EXPECT_GE(page.Me.Rank, 189);
    EXPECT_EQ(Page(50, LeaderboardScope::Friends).Rows.size(), 6u);
    // A limit of 0 does not give an empty page: three rows still come back.
    EXPECT_EQ(Page(0).Rows.size(), 3u);
    EXPECT_EQ(Page(2'000'000'000).Rows.size(), 4000u); // the list ends after 4000 players
}

TEST_F(OfflineBoards, CountWinsAndRankThePlayerFirstInATie) {
    // Rivals score 4, 3, 2, 1 and so on by index, so a player with two wins ties with index 2.
    Options.MockScore = [](std::string_view, int index, SeededRandom&) { return 4.0 - index; };
    Start();
    // Second place is not a win, so the totals below are 2 after three reports.
    EXPECT_FALSE(Report(2).Counted);
    Report(1);
    const SoloMatchResult result = Report(1);
    EXPECT_TRUE(result.Counted);
    EXPECT_EQ(result.Weekly, 2);
    EXPECT_EQ(result.Total, 2);

    const LeaderboardPageData page = Page(4);
    EXPECT_EQ(page.Me.Rank, 3); // below 4 and 3 wins, above the rival who also has 2
    EXPECT_TRUE(page.Rows[2].IsMe);
    EXPECT_EQ(page.Rows[2].Name, "Deniz");
    // The tied rival moves down to rank 4, since equal scores do not share a rank.
    EXPECT_EQ(page.Rows[3].Score, 2);
    EXPECT_EQ(page.Rows[3].Rank, 4);

    Options.SimulateWorld = false;
    Start();
    EXPECT_EQ(Refusal(backend->Leaderboards().GetPageAsync("solo_total", 50, LeaderboardScope::Global)),
              Refused(BackendErrorCode::Offline, "leaderboards needs a connection"));
}
