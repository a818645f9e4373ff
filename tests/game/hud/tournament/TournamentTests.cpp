/*
 * Checks the rules of a tournament on its book of entries, without any screen. Tests fill it with
 * seven bots and the player, who has the first seat, and feed it finishing orders either as
 * entries or as bodies from the arena. They then compare the placements by seat, where 0 stands
 * for an entry that is still in. A round takes its game first and its result second, and the
 * result tells whether the tournament is over.
 */
#include "game/hud/tournament/Tournament.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "game/core/BotRoster.h"
#include "game/core/NorbleBody.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {
// GoogleTest builds a new fixture for each test, so each one starts from the same seed and its
// draws do not depend on which tests ran before.
class TournamentBook : public testing::Test {
protected:
    TournamentBook() { Random::Seed(7); }
    ~TournamentBook() override { Statics::ResetAll(); }

    // The player joins the bots, so 7 bots make 8 entries.
    static Tournament Full(int bots = 7) { return Tournament(BotRoster::DrawLineup(bots)); }
    // Plays a round in which the remaining players finish in the order of their seats, so that the last seats are out.
    static bool Play(Tournament& tournament) {
        tournament.DrawGame();
        // True means that the tournament is decided, which ends the loop in PlaysNoGameTwice.
        return tournament.ApplyRanked(tournament.AliveEntries());
    }
    static std::vector<int> Placements(const Tournament& tournament) {
        std::vector<int> places;
        for (const TournamentEntry& entry : tournament.Entries()) places.push_back(entry.Placement);
        return places;
    }
};
} // namespace

// The field shrinks from 8 to 5 to 3 entries. Those who leave take the places at the end of the
// current field: 6 to 8 in the first round, 4 and 5 in the second, and the final hands out 1 to 3.
TEST_F(TournamentBook, EliminatesThreeThenTwoAndCrownsOne) {
    Tournament tournament = Full();
    ASSERT_EQ(tournament.EntryCount(), 8);
    EXPECT_FALSE(Play(tournament));
    EXPECT_EQ(Placements(tournament), (std::vector{0, 0, 0, 0, 0, 6, 7, 8}));
    EXPECT_TRUE(tournament.EliminatedLastRound(tournament.Entries()[7]));
    EXPECT_FALSE(Play(tournament));
    EXPECT_FALSE(tournament.EliminatedLastRound(tournament.Entries()[7])) << "that was earlier";
    EXPECT_EQ(tournament.AliveCount(), 3);
    EXPECT_TRUE(Play(tournament));
    EXPECT_EQ(Placements(tournament), (std::vector{1, 2, 3, 4, 5, 6, 7, 8}));
    // The player wins because the first seat finishes first in each of these rounds.
    EXPECT_EQ(tournament.Champion(), &tournament.Player());
}

TEST_F(TournamentBook, PlaysNoGameTwice) {
    // The random sequence runs on from one tournament to the next, so the 200 turns try many
    // different draws from a single seed.
    for (int turn = 0; turn < 200; ++turn) {
        Tournament tournament = Full();
        while (!Play(tournament)) {
        }
        std::vector<GameModeKind> games = tournament.Games();
        // Sorting puts equal games side by side, which is the only place where adjacent_find can
        // see them.
        std::ranges::sort(games);
        EXPECT_EQ(std::ranges::adjacent_find(games), games.end());
    }
    const TournamentStage& last = TournamentRules::Stages().back();
    // The second argument holds the games already played. Here it is the whole pool, so the draw
    // has to fall back to a repeated game instead of returning something from outside the pool.
    const GameModeKind again = TournamentRules::Draw(last, last.Pool);
    EXPECT_NE(std::ranges::find(last.Pool, again), last.Pool.end()) << "unless there is nothing else";
}

// Seats 5, 6 and 7 get a body, and the order passed in also holds a stranger, a null pointer and a
// repeated body. None of these three may use up a place, which leaves seats 7, 5, 6 and then 0 to
// 4. The last three of that order are seats 2, 3 and 4, and they are out.
TEST_F(TournamentBook, RanksMissingPlayersLast) {
    Tournament tournament = Full();
    NorbleBody* bodies[3];
    for (int seat = 0; seat < 3; ++seat) {
        bodies[seat] = &SceneObject::Create("Norble").Add<NorbleBody>();
        tournament.Entries()[static_cast<std::size_t>(seat + 5)].Body = bodies[seat];
    }
    NorbleBody& stranger = SceneObject::Create("Stranger").Add<NorbleBody>();
    tournament.DrawGame();
    tournament.ApplyRound(std::vector<NorbleBody*>{&stranger, bodies[2], nullptr, bodies[2], bodies[0], bodies[1]});
    // The three players with a body are ranked first, then the others by their seats.
    EXPECT_EQ(Placements(tournament), (std::vector{0, 0, 6, 7, 8, 0, 0, 0}));
    EXPECT_EQ(tournament.Standings().front(), &tournament.Entries()[7]);
    // The player is still in, with a Placement of 0, yet has a rank in the standings: fourth,
    // right behind the three with a body.
    EXPECT_EQ(tournament.PlayerPlacement(), 4);
    // Applying a round clears the links to the bodies, so the next round must set them again.
    for (const TournamentEntry& entry : tournament.Entries()) EXPECT_FALSE(entry.Body);
}

TEST_F(TournamentBook, OptionsCanKeepOrEliminateThePlayer) {
    const struct {
        std::vector<std::string> Options;
        bool Alive;
    } cases[] = {{{"quorbel", "-tournamentdrop"}, false}, {{"quorbel", "-tournamentcarry", "-tournamentdrop"}, true}};
    for (const auto& [options, alive] : cases) {
        CommandLine::Set(options);
        Tournament tournament = Full();
        std::vector<NorbleBody*> bodies;
        for (TournamentEntry& entry : tournament.Entries()) {
            bodies.push_back(&SceneObject::Create("Norble").Add<NorbleBody>());
            entry.Body = bodies.back();
        }
        // The bool counts as 0 or 1. A shift of 1 puts the player's body last, a shift of 4 puts
        // it fifth of eight. With the carry option the fifth still comes first, also when the drop
        // option is set beside it.
        std::rotate(bodies.begin(), bodies.begin() + 1 + alive * 3, bodies.end());
        tournament.ApplyRound(bodies);
        EXPECT_EQ(tournament.Player().Alive(), alive);
        EXPECT_EQ(tournament.PlayerPlacement(), alive ? 1 : 8);
    }
}

// Forfeiting costs the last place among those still in, 5 after the first round. Neither another
// round nor a second forfeit may change that place, and a tournament already won stays won.
TEST_F(TournamentBook, EliminatesThePlayerOnlyOnce) {
    Tournament tournament = Full();
    Play(tournament);
    tournament.Forfeit();
    EXPECT_EQ(tournament.PlayerPlacement(), 5);
    Play(tournament);
    tournament.Forfeit();
    EXPECT_EQ(tournament.PlayerPlacement(), 5);

    Tournament won = Tournament::Preview(BotRoster::DrawLineup(7));
    won.Forfeit();
    EXPECT_EQ(won.PlayerPlacement(), 1);
    EXPECT_EQ(won.RoundsPlayed(), 3);
}
