/*
 * Describes three events as snapshots and picks the one to advertise. Tournament, DoubleXp and
 * Daily read their sources anew on each call, and Choose decides from those values alone.
 */
#include "game/menu/EventSpotlight.h"

#include "engine/base/Clock.h"
#include "game/online/TournamentFeed.h"
#include "game/player/progress/DailyRewards.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/text/Loc.h"

// Ready is tested before Live because Daily sets both together, and a waiting reward should be
// named as such.
std::string EventSpot::TagKey() const { return Ready ? "event.ready" : Live ? "event.live" : "event.soon"; }

std::string EventSpot::ChipText() const {
    if (Ready) return Loc::Get("events.daily.claim");
    const std::string time = LiveEvents::FormatCountdown(Countdown);
    return Live ? Loc::Get("event.live") + " · " + time : time;
}

EventSpot EventSpotlight::Tournament() {
    TournamentFeed::Refresh(false);
    const TournamentSlot* slot = TournamentFeed::Upcoming();
    if (!slot) return {};
    // The countdown runs to the end of a live slot, otherwise to its start.
    return {.IconArt = "Crown",
            .TitleKey = "event.tournament",
            .Live = slot->Live,
            .Countdown = (slot->Live ? slot->EndsAt : slot->StartsAt) - Clock::UtcSeconds(),
            .Style = UiArt::Purple,
            .Valid = true};
}

EventSpot EventSpotlight::DoubleXp() {
    return {.IconArt = "Bolt",
            .TitleKey = "event.doublexp",
            .Live = LiveEvents::DoubleXpActive(),
            .Countdown = LiveEvents::DoubleXpCountdown(),
            .Style = UiArt::Teal,
            .Valid = true};
}

EventSpot EventSpotlight::Daily() {
    const bool waits = DailyRewards::CanClaim();
    return {.IconArt = "Gift",
            .TitleKey = "event.daily",
            .Live = waits,
            .Ready = waits,
            .Countdown = DailyRewards::UntilNext(),
            .Style = UiArt::Pink,
            .Valid = true};
}

EventSpot EventSpotlight::Next() { return Choose(Tournament(), DoubleXp(), Daily()); }

EventSpot EventSpotlight::Choose(const EventSpot& tournament, const EventSpot& doubleXp, const EventSpot& daily) {
    constexpr std::int64_t Soon = 60 * 60; // seconds; a daily reward that comes later than this is not advertised
    if (tournament.Valid && tournament.Live) return tournament;
    if (doubleXp.Live) return doubleXp;
    if (daily.Ready) return daily;
    // Valid is checked first because an empty spot has countdown 0 and would otherwise win. On a
    // tie, double XP is kept.
    const EventSpot& first = tournament.Valid && tournament.Countdown < doubleXp.Countdown ? tournament : doubleXp;
    // With double XP 7200 seconds away, a daily reward due in 1800 is chosen, but one due in 5000
    // is not, since it lies beyond Soon.
    return daily.Countdown < first.Countdown && daily.Countdown < Soon ? daily : first;
}
