/*
 * Checks the daily reward with its streak and the weekend event that doubles experience. Both
 * depend on the clock, which GoTo() sets to a day and a second in UTC, while the event also
 * depends on the time zone of the device. A claim is possible once a day, and a missed day starts
 * the streak again.
 */
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "tests/game/player/PlayerTest.h"

#include <cstdlib>
#include <ctime>

namespace {
struct Calendar : PlayerTest {};

// Sets the time zone of the device while the object exists.
class TimeZone {
public:
    explicit TimeZone(const char* zone) { Set(zone); }
    // Goes back to UTC and not to the zone set before, so objects of this class should not be
    // nested.
    ~TimeZone() { Set("UTC"); }

private:
    static void Set(const char* zone) {
        setenv("TZ", zone, 1);
        // The C library reads TZ again here, so that local times follow the new zone.
        tzset();
    }
};
} // namespace

TEST_F(Calendar, PaysMoreEveryDayUntilADayIsMissed) {
    Price reward;
    int day = FirstDay;
    // The rewards repeat after seven days, so the eighth day pays 50 Damla like the first while
    // the streak goes on to 8.
    for (const Price expected : {Price::Damla(50), Price::Damla(75), Price::Damla(100), Price::Kristal(5),
                                 Price::Damla(150), Price::Damla(200), Price::Kristal(20), Price::Damla(50)}) {
        GoTo(day++, 0);
        const int before = PlayerWallet::Get(expected.Currency);
        EXPECT_TRUE(DailyRewards::TryClaim(reward));
        EXPECT_EQ(reward, expected);
        EXPECT_EQ(PlayerWallet::Get(expected.Currency), before + expected.Amount);
        EXPECT_FALSE(DailyRewards::TryClaim(reward));
    }
    EXPECT_EQ(Profile().DailyStreak, 8);
    EXPECT_TRUE(DailyRewards::IsClaimed(0));
    EXPECT_FALSE(DailyRewards::IsClaimed(1));

    GoTo(day, 86'399);
    EXPECT_EQ(DailyRewards::TodaySlot(), 1);
    EXPECT_EQ(DailyRewards::UntilNext(), 1);
    // Nothing was claimed on the day before, so the slot falls back to 0 and the streak restarts
    // at 1.
    GoTo(day + 1);
    EXPECT_EQ(DailyRewards::TodaySlot(), 0);
    EXPECT_TRUE(DailyRewards::TryClaim(reward));
    EXPECT_EQ(reward, Price::Damla(50));
    EXPECT_EQ(Profile().DailyStreak, 1);
}

TEST_F(Calendar, DoublesExperienceOnLocalWeekends) {
    constexpr int Hour = 3600, Friday = FirstDay + 2;
    // The countdown runs to the end of the weekend while the event is active, and to its start
    // otherwise. Saturday at 10:00 leaves 14 + 24 = 38 hours. The sign in TZ is reversed: XXX-3 is
    // three hours ahead of UTC, so Friday 22:00 is Saturday 01:00 there and 47 hours are left.
    const struct {
        const char* Zone;
        int Day, Second;
        bool IsActive;
        int Countdown;
    } cases[] = {
        {"UTC", Friday, 10 * Hour, false, 14 * Hour},
        {"UTC", Friday + 1, 10 * Hour, true, 38 * Hour},
        {"UTC", Friday + 3, 0, false, 5 * 24 * Hour},
        {"XXX-3", Friday, 22 * Hour, true, 47 * Hour},  // already Saturday in this time zone
        {"XXX8", Friday + 3, 7 * Hour, true, 1 * Hour}, // still Sunday in this time zone
    };
    for (const auto& each : cases) {
        const TimeZone zone(each.Zone);
        GoTo(each.Day, each.Second);
        EXPECT_EQ(LiveEvents::DoubleXpActive(), each.IsActive) << each.Zone << each.Day;
        EXPECT_EQ(LiveEvents::DoubleXpCountdown(), each.Countdown) << each.Zone << each.Day;
    }
    EXPECT_EQ(LiveEvents::FormatCountdown(-5), "00:00:00");
    // 7384 seconds are 2 * 3600 + 3 * 60 + 4. A negative time is shown as zero.
    EXPECT_EQ(LiveEvents::FormatCountdown(7384), "02:03:04");
}
