/*
 * Checks the season pass through its static functions, against a player profile and a clock that
 * the tests move with GoTo. The season follows from the clock, points turn into tiers, and a tier
 * has a free and a premium reward that can be claimed once. When a season is over, Sync pays its
 * unclaimed rewards into the wallet as Damla and Kristal. Many amounts build on the tier costs,
 * which begin at 80 and rise by 8: tiers 1 to 5 are reached at 80, 168, 264, 368 and 480 points.
 */
#include "game/player/PlayerWallet.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/SeasonPass.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>

namespace {
using testing::ElementsAre;

struct Season : PlayerTest {};
} // namespace

TEST_F(Season, ChangesEverySixWeeks) {
    // Day 20737 lies before the first season: number and day stay at 1, but the remaining time
    // still runs until day 20780, which makes 43 days.
    const struct {
        int Day, Number, DayOfSeason;
        std::int64_t Left;
    } cases[] = {{20737, 1, 1, 43}, {20738, 1, 1, 42}, {20779, 1, 42, 1}, {20780, 2, 1, 42}};
    for (const auto& each : cases) {
        GoTo(each.Day, 0);
        EXPECT_EQ(SeasonPass::Number(), each.Number);
        EXPECT_EQ(SeasonPass::Day(), each.DayOfSeason);
        EXPECT_EQ(SeasonPass::TimeLeft(), each.Left * 86'400);
    }
}

TEST_F(Season, PointsLeadToTiers) {
    // With 167 points, tier 1 is reached and 87 of the next 88 are collected; one more point gives
    // tier 2 and 0 of 96. At 5880 all 30 tiers are reached, and the progress reads 1 of 1, so the
    // bar is full and nothing is divided by zero.
    const struct {
        int Points, Tier, Into, Needed;
    } cases[] = {{0, 0, 0, 80}, {167, 1, 87, 88}, {168, 2, 0, 96}, {5879, 29, 311, 312}, {5880, 30, 1, 1}};
    SeasonPass::Sync();
    for (const auto& each : cases) {
        Profile().SeasonPoints = each.Points;
        int into = 0, needed = 0;
        EXPECT_FLOAT_EQ(SeasonPass::Progress(into, needed),
                        static_cast<float>(each.Into) / static_cast<float>(each.Needed));
        EXPECT_THAT((std::vector{SeasonPass::Tier(), into, needed}), ElementsAre(each.Tier, each.Into, each.Needed));
    }
    // The sum ends at the cap of ten million instead of overflowing.
    SeasonPass::AddPoints(std::numeric_limits<int>::max());
    EXPECT_EQ(SeasonPass::Points(), 10'000'000);
    Profile().SeasonPoints = std::numeric_limits<int>::min(); // as in a damaged file
    // Negative points count as 0, so 80 more lead to tier 1.
    EXPECT_EQ(SeasonPass::AddPoints(80), 1);
}

TEST_F(Season, GivesBothRewardsOfATierOnce) {
    EXPECT_FALSE(SeasonPass::BuyPremium()); // the player has only 20 Kristal
    // The price is 380, which leaves the 20 that are checked after the purchase.
    Profile().Kristal = 400;
    EXPECT_EQ(SeasonPass::AddPoints(80), 1);
    EXPECT_FALSE(SeasonPass::Claim(1, true));
    EXPECT_FALSE(SeasonPass::Claim(2, false));
    EXPECT_EQ(SeasonPass::Claim(1, false)->Damla, 100);
    EXPECT_FALSE(SeasonPass::Claim(1, false));

    EXPECT_TRUE(SeasonPass::BuyPremium());
    EXPECT_FALSE(SeasonPass::BuyPremium());
    EXPECT_EQ(PlayerWallet::Kristal(), 20);
    EXPECT_EQ(SeasonPass::Points(), 264); // the purchase adds two tiers
    // Three tiers have six rewards, and the free one of tier 1 is already taken.
    EXPECT_EQ(SeasonPass::ClaimableCount(), 5);
    EXPECT_EQ(SeasonPass::Claim(1, true)->Kristal, 20);
    EXPECT_TRUE(SeasonPass::Claim(3, false)->Hatch);
    EXPECT_EQ(PlayerStats::Get(Stat::Tiers), 3);
}

TEST_F(Season, PaysOutUnclaimedRewardsAtItsEnd) {
    PlayerProfile& profile = Profile();
    profile.Kristal = 400;
    SeasonPass::BuyPremium();
    // The purchase gave 168 points for two tiers, so 312 are added here.
    SeasonPass::AddPoints(480 - SeasonPass::Points()); // reaches tier 5
    SeasonPass::Claim(2, false);
    profile.Damla = profile.Kristal = 0;
    GoTo(20780);
    // Reading the points pays nothing yet. Otherwise the recorder, which starts later, would miss
    // the message about the payout.
    EXPECT_EQ(SeasonPass::Points(), 0);
    const Log::Recorder log;
    SeasonPass::Sync();
    // Unclaimed: free 100, an egg worth 250, 150 and 10 Kristal; premium 20 Kristal, 300, 15 Kristal, an egg worth 600
    // and a hat worth 500.
    EXPECT_EQ(profile.Damla, 1900);
    EXPECT_EQ(profile.Kristal, 45);
    EXPECT_EQ(log.All(), "[Quorbel] Eski sezon (1) alınmamış ödülleri cüzdana yazıldı: 1900 Damla, 45 Kristal.\n");
    EXPECT_FALSE(SeasonPass::Premium());
    SeasonPass::AddPoints(80);
    GoTo(FirstDay); // the clock was set back, so nothing is paid
    SeasonPass::Sync();
    EXPECT_EQ(profile.Damla, 1900);
    EXPECT_EQ(profile.SeasonId, 1);
}

TEST_F(Season, SurvivesStartsWithAWrongClock) {
    constexpr int Third = SeasonPass::StartDay + 2 * SeasonPass::LengthDays;
    GoTo(Third);
    Profile().Kristal = 400;
    SeasonPass::BuyPremium();
    SeasonPass::AddPoints(264 - SeasonPass::Points()); // reaches tier 3
    SeasonPass::Claim(1, true);
    const auto startOn = [](int day) {
        GoTo(day);
        Restart();
        SeasonPass::Sync();
    };
    // Taken after the claim, so its 20 Kristal don't appear in the differences below.
    const int damla = Profile().Damla, kristal = Profile().Kristal;

    startOn(0); // the clock was reset, for example by an empty battery
    EXPECT_EQ(SeasonPass::Points(), 0);
    startOn(Third);
    EXPECT_TRUE(SeasonPass::Premium());
    EXPECT_EQ(SeasonPass::Points(), 264);
    EXPECT_EQ(SeasonPass::ClaimableCount(), 5);
    EXPECT_EQ(Profile().Damla, damla);

    // The clock is far ahead, so the season seems over and is paid out: 100, 120, 250, 300 and 15 Kristal.
    startOn(Third + 900);
    EXPECT_EQ(Profile().Damla, damla + 770);
    EXPECT_EQ(Profile().Kristal, kristal + 15);
    startOn(Third);
    EXPECT_TRUE(SeasonPass::Premium());
    EXPECT_EQ(SeasonPass::ClaimableCount(), 0) << "what was paid out can't be claimed again";
    // 264 + 104 = 368 points reach tier 4. Its two rewards are the only new ones, and are paid out
    // below as 150 and 600 Damla.
    SeasonPass::AddPoints(104);
    EXPECT_EQ(SeasonPass::ClaimableCount(), 2);

    startOn(0);
    startOn(Third + SeasonPass::LengthDays); // the season ended while the clock was wrong
    EXPECT_EQ(Profile().Damla, damla + 770 + 150 + 600);
    startOn(Third + 2 * SeasonPass::LengthDays);
    EXPECT_EQ(Profile().Damla, damla + 770 + 150 + 600);
}

TEST_F(Season, CanBeReadFromAFile) {
    folder.Put("resources/Quorbel/Progression/Season_1.json",
               R"({"NameKey":"season.9.name","Theme":[1,0,0],"Tiers":[{"Cost":0,"Free":{"Kind":5,"Amount":3}}]})");
    folder.Put("resources/Quorbel/Progression/Season_2.json", "{");
    EXPECT_EQ(SeasonPass::Def().NameKey, "season.9.name");
    EXPECT_EQ(SeasonPass::Def().Theme, (Color{1, 0, 0}));
    // A cost of 0 is raised to 1, so the only tier needs one point.
    EXPECT_EQ(SeasonPass::Def().TotalPoints(), 1);
    EXPECT_EQ(SeasonPass::RewardOf(1, false), RewardDef::Xp(3));
    const Log::Recorder log;
    GoTo(20780);
    EXPECT_EQ(SeasonPass::TierCount(), 1); // the file is damaged, so the first season is used
    EXPECT_EQ(log.Count("Season_2"), 1);
}
