/*
 * Fills a new account with money, points, statistics and challenges, then opens the progress page
 * on it. The picture tests save each tab and the premium popup, and keep the tabs within a budget
 * of draw calls. The audit goes through the tabs, the season track, the pool of challenges and the
 * popup in each language and looks for layout faults. PlayForAWhile changes the current player, so
 * it must run after the stage is created and before the page opens.
 */
#include "engine/ui/ScrollView.h"
#include "game/menu/MainMenu.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/progress/PremiumPopup.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

#include <algorithm>
#include <fmt/format.h>

// The progress page of an experienced player. Pictures are saved for a check by eye when QUORBEL_PICTURES names a
// folder.
namespace {
void PlayForAWhile() {
    PlayerWallet::Set(Currency::Damla, 12'480);
    PlayerWallet::Set(Currency::Kristal, 420);
    SeasonPass::AddPoints(840);
    PlayerStats::Count(Stat::Matches, 30);
    PlayerStats::Count(Stat::Goals, 100);
    // Each call claims one tier, so three calls claim three. The goals are counted before, because
    // a tier has to be reached first.
    for (int tier = 0; tier < 3; ++tier) Achievements::Claim(*Achievements::Find("goals"));
    PlayerStats::Count(Stat::Drops, 90);
    PlayerStats::Count(Stat::Dashes, 100000);
    std::vector<ChallengeState>& today = Challenges::Of(ChallengePeriod::Daily);
    // The three daily challenges show three states: ready to claim, half done and already claimed.
    // The half is rounded down, so a target of 5 gives 2.
    today[0].Progress = today[0].Target;
    today[1].Progress = today[1].Target / 2;
    today[2].Progress = today[2].Target;
    today[2].Claimed = true;
    Challenges::Of(ChallengePeriod::Weekly)[1].Progress = 3;
}

// The number must be a valid tab. The cast at the end relies on Open having made a ProgressionPage
// the current one.
ProgressionPage& OpenPage(int tab) {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    ProgressionPage::Open(menu, static_cast<ProgressionPage::Tab>(tab));
    return *static_cast<ProgressionPage*>(menu.CurrentPage());
}

// The constructor must not ask for the parameter, because the premium test uses this fixture
// without one.
struct ProgressPictures : ScreenPictures, testing::WithParamInterface<int> {
    ProgressPictures() {
        ShowSky();
        PlayForAWhile();
    }

    ScreenPlayer stage;
};
} // namespace

TEST_P(ProgressPictures, ShowATabInFewDrawCalls) {
    OpenPage(GetParam());
    stage.Run(1.5f);
    Look(fmt::format("progress{}", GetParam()));
    // Read after Look, so that the counters belong to a drawn page.
    EXPECT_LE(renderer->Counters().DrawCalls, 50);
    EXPECT_LE(renderer->Counters().TextureChanges, 20);
}

TEST_F(ProgressPictures, ShowThePremiumTrack) {
    PremiumPopup::Open({});
    stage.Run(1.5f);
    Look("premium");
}

// The end is not included, so the tabs are 0, 1 and 2.
INSTANTIATE_TEST_SUITE_P(Tabs, ProgressPictures, testing::Range(0, 3));

namespace {
// Shows the challenges of the game three at a time, beginning with this one.
void ShowChallengesFrom(std::size_t first) {
    const std::vector<ChallengeDef>& pool = Challenges::Pool();
    for (const ChallengePeriod period : {ChallengePeriod::Daily, ChallengePeriod::Weekly}) {
        std::size_t next = first;
        for (ChallengeState& state : Challenges::Of(period)) {
            const ChallengeDef& def = pool[next++ % pool.size()];
            state = {.Id = def.Id, .Target = std::max(def.DailyTarget, def.WeeklyTarget)};
        }
    }
    Challenges::Changed();
}
} // namespace

// Texts must fit in every language.
TEST(ProgressAudit, FindsNoLayoutFaultsInAnyLanguage) {
    // The sizes take turns, so each language is checked at one of them: the first and fourth
    // languages share 1280 by 590.
    constexpr Int2 Sizes[] = {{1280, 590}, {1600, 900}, {2048, 1536}};
    int turn = 0;
    for (const char* language : Languages) {
        ScreenPlayer stage(Sizes[turn++ % 3], "ko");
        PlayForAWhile();
        ProgressionPage& page = OpenPage(0);
        stage.Frame(2);
        Loc::SetLanguage(language, false); // the page was built for the short words of another language
        for (int tab = 0; tab < 3; ++tab) {
            page.ShowTab(tab);
            stage.Run(1.5f);
            ExpectNoFindings(language);
        }
        page.ShowTab(ProgressionPage::SeasonTab);
        auto& track = *page.Object().FindDeep("SeasonPage")->FindDeep("Scroll")->Get<ScrollView>();
        // The track is wider than the view, so it is checked at five positions from its start to
        // its end.
        for (const float share : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
            track.SetHorizontalPosition(share);
            stage.Run(0.4f);
            ExpectNoFindings(language);
        }
        page.ShowTab(ProgressionPage::ChallengesTab);
        // Steps by three, as many as are shown at a time, so each challenge of the pool comes up.
        // The first round waits longer because the tab has just been opened.
        for (std::size_t first = 0; first < Challenges::Pool().size(); first += 3) {
            ShowChallengesFrom(first);
            stage.Run(first == 0 ? 1.5f : 0.5f);
            ExpectNoFindings(language);
        }
        PremiumPopup::Open({});
        stage.Run(1);
        ExpectNoFindings(language);
    }
}
