/*
 * Plays a tournament from the choice of mode to the podium and photographs the steps of each
 * round. TournamentStages calls Visit once per stage until it returns false or the stages run out,
 * and Visit follows the tournament by polling the state of its Lead. Lead can be null, so it is
 * tested before use.
 */
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/player/ModeCatalog.h"

#include <iterator>

namespace {
constexpr float LongestStage = 240, LongestPodium = 30; // seconds

TournamentFlow& Cup() { return Tour::Director().Matches().Tournament(); }
bool Shows(TournamentState state) { return Cup().Lead() && Cup().Lead()->State() == state; }
Task<bool> Reach(std::string what, TournamentState state) {
    // A missing Lead or an existing Screen also ends the wait, which would otherwise run to its
    // limit. Callers can't take the state for granted afterwards.
    return Tour::WaitFor(std::move(what), [=] { return !Cup().Lead() || Shows(state) || Cup().Screen(); });
}

// Photographs one round. Returns false if it was the last.
Task<bool> Visit(Tour& tour, bool isFirst) {
    co_await Reach("the next game", TournamentState::Roulette);
    co_await tour.Snap(isFirst ? 1.1f : 3.2f);
    co_await Reach("a round", TournamentState::Round);
    co_await tour.Snap(1.1f);
    co_await Tour::PassCountdown();
    co_await tour.Snap(isFirst ? 7 : 5);
    // Shows is false without a Lead too, so this wait also ends with the tournament. The next line
    // tells that case and the podium from a further round.
    co_await Tour::WaitFor("the end of the round", [] { return !Shows(TournamentState::Round); }, LongestStage);
    if (!Cup().Lead() || Shows(TournamentState::Podium)) co_return false;
    co_await tour.Snap(2.6f);
    // Tested again, because Lead may have gone during the picture above.
    if (Cup().Lead()) Cup().Lead()->Skip(); // a player who is out skips to watching the others
    co_return true;
}
} // namespace

// A tournament from its announcement to the podium.
Task<> Tours::TournamentStages(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    ModeCatalog::Select("tournament");
    menu.OpenPage<ModeSelectPage>();
    co_await tour.Snap(1.5f);
    co_await Tour::ClosePage();
    menu.PressPlay();
    co_await tour.Snap(1.6f);
    co_await Tour::WaitFor("the tournament", [] { return Cup().Lead() != nullptr; });
    co_await tour.Snap(1.7f);
    if (Cup().Lead()) Cup().Lead()->Skip();

    bool goesOn = true;
    for (int stage = 0; goesOn && stage < std::ssize(TournamentRules::Stages()); ++stage)
        goesOn = co_await Visit(tour, stage == 0);
    co_await Tour::WaitFor("the podium", [] { return Cup().Screen() != nullptr; }, LongestPodium);
    co_await tour.Snap(3.8f);
    co_await tour.Snap(1.6f);
    co_await tour.End();
}
