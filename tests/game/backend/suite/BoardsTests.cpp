/*
 * Checks the leaderboards and the remote settings. Matches are reported first, and then each board
 * is read in each scope to see that the counted wins arrive everywhere. The settings must override
 * built-in defaults, but only after they have been fetched.
 */
#include "game/backend/BackendClock.h"
#include "tests/game/backend/suite/BackendSuite.h"

class BoardSuite : public BackendSuite {
protected:
    // Only the placement varies, since it alone decides here whether a match counts.
    SoloMatchResult Play(int placement) {
        return Get(
            Boards().ReportSoloMatchAsync({.Mode = "sumo", .Placement = placement, .Players = 8, .Seconds = 60}));
    }
};
RUN_SUITE(BoardSuite);

TEST_P(BoardSuite, CountSoloWins) {
    EXPECT_FALSE(Play(2).Counted);
    EXPECT_TRUE(Play(1).Counted);
    const SoloMatchResult second = Play(1);
    EXPECT_EQ(second.Weekly, 2);
    EXPECT_EQ(second.Total, 2);
    // Of the placements 2, 1, 1 and 8 only the two first places count, so the last match leaves
    // the total at 2.
    EXPECT_EQ(Play(8).Total, 2);

    for (const char* board : {"solo_weekly", "solo_total"})
        for (const LeaderboardScope scope :
             {LeaderboardScope::Global, LeaderboardScope::Around, LeaderboardScope::Friends}) {
            const LeaderboardPageData page = Get(Boards().GetPageAsync(board, 30, scope));
            EXPECT_EQ(page.BoardId, board);
            // The board is a plain character pointer; without std::string the comparison would
            // compare addresses.
            EXPECT_EQ(page.Period, board == std::string("solo_weekly") ? "week" : "all");
            ASSERT_TRUE(page.HasMe);
            EXPECT_TRUE(page.Me.IsMe);
            EXPECT_EQ(page.Me.PlayerId, Auth().Account()->PlayerId);
            EXPECT_EQ(page.Me.Score, 2);
            EXPECT_LE(page.Rows.size(), 30u);
            EXPECT_GE(page.Total, static_cast<int>(page.Rows.size()));
            EXPECT_GT(page.FetchedUtc, 0);
            // Ranks rise by exactly one from row to row, even between equal scores, and scores
            // never rise.
            for (std::size_t row = 1; row < page.Rows.size(); ++row) {
                EXPECT_EQ(page.Rows[row].Rank, page.Rows[row - 1].Rank + 1);
                EXPECT_LE(page.Rows[row].Score, page.Rows[row - 1].Score);
            }
        }
}

class ConfigSuite : public BackendSuite {};
RUN_SUITE(ConfigSuite);

TEST_P(ConfigSuite, OverridesTheDefaults) {
    ASSERT_TRUE(Config().Loaded());
    EXPECT_EQ(Config().GetInt("room_max_players", 2), 8);
    EXPECT_TRUE(Config().Has("motd_en"));
    EXPECT_FALSE(Config().Has("double_xp"));
    EXPECT_EQ(Config().GetString("double_xp", "perhaps"), "perhaps");

    int updates = 0;
    Config().Updated.Add([&] { ++updates; });
    realm->Configure("room_max_players", "6");
    EXPECT_EQ(Config().GetInt("room_max_players", 2), 8); // the old value stays until the settings are fetched again
    Get(Config().FetchAsync());
    EXPECT_EQ(Config().GetInt("room_max_players", 2), 6);
    // Configuring one key must not remove the others.
    EXPECT_TRUE(Config().Has("motd_en"));
    EXPECT_EQ(updates, 1);
}
