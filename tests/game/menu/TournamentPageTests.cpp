/*
 * Follows the tournament page from the server's answer to the words on its labels. The first test
 * feeds made-up schedules to a fake API and reads the description, then audits the layout in the
 * different languages. The second plays through a whole tournament with a game server and expects
 * the page to show the rank. In both, the stage must exist before the page is opened.
 */
#include "game/menu/TournamentPage.h"

#include "engine/ui/Label.h"
#include "game/menu/MainMenu.h"
#include "game/online/TournamentFeed.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiRoot.h"
#include "game/ui/text/Loc.h"
#include "tests/game/backend/FakeApi.h"
#include "tests/game/online/OnlineGame.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/Photographer.h"
#include "tests/game/support/UiStage.h"

#include <fmt/format.h>

namespace {
SceneObject& OpenPage() {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    return menu.OpenPage<TournamentPage>()->Object();
}
// The page must contain a label of this name at some depth.
const std::string& Says(SceneObject& page, const char* label) { return page.FindDeep(label)->Get<Label>()->Text(); }

TEST(TournamentPage, ShowsTheOnlineScheduleAndThePrizes) {
    FakeApi api;
    UiStage stage;
    SceneObject& page = OpenPage();
    EXPECT_EQ(Says(page, "Desc"), Loc::Get("tournament.page.offline"));
    const struct {
        int EveryMinutes;
        const char* Says;
    } cases[] = {{30, "every 30 minutes"}, {3, "every 5 minutes"}, {150, "every 2 hours"}, {210, "every 4 hours"}};
    // The interval is rounded for reading. 150 minutes are 2.5 hours and become 2, while 210 are
    // 3.5 and become 4, so halves go to the even number; 3 minutes are raised to 5.
    for (const auto& [minutes, text] : cases) {
        api.Say("GET /api/tournaments/schedule",
                fmt::format(
                    R"({{"next":{{"id":"b","startsIn":3600}},"everyMin":{},"prize":{{"kristal":60,"damla":1800}}}})",
                    minutes));
        TournamentFeed::Refresh(true);
        // The page was opened before there was a schedule, so it has to pick up the reply while it
        // is open.
        stage.Run(0.5f);
        EXPECT_NE(Says(page, "Desc").find(text), std::string::npos) << Says(page, "Desc");
        EXPECT_NE(Says(page, "Desc").find("60 Crystals and 1,800 Drops"), std::string::npos) << Says(page, "Desc");
    }
    EXPECT_EQ(Says(page, "Rank"), "");
    for (const char* language : Languages) {
        Loc::SetLanguage(language, false);
        stage.Run(1.5f);
        ExpectNoFindings(language);
    }
}

TEST(TournamentPage, RemembersThePlayersLastRank) {
    OnlineGame game(true);
    const UiStage stage;
    game.Start();
    ASSERT_TRUE(game.Until(&TournamentFeed::Loaded));
    // Copied, because the refreshes below replace the schedule, and the id must still be that of
    // the awaited tournament.
    const std::string next = TournamentFeed::Schedule().Next.Id;
    // Until just after its start.
    game.Server.PassTime(static_cast<double>(TournamentFeed::Schedule().Next.StartsIn() + 5));
    ASSERT_TRUE(game.Until([&] {
        TournamentFeed::Refresh(true);
        return TournamentFeed::IsLive() && TournamentFeed::Upcoming()->Id == next;
    }));
    TournamentFeed::TournamentStarted();
    TournamentFeed::TournamentFinished({.Placement = 1, .Rounds = 3});
    // The rank arrives some time after the finish, and 0 means that none is known yet.
    ASSERT_TRUE(game.Until([] { return TournamentFeed::LastRank() > 0; }));
    SceneObject& page = OpenPage();
    for (int frame = 0; frame < 1500; ++frame) game.Frame();
    EXPECT_EQ(Says(page, "Rank"), "Last time: number 1 of 1");
    Photographer().Take("page_online");
}
} // namespace
