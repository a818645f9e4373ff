/*
 * Lets bots play whole rounds and judges the statistics. Play runs one match per seed, measures it
 * into a RoundTable after its results are in, and checks limits that hold for every mode; its
 * callers add measures of their own through a callback and then check the returned table. True and
 * false are stored as 1 and 0, so a least value of 1 means that something held each time it was
 * measured, and a mean is a share. One more test plays a single seed twice and compares the
 * outcomes.
 */
#include "game/minigames/hexfall/HexTiles.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/minigames/race/RaceGame.h"
#include "game/minigames/soccer/SoccerPitch.h"
#include "game/minigames/sumo/SumoArena.h"
#include "tests/game/support/MatchBench.h"

#include <algorithm>
#include <fmt/format.h>
#include <functional>
#include <gtest/gtest.h>

namespace {
constexpr int Rounds = 200;

// Lets bots play many rounds with different seeds. Checks what holds for every mode; callers check the rest.
RoundTable Play(GameModeKind mode, std::string_view name, float reach,
                const std::function<void(const MatchBench&, RoundTable&)>& more = {}) {
    RoundTable table;
    for (int seed = 1; seed <= Rounds; ++seed) {
        MatchBench match({.Mode = mode, .Seed = static_cast<std::uint32_t>(seed)});
        // Set if the winner is celebrating when the phase turns to Ending. Otherwise it stays
        // null, and the round adds no measure for it. It points to a creature of this pass's
        // match, so it must not be used after the match is gone.
        const NorbleBody* crowned = nullptr;
        match.Round().PhaseChanged.Add([&](RoundPhase phase) {
            if (phase == RoundPhase::Ending && match.Round().Winner() && match.Round().Winner()->Celebrating)
                crowned = match.Round().Winner();
        });
        match.RunToResults();
        table.Add(match);
        if (crowned) table.Add("the crowned one stays dry", crowned->Collides());
        if (more) more(match, table);
    }
    fmt::print("{}", table.Text(name));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_EQ(table.Least("the crowned one stays dry"), 1);
    EXPECT_LT(table.Most("farthest from the middle"), reach);
    return table;
}

TEST(BotRounds, SumoIsDecidedByHits) {
    const RoundTable table = Play(GameModeKind::Sumo, "Sumo", SumoArena::RingRadii[0] + 0.4f);
    // This is the least count over 200 rounds: no round may end without a winner, but one with
    // several would pass here.
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GE(table.Least("eliminated"), 7);
    EXPECT_GT(table.Mean("credited to a hitter"), 0.8);
    EXPECT_GT(table.Least("credited to a hitter"), 0.5);
}

TEST(BotRounds, BotsCollectDrops) {
    const auto scores = [](const MatchBench& match, RoundTable& into) {
        std::vector<int> drops;
        for (const NorbleBody* body : match.Norbles) drops.push_back(match.Game().Score(*body));
        // Rising order, so the front belongs to the creature with the fewest drops and the back to
        // the one with the most.
        std::sort(drops.begin(), drops.end());
        into.Add("drops of the last", drops.front());
        into.Add("drops of the first", drops.back());
    };
    const RoundTable table = Play(GameModeKind::DropGrab, "DropGrab", SumoArena::RingRadii[0] + 0.4f, scores);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("drops of the last"), 3);
    EXPECT_GT(table.Mean("drops of the first"), 2 * table.Mean("drops of the last"));
}

TEST(BotRounds, MostRacersFinish) {
    const auto places = [](const MatchBench& match, RoundTable& into) {
        const auto& race = match.GameAs<RaceGame>();
        double progress = 0, pastSweeper = 0;
        for (const NorbleBody* norble : match.Norbles) {
            progress += race.Progress(*norble);
            pastSweeper += race.CheckpointOf(*norble) > 0;
        }
        // A share per round: 7 of 8 racers past the first checkpoint give 0.875.
        into.Add("past the first sweeper", pastSweeper / static_cast<double>(match.Norbles.size()));
        into.Add("finished", static_cast<double>(race.FinishOrder().size()));
        into.Add("progress of all", progress / static_cast<double>(match.Norbles.size()));
    };
    const RoundTable table = Play(GameModeKind::Race, "Race", 104.4f, places);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("past the first sweeper"), 0.98);
    EXPECT_GT(table.Mean("finished"), 4);
}

TEST(BotRounds, SoccerHasGoals) {
    const auto goals = [](const MatchBench& match, RoundTable& into) {
        const int all = match.Game().TeamScore(0) + match.Game().TeamScore(1);
        into.Add("goals", all);
        // Adds 1 or 0, so the mean is the share of rounds with a goal. More than 0.95 of 200 means
        // at least 191 rounds.
        into.Add("with a goal", all > 0);
    };
    const float reach = SoccerPitch::Half.x + SoccerPitch::GoalDepth; // creatures can go as far as the back of a goal
    const RoundTable table = Play(GameModeKind::Soccer, "Soccer", reach, goals);
    EXPECT_GT(table.Mean("with a goal"), 0.95); // fails if the ball often gets stuck
}

TEST(BotRounds, RepeatExactlyWithTheSameSeed) {
    // Builds a fresh match each time and puts play time and ranking into one text, so a failure
    // shows which of them differs. Times are compared to three decimals.
    const auto play = [] {
        MatchBench match({.Seed = 42});
        match.RunToResults();
        std::string order = fmt::format("{:.3f} s", match.Round().PlayTime());
        for (const NorbleBody* body : match.Round().Ranking()) order += " " + body->NameKey;
        return order;
    };
    EXPECT_EQ(play(), play());
}

TEST(BotRounds, BombsArePassedOn) {
    const auto passes = [](const MatchBench& match, RoundTable& into) {
        // The 1 prevents a division by zero in a round without an explosion. With 12 passes and 4
        // explosions the value is 3, and the mean has to be above that.
        into.Add("passes per explosion", static_cast<double>(match.Told.Heard(SfxId::BombPass))
                                             / std::max(match.Told.Heard(SfxId::Explosion), 1));
    };
    const RoundTable table = Play(GameModeKind::HotPotato, "HotPotato", HotPotatoGame::FenceRadius, passes);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("passes per explosion"), 3);
}

TEST(BotRounds, TheHillIsFoughtFor) {
    const auto points = [](const MatchBench& match, RoundTable& into) {
        int all = 0;
        for (const NorbleBody* body : match.Norbles) all += match.Game().Score(*body);
        into.Add("points of all", all);
        into.Add("points of the first", match.Game().Score(*match.Round().Ranking().front()));
    };
    // The corners are 9.3 away from the middle.
    const RoundTable table = Play(GameModeKind::KingOfHill, "KingOfHill", 9.5f, points);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("credited to a hitter"), 0.5);
}

TEST(BotRounds, StonesSinkUnderRunners) {
    const auto stones = [](const MatchBench& match, RoundTable& into) {
        // Counts cracks by the sounds the match gave out, not by looking at the floor.
        into.Add("stones cracked", match.Told.Heard(SfxId::Crack));
        into.Add("sudden death", match.Round().IsTimeUp());
    };
    const RoundTable table = Play(GameModeKind::HexFall, "HexFall", HexTiles().Radius() + 0.4f, stones);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("stones cracked"), 40); // a creature that stands still cracks a single stone and is out
}
} // namespace
