/*
 * Claims rewards on the season, challenge and achievement tabs and photographs the screens while
 * that happens, then plays a match to show what it adds. VisitSeason works on a view that belongs
 * to the open page, so the page is closed after the last view has been used. PassRewards clears
 * the popups and reveals that claiming leaves behind, before another tab is shown.
 */
#include "game/devtools/tours/Tours.h"
#include "game/menu/MainMenu.h"
#include "game/menu/home/HomePlaces.h"
#include "game/player/ModeCatalog.h"
#include "game/screens/progress/AchievementsView.h"
#include "game/screens/progress/ChallengesView.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/ui/UiPopup.h"

namespace {
// Skips through the season's rewards one by one, like an impatient player.
Task<> PassRewards(SeasonTrackView& season) {
    // The condition does the skipping itself: each time it is checked it closes the open popups
    // and leaves a reveal that has reached its result. A reveal still playing is left alone until
    // a later check. The wait ends when the season is no longer busy, or after 40 seconds.
    co_await Tour::WaitFor(
        "the season's rewards",
        [&] {
            UiPopups::CloseAll();
            NorbleReveal* reveal = NorbleReveal::Current();
            if (reveal && reveal->ShowingResult()) reveal->Back();
            return !season.Busy();
        },
        40);
    co_await RealSeconds(0.6f);
}

Task<> VisitSeason(Tour& tour, SeasonTrackView& season) {
    // One tier is claimed alone first, so that a single reward can be seen before ClaimAll sets
    // off the whole row.
    season.ClaimTier(4, false);
    co_await tour.Snap(0.55f);
    co_await RealSeconds(1.4f);
    season.OpenPremiumPopup();
    co_await tour.Snap(1.1f);
    // Needs the premium popup from the step above to be open, since it clicks a button in the
    // footer on screen.
    TourHands::ClickFooter(1); // the button that buys the premium pass
    co_await tour.Snap(1.4f);
    season.ClaimAll();
    co_await tour.Snap(0.5f);
    co_await tour.Snap(1.6f);
    co_await PassRewards(season);
}
} // namespace

// Season, challenges and achievements, before and while their rewards are claimed.
Task<> Tours::Progress(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);

    // Without the page all three tabs are skipped and the tour goes on with the profile.
    if (auto* page = menu.OpenPage<ProgressionPage>()) {
        co_await tour.Snap(1.6f);
        co_await VisitSeason(tour, page->Season());
        page->ShowTab(ProgressionPage::ChallengesTab);
        co_await tour.Snap(1.2f);
        page->Challenges().ClaimFirstReady();
        co_await tour.Snap(0.6f);
        co_await RealSeconds(1.4f);
        page->ShowTab(ProgressionPage::AchievementsTab);
        co_await tour.Snap(1.2f);
        page->Achievements().ClaimFirstReady();
        co_await tour.Snap(0.6f);
        co_await RealSeconds(1.6f);
        co_await Tour::ClosePage();
    }
    HomePlaces::Open(menu, HomePlace::Profile);
    co_await tour.Snap(1.1f);
    co_await Tour::ClosePopups();

    // Must come before EnterMatch, which isn't told the mode.
    ModeCatalog::Select("sumo");
    co_await Tour::EnterMatch();
    co_await RealSeconds(1.5f);
    Tour::ThrowBotsOut();
    co_await Tour::ReachResults();
    co_await tour.Snap(1.3f);
    co_await Tour::LeaveMatch();
    // Two pictures, 2.2 seconds apart, catch the menu as it changes after the match.
    co_await tour.Snap(2.6f);
    co_await tour.Snap(2.2f);
    co_await tour.End();
}
