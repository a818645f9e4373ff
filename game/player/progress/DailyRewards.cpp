/*
 * Runs the seven-step daily login reward and works out when the double XP event is active. Daily
 * claims use UTC day numbers kept in the profile, together with a streak that picks the reward
 * slot. The weekend event goes by the device's local time instead, so the two can change over at
 * different hours. The formatting helpers at the end turn seconds left into display text.
 */
#include "game/player/progress/DailyRewards.h"

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "game/online/GameConfig.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <ctime>
#include <fmt/format.h>

// One entry per slot, 0 to 6. A longer streak starts over at the first entry.
const std::array<Price, 7> DailyRewards::Rewards{{{Currency::Damla, 50},
                                                  {Currency::Damla, 75},
                                                  {Currency::Damla, 100},
                                                  {Currency::Kristal, 5},
                                                  {Currency::Damla, 150},
                                                  {Currency::Damla, 200},
                                                  {Currency::Kristal, 20}}};
Event<> DailyRewards::Changed;
bool LiveEvents::ForceDoubleXp = false;

namespace {
constexpr std::int64_t SecondsPerDay = 86'400;

std::tm LocalTime() {
    const std::time_t now = Clock::UtcSeconds();
    std::tm local{};
    localtime_r(&now, &local);
    return local;
}

struct Span {
    std::int64_t Days, Hours, Minutes, Seconds;

    // Negative times count as 0. For example, 90,061 seconds split into 1 day, 1 hour, 1 minute
    // and 1 second.
    explicit Span(std::int64_t seconds) {
        seconds = std::max<std::int64_t>(seconds, 0);
        Days = seconds / SecondsPerDay;
        Hours = seconds / 3600 % 24;
        Minutes = seconds / 60 % 60;
        Seconds = seconds % 60;
    }
};

const Statics::Entry resetRewards{&DailyRewards::ResetStatics};
const Statics::Entry resetEvents{&LiveEvents::ResetStatics};
} // namespace

// Days since 1 January 1970 in UTC, so the number changes at the same moment everywhere.
int DailyRewards::Today() { return static_cast<int>(Clock::UtcSeconds() / SecondsPerDay); }
std::int64_t DailyRewards::UntilNext() { return UntilDay(Today() + 1); }

// Seconds until the given day number begins, or 0 if it already has. The 64-bit constant keeps the
// product from overflowing an int.
std::int64_t DailyRewards::UntilDay(int day) {
    return std::max<std::int64_t>(day * SecondsPerDay - Clock::UtcSeconds(), 0);
}

bool DailyRewards::CanClaim() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && profile->DailyDay != Today();
}

// The slot claimed today, or the one that can be claimed now. It falls back to 0 after a missed
// day.
int DailyRewards::TodaySlot() {
    const PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return 0;
    const int today = Today(), count = static_cast<int>(Rewards.size());
    // After today's claim the streak already includes today, so a streak of 3 means slot 2. Before
    // the claim, the streak from yesterday is itself the next slot: 3 gives slot 3, and 7 wraps to
    // 0.
    if (profile->DailyDay == today) return (std::max(profile->DailyStreak, 1) - 1) % count;
    if (profile->DailyDay == today - 1) return std::max(profile->DailyStreak, 0) % count;
    return 0;
}

// Slots before today's belong to the current round and count as claimed; today's own slot depends
// on CanClaim().
bool DailyRewards::IsClaimed(int slot) { return slot < TodaySlot() || (slot == TodaySlot() && !CanClaim()); }

bool DailyRewards::TryClaim(Price& reward) {
    reward = {};
    if (!CanClaim()) return false;
    const GuestAccount::Batch batch;
    PlayerProfile& profile = *GuestAccount::Current();
    const int today = Today(), slot = TodaySlot();
    // A missed day clears the streak before it is counted up, so the new run begins at 1.
    if (profile.DailyDay != today - 1) profile.DailyStreak = 0;
    CountUp(profile.DailyStreak);
    // The day is set before the wallet changes and Changed is raised, so listeners already see
    // today as claimed.
    profile.DailyDay = today;
    reward = Rewards[static_cast<std::size_t>(slot)];
    GuestAccount::Persist();
    PlayerWallet::Add(reward);
    Changed();
    Progression::Count(Stat::DailyClaims);
    return true;
}

void DailyRewards::ResetStatics() { Changed.Clear(); }

// Either forced switch wins over the calendar. Otherwise the event needs the weekend setting and a
// local Saturday or Sunday.
bool LiveEvents::DoubleXpActive() {
    if (ForceDoubleXp || GameConfig::DoubleXpForced()) return true;
    const int weekday = LocalTime().tm_wday; // day of the week; Sunday is 0
    return GameConfig::DoubleXpWeekend() && (weekday == 0 || weekday == 6);
}

// Seconds until the weekend event ends if double XP is active, or until it begins if not, measured
// to local midnight.
std::int64_t LiveEvents::DoubleXpCountdown() {
    std::tm edge = LocalTime();
    const int edgeDay = DoubleXpActive() ? 1 : 6; // the event ends on Monday (1) and begins on Saturday (6)
    // Days to the next such weekday. On Wednesday (3), Saturday is (6 - 3 + 7) % 7 = 3 days off;
    // on Sunday (0), Monday is 1 day off. A result of 0 means today's midnight has passed, so the
    // next line uses a full week.
    const int days = (edgeDay - edge.tm_wday + 7) % 7;
    edge.tm_mday += days == 0 ? 7 : days;
    edge.tm_hour = edge.tm_min = edge.tm_sec = 0;
    edge.tm_isdst = -1; // let mktime find out whether daylight saving time applies then
    // mktime also carries a day past the end of the month into the next one, and its result is in
    // UTC seconds like the clock.
    return std::mktime(&edge) - Clock::UtcSeconds();
}

// Shows the two largest fitting units: 3,725 seconds give 1 hour and 2 minutes, and the 5 seconds
// are dropped.
std::string LiveEvents::FormatShort(std::int64_t seconds) {
    const Span span(seconds);
    const auto format = [](std::string_view key, std::int64_t one, std::int64_t other) {
        return Loc::Format(key, {static_cast<int>(one), static_cast<int>(other)});
    };
    if (span.Days > 0) return format("time.short_dh", span.Days, span.Hours);
    if (span.Hours > 0) return format("time.short_hm", span.Hours, span.Minutes);
    return format("time.short_ms", span.Minutes, span.Seconds);
}

// Hours stay below 24 because whole days go in front: 90,061 seconds give 1 day and "01:01:01".
// Under a day, the clock stands alone.
std::string LiveEvents::FormatCountdown(std::int64_t seconds) {
    const Span span(seconds);
    std::string clock = fmt::format("{:02}:{:02}:{:02}", span.Hours, span.Minutes, span.Seconds);
    if (span.Days == 0) return clock;
    return Loc::Format("time.days_clock", {static_cast<int>(span.Days), std::move(clock)});
}

void LiveEvents::ResetStatics() { ForceDoubleXp = false; }
