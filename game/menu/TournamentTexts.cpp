/*
 * Turns the state of the tournament feed into localized texts, asking the feed anew on each call,
 * so callers should not keep the results for long.
 */
#include "game/menu/TournamentTexts.h"

#include "engine/base/Math.h"
#include "game/online/TournamentFeed.h"
#include "game/player/PlayerWallet.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

std::string TournamentTexts::Offer() {
    constexpr int LeastMinutes = 5, MostMinutes = 120; // from MostMinutes on, the text uses hours
    const TournamentSchedule& online = TournamentFeed::Schedule();
    const bool isOften = online.EveryMinutes < MostMinutes;
    // An interval of 3 minutes is shown as 5, and 90 stays 90 minutes. From 120 on, hours are
    // rounded: 170 minutes become 3 hours.
    const int time = isOften ? std::max(online.EveryMinutes, LeastMinutes)
                             : RoundToInt(static_cast<float>(online.EveryMinutes) / 60);
    return Loc::Format(isOften ? "events.tournament.desc_min" : "events.tournament.desc",
                       {time, PlayerWallet::Format(online.PrizeKristal), PlayerWallet::Format(online.PrizeDamla)});
}

std::string TournamentTexts::LastRank() {
    const int rank = TournamentFeed::LastRank();
    // A rank of 0 or less means there is no result.
    return rank > 0 ? Loc::Format("events.tournament.rank", {rank, TournamentFeed::LastPlayers()}) : std::string();
}
