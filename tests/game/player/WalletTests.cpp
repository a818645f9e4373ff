/*
 * The wallet keeps each balance between zero and its limit, refuses to overspend and shortens
 * large amounts for display. The tests start from the new player's 250 Damla and 20 Kristal and
 * watch both the balances and the change events.
 */
#include "game/player/PlayerWallet.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>
#include <tuple>

namespace {
struct Wallet : PlayerTest {};
} // namespace

TEST_F(Wallet, KeepsBalancesWithinTheirLimits) {
    using Change = std::tuple<Currency, int, int>;
    // Records the balance before and after each change, so a change cut off at a limit shows the
    // amount really applied.
    std::vector<Change> changes;
    PlayerWallet::Changed.Add(
        [&](Currency currency, int before, int now) { changes.emplace_back(currency, before, now); });
    PlayerWallet::Add(Currency::Kristal, -30);
    PlayerWallet::Add(Currency::Kristal, 0);
    PlayerWallet::Add(Currency::Damla, 9'999'990 - 250);
    // Added without care, this would overflow an int. The balance stops at 9,999,999, so the next
    // 50 change nothing and send no event.
    PlayerWallet::Add(Currency::Damla, std::numeric_limits<int>::max());
    PlayerWallet::Add(Currency::Damla, 50);
    EXPECT_THAT(changes, testing::ElementsAre(Change(Currency::Kristal, 20, 0), Change(Currency::Damla, 250, 9'999'990),
                                              Change(Currency::Damla, 9'999'990, 9'999'999)));
    Profile().Damla = -500; // as in a damaged file
    // A negative balance counts as zero, so the result is 100 and not -400.
    PlayerWallet::Add(Currency::Damla, 100);
    EXPECT_EQ(PlayerWallet::Damla(), 100);
}

TEST_F(Wallet, RefusesToSpendMoreThanItHolds) {
    EXPECT_FALSE(PlayerWallet::TrySpend(Price::Damla(251)));
    EXPECT_EQ(PlayerWallet::Damla(), 250);
    EXPECT_TRUE(PlayerWallet::TrySpend(Price::Damla(250)));
    EXPECT_EQ(PlayerWallet::Damla(), 0);
    // A negative price is accepted but pays nothing out.
    EXPECT_TRUE(PlayerWallet::TrySpend(Price::Damla(-5)));
    EXPECT_TRUE(PlayerWallet::CanAfford(Price::Damla(0)));
    EXPECT_EQ(PlayerWallet::Damla(), 0);

    // Without an account, adding has to be harmless and spending fails.
    GuestAccount::Delete();
    PlayerWallet::Add(Currency::Damla, 5);
    EXPECT_FALSE(PlayerWallet::TrySpend(Price::Damla(1)));
}

TEST_F(Wallet, ShortensMillions) {
    // Millions get one decimal, which is dropped when it is zero: 1,240,000 becomes 1.2M, but
    // 9,999,999 rounds to 10M. Larger amounts are rounded to whole millions, so 25,600,000 becomes
    // 26M.
    const std::pair<int, const char*> cases[] = {{-1500, "-1,500"},   {999'999, "999,999"}, {1'000'000, "1M"},
                                                 {1'240'000, "1.2M"}, {1'500'000, "1.5M"},  {9'999'999, "10M"},
                                                 {25'600'000, "26M"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(PlayerWallet::Format(amount), text);
}
