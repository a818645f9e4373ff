/*
 * Checks how play feeds the stats, and how these lead to achievements, rewards and the number of
 * things left to claim. A counted stat goes through Progression or PlayerStats into the profile,
 * and listeners learn the key, the amount and the new value. Achievements are reported when a
 * target is passed but paid only on a claim. Several tests call Restart() or change the account to
 * see what is kept with the profile.
 */
#include "game/player/FriendList.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerWallet.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>

namespace {
struct Progress : PlayerTest {};
} // namespace

TEST_F(Progress, CountsTheResultsOfAMatch) {
    std::map<std::string, int> counted;
    // The amounts are added up per key, so the comparison with the whole map also fails if a key
    // is counted that is not listed.
    PlayerStats::Changed.Add([&](std::string_view key, int amount, int) { counted[std::string(key)] += amount; });
    // Place 3 among 2 players adds nothing to top3. The 2 expected there come from the first and
    // the second place further down.
    Progression::OnMatch(GameModeKind::KingOfHill, 3, 2, false, true, 0);
    Progression::OnMatch(GameModeKind::KingOfHill, 1, 8, true, true, 45);
    Progression::OnMatch(GameModeKind::HexFall, 4, 8, false, true, 9);
    // The score of 9 leaves no trace, here or for HexFall, since a score is counted only for
    // KingOfHill.
    Progression::OnMatch(GameModeKind::HotPotato, 2, 8, false, false, 9);
    // A tournament with 0 rounds still counts as one round.
    Progression::OnTournament(2, 8, 0);
    EXPECT_EQ(counted, (std::map<std::string, int>{{"matches", 4},
                                                   {"matches.koth", 2},
                                                   {"matches.hexfall", 1},
                                                   {"matches.hotpotato", 1},
                                                   {"wins", 1},
                                                   {"wins.koth", 1},
                                                   {"top3", 2},
                                                   {"koth_points", 45},
                                                   {"hex_survive", 1},
                                                   {"tournaments", 1},
                                                   {"rounds", 1},
                                                   {"podiums", 1}}));
    Restart();
    EXPECT_EQ(PlayerStats::Get("koth_points"), 45); // saved together with the match
    EXPECT_EQ(PlayerStats::Get(Stat::Matches), 0);  // counted by the match rewards instead
}

