/*
 * Waits for a network match and photographs it without steering it. AwaitMatch comes first, then
 * Take follows the round from the countdown to the results.
 */
#include "game/devtools/tours/NetMatchPictures.h"

#include "game/core/RoundManager.h"
#include "game/devtools/tours/Tour.h"
#include "game/director/GameBootstrap.h"

namespace {
// Longest waits for the countdown and for the end of the round, in seconds.
constexpr float LongestCountdown = 20, LongestRound = 150;
constexpr float PlayInterval = 6;
} // namespace

Task<> NetMatchPictures::AwaitMatch(float most) {
    const GameBootstrap& director = Tour::Director();
    co_await Tour::WaitFor(
        "a match over the net",
        [&] { return director.IsOnlineMatch() && director.CurrentFlow() == GameBootstrap::Flow::Match; }, most);
}

Task<> NetMatchPictures::Take(Tour& tour, int mostOfPlay) {
    // Looks the round up afresh at each use, since it can vanish while the coroutine is suspended.
    const auto round = [] { return Tour::Director().Round(); };
    co_await Tour::PassCountdown(LongestCountdown);
    co_await tour.Snap(1.2f);
    for (int shot = 0; shot < mostOfPlay; ++shot) {
        co_await RealSeconds(PlayInterval);
        // Checked after the pause, so a round that ended meanwhile gives no further picture of
        // play.
        if (!round() || !round()->IsPlaying()) break;
        co_await tour.Snap(0);
    }
    // A lost round or connection ends the wait as well, not just the results.
    co_await Tour::WaitFor(
        "the results",
        [=] { return !round() || round()->Phase() == RoundPhase::Results || !Tour::Director().IsOnlineMatch(); },
        LongestRound);
    co_await tour.Snap(1.4f);
}