TEST_F(Progress, KeepsCountersWithinBounds) {
    std::vector<int> values;
    PlayerStats::Changed.Add([&](std::string_view, int, int value) { values.push_back(value); });
    PlayerStats::Count(Stat::Drops, 5);
    // Taking 9 from 5 stops at 0, so counters do not become negative.
    PlayerStats::Count(Stat::Drops, -9);
    PlayerStats::Count(Stat::Drops, 0);
    PlayerStats::Count("", 1);
    PlayerStats::Count(Stat::Drops, 999'999'999);
    PlayerStats::Count(Stat::Drops, std::numeric_limits<int>::max());
    // Six calls give four reports: an amount of 0 and an empty key are ignored. The last call is
    // held at one billion, where a plain int sum would overflow.
    EXPECT_THAT(values, testing::ElementsAre(5, 0, 999'999'999, 1'000'000'000));
    EXPECT_EQ(Profile().Stats.size(), 1u);

    // The repair removes the empty key but keeps both entries for drops. The later one is in use:
    // its 2 becomes 3, while the first entry keeps its 1.
    Profile().Stats = {{"drops", 1}, {"", 7}, {"drops", 2}};
    PlayerStats::Repair(Profile());
    PlayerStats::Count(Stat::Drops);
    EXPECT_EQ(PlayerStats::Get(Stat::Drops), 3);
    EXPECT_EQ(Profile().Stats[0].Value, 1);
    EXPECT_EQ(Profile().Stats.size(), 2u);
}

TEST_F(Progress, ReportsAchievementsWhenReached) {
    std::vector<std::string> reached;
    Achievements::Reached.Add(
        [&](const AchievementDef& def, int tier) { reached.push_back(Achievements::Key(def, tier)); });
    Progression::Count(Stat::Drops, 99);
    EXPECT_TRUE(reached.empty());
    // The count goes from 99 to 549. Only the first tier is reported, although both are ready to
    // be claimed afterwards.
    Progression::Count(Stat::Drops, 450); // passes two targets
    Progression::Count(Stat::Drops, 50);
    EXPECT_THAT(reached, testing::ElementsAre("drops:0"));

    const AchievementDef& drops = *Achievements::Find("drops");
    EXPECT_EQ(Achievements::ReadyTiers(drops), 2);
    // A claim pays one tier, the lowest that is ready, and returns its index. It returns -1 when
    // none is left.
    EXPECT_EQ(Achievements::Claim(drops), 0);
    EXPECT_EQ(Achievements::Claim(drops), 1);
    EXPECT_EQ(Achievements::Claim(drops), -1);
    int value = 0, target = 0;
    // With two tiers claimed, progress is measured towards the third target of 2500.
    EXPECT_FLOAT_EQ(Achievements::Progress(drops, value, target), 599 / 2500.0f);
    EXPECT_EQ(Achievements::TotalPoints(), 35);

    GuestAccount::Create("Bora"); // another player on the same device
    Progression::Count(Stat::Drops, 100);
    // The new account starts from 0 and reports the first tier for itself, so reports of the
    // earlier player must not hold it back.
    EXPECT_THAT(reached, testing::ElementsAre("drops:0", "drops:0"));
}

TEST_F(Progress, ClaimsAllAchievementsAtOnce) {
    Profile().Wins = 12;
    Profile().Xp = 539; // level 4, but the reward leads to level 5, which is an achievement, too
    int saves = 0;
    GuestAccount::Saved.Add([&] { ++saves; });
    const Achievements::ClaimAllResult first = Achievements::ClaimAll();
    // Two tiers were paid, but the profile is saved once for all of them.
    EXPECT_EQ(saves, 1);
    EXPECT_THAT((std::vector{first.Tiers, first.Achievements, first.Kristal, first.Damla, first.Xp, first.BestTier}),
                testing::ElementsAre(2, 1, 9, 240, 160, 1));
    // The 9 come from the achievement and the 10 from the reward for level 5.
    EXPECT_EQ(PlayerWallet::Kristal(), 20 + 9 + 10);
    // What the first call itself made ready was not paid in that call and had to wait for this
    // one.
    EXPECT_EQ(Achievements::ClaimAll().Tiers, 2); // for level 5, and for the cosmetics that came with the levels
    EXPECT_EQ(Achievements::ClaimAll().Tiers, 0);
}

TEST_F(Progress, CountsUnclaimedRewards) {
    Profile().Wins = 1;
    SeasonPass::AddPoints(168);
    const int ready = Progression::AttentionCount();
    // One win makes one achievement reward ready, and the season points account for the other two.
    EXPECT_EQ(ready, 1 + 2);
    Challenges::Of(ChallengePeriod::Daily)[0].Progress = 99;
    EXPECT_EQ(Progression::AttentionCount(), ready + 1);
    GuestAccount::Delete();
    // Without an account there is nothing to claim, and the call must still work.
    EXPECT_EQ(Progression::AttentionCount(), 0);
}

TEST_F(Progress, PaysRewardsOfEveryKind) {
    const struct {
        RewardDef Reward;
        int Damla, Kristal, Xp, Points, Copies, Cosmetics;
        const char* Text;
    } cases[] = {
        {RewardDef::Damla(1500), 1500, 0, 0, 0, 0, 0, "+1,500"},
        {RewardDef::Kristal(5), 0, 5, 0, 0, 0, 0, "+5"},
        {RewardDef::Xp(10), 0, 0, 10, 0, 0, 0, "reward.xp_amount"},
        {RewardDef::Points(7), 0, 0, 0, 7, 0, 0, "+7"},
        {RewardDef::Egg("rare"), 0, 0, 0, 0, 1, 0, "egg.rare"},
        {RewardDef::Egg("dragon"), 0, 0, 0, 0, 1, 0, "egg.common"},
        {RewardDef::Cosmetic("hat.wizard"), 0, 0, 0, 0, 0, 1, "cos.hat.wizard"},
        // Already owned, so it pays Damla instead.
        {RewardDef::Cosmetic("hat.wizard"), 500, 0, 0, 0, 0, 0, "cos.hat.wizard"},
        {RewardDef::Cosmetic("hat.gone"), 200, 0, 0, 0, 0, 0, "hat.gone"},
        {RewardDef(), 0, 0, 0, 0, 0, 0, ""},
    };
    for (const auto& each : cases) {
        // This has to be a copy, because Grant() changes the profile that the reference below
        // refers to.
        const PlayerProfile before = Profile();
        const RewardDef::Granted granted = each.Reward.Grant();
        const PlayerProfile& now = Profile();
        EXPECT_EQ(now.Damla - before.Damla, each.Damla);
        EXPECT_EQ(granted.Damla, each.Damla);
        EXPECT_EQ(now.Kristal - before.Kristal, each.Kristal);
        EXPECT_EQ(now.Xp - before.Xp, each.Xp);
        EXPECT_EQ(SeasonPass::Points() - before.SeasonPoints, each.Points);
        EXPECT_EQ(now.Hatches - before.Hatches, each.Copies);
        // A hatch result comes with an egg and with no other kind of reward.
        EXPECT_EQ(granted.Hatch.has_value(), each.Copies == 1);
        EXPECT_EQ(std::ssize(now.Cosmetics) - std::ssize(before.Cosmetics), each.Cosmetics);
        EXPECT_EQ(each.Reward.ShortText(), each.Text);
    }
}

TEST_F(Progress, RemembersThePlayersOfTheLastMatch) {
    int changes = 0;
    FriendList::Changed.Add([&] { ++changes; });
    FriendList::RecordMatch(std::vector<RecentPlayer>(11, {"=Bora", "ink", "red"}));
    Restart();
    // Eleven players were recorded, but eight are kept, and they survive the restart.
    EXPECT_EQ(FriendList::Recent().size(), 8u);
    // An empty match replaces the list too. It is not ignored, and listeners are told.
    FriendList::RecordMatch({});
    EXPECT_EQ(FriendList::Recent().size(), 0u);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(FriendList::DisplayName({}), "?");
    // The second text is preferred to the first, and the equals sign in front of it is not shown.
    EXPECT_EQ(FriendList::DisplayName({"Bora", "=Ece"}), "Ece");
}
