/*
 * Puts the friends, leaderboard, profile and safety views in front of a staged server and checks
 * how they look. One table of views feeds two tests. The first gives each view a new stage, saves
 * its picture and limits its draw calls. The layout audit opens the views one after another on a
 * single stage, once for each language, so what one view changes stays for the next. A third test
 * removes the folder of resources before pages open, to prove that their pictures are already in
 * memory.
 */
#include "engine/app/Display.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Resources.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendsHub.h"
#include "game/online/PlayerSafety.h"
#include "game/player/FriendList.h"
#include "game/social/account/AccountPopup.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/social/profile/ProfilePopup.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "tests/game/social/StagedServer.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"
#include "tests/support/TemporaryFolder.h"

#include <fmt/format.h>

// The pages of friends and leaderboards and their popups. Pictures are saved for a check by eye when QUORBEL_PICTURES
// names a folder.
namespace {
// The order counts, because Know numbers people by their place in the list. On an empty list
// Pudding becomes player0 and Momo player1, the id that the safety views pass along with her name.
void MeetEverybody(StagedFriends& people, int friends) {
    people.Know("Pudding", FriendState::IncomingRequest);
    people.Know("Momo", FriendState::Friend, Presence::Online);
    people.Know("Splash", FriendState::Friend, Presence::Busy, "match");
    people.Know("WWWWWWWWWWWWWWWWWW", FriendState::Friend);
    people.Know("Teapot", FriendState::OutgoingRequest);
    // The size is read before the entry is added, so a list filled up to 50 ends with Waffle 49,
    // and one filled up to 7 gets just Waffle 5 and Waffle 6.
    while (static_cast<int>(people.List.size()) < friends)
        people.Know(fmt::format("Waffle {}", people.List.size()), FriendState::Friend);
}

// Scores fall as ranks rise: rank 4 gets 8000 - 400 = 7600, which is below Momo's 8700, and rank
// 30 gets 5000.
void FillBoard(StagedBoards& board) {
    board.Rank("Pudding", 1, 12'345);
    board.Rank("WWWWWWWWWWWWWWWWWW", 2, 9876);
    board.Rank("Momo", 3, 8700);
    for (int rank = 4; rank <= 30; ++rank) board.Rank(fmt::format("Waffle {}", rank), rank, 8000 - 100 * rank);
    // Set directly rather than through Rank, which would also add a row. The page thus gets a
    // player who is far outside its 30 rows.
    board.Page.HasMe = true;
    board.Page.Me = {.Rank = 1'234'567, .PlayerId = "me", .Score = 12, .IsMe = true};
}

// Open is a plain function pointer, so the lambdas below can't capture anything and reach the
// stage through the menu and the global services. Name ends up in the name of a test, where
// GoogleTest accepts just letters, digits and underscores, and it must be unique.
struct View {
    const char* Name;
    void (*Open)(MainMenu& menu);
};
// The views that empty the list of friends and refuse the leaderboards stand last, because the
// layout audit runs through the table on one stage and nothing there undoes them.
const View Views[] = {
    {"friends", [](MainMenu& menu) { menu.OpenPage<FriendsPage>(); }},
    {"last_match",
     [](MainMenu& menu) {
         const RecentPlayer met[] = {
             {"bot.fistik", "jelly", "green"}, {"bot.galaksi", "galaxy", ""}, {"=Wobbly", "ink", ""}};
         FriendList::RecordMatch(met);
         menu.OpenPage<FriendsPage>()->Object().FindDeep("Tabs")->Get<UiTabs>()->Select(1);
     }},
    {"ranks", [](MainMenu& menu) { menu.OpenPage<LeaderboardPage>(); }},
    {"ranks_near",
     [](MainMenu& menu) {
         // The cast holds only while the staged server is the backend, so the player must have
         // gone online before this view is opened.
         auto& board = static_cast<StagedBoards&>(Backend::Leaderboards());
         board.Page = {};
         // Ten rows with seven-digit ranks, from 1,234,560 to 1,234,569. The second one is the
         // player's, and Rank copies it to Page.Me, which the line above has reset.
         for (int rank = 1'234'560; rank < 1'234'570; ++rank)
             board.Rank("WWWWWWWWWWWWWWWWWW", rank, 1'234'567, rank == 1'234'561);
         OnlineLeaderboards::Invalidate();
         // The layout audit arrives here with the leaderboard still open from the view before, so
         // that page is closed and a new one is built.
         menu.ClosePage();
         menu.OpenPage<LeaderboardPage>()->Load(true);
     }},
    {"profile",
     [](MainMenu&) {
         GuestAccount::Current()->Matches = 12'345;
         GuestAccount::Current()->Wins = 2048;
         ProfilePopup::Open();
     }},
    {"safety_actions",
     [](MainMenu&) { PlayerSafetyPopups::OpenActions({"player1", "Momo", "friends", {"lava", "red", 9, {}}}); }},
    {"safety_report",
     [](MainMenu&) { PlayerSafetyPopups::OpenReport({"player1", "Momo", "friends", {"pearl", "pink", 9, {}}}); }},
    {"safety_blocked",
     [](MainMenu&) {
         // Seven entries, of which player21 has an empty name, so the list must also cope with
         // somebody whose name isn't known.
         for (int player = 20; player < 27; ++player)
             PlayerSafety::Block(fmt::format("player{}", player), player == 21 ? "" : fmt::format("Rude {}", player));
         PlayerSafetyPopups::OpenBlockedList();
     }},
    {"safety_nobody", [](MainMenu&) { PlayerSafetyPopups::OpenBlockedList(); }},
    {"friends_none",
     [](MainMenu& menu) {
         static_cast<StagedFriends&>(Backend::Friends()).List.clear();
         menu.OpenPage<FriendsPage>();
     }},
    {"ranks_failed",
     [](MainMenu& menu) {
         // Answer throws this error for each request from now on, so the page opened below has to
         // show that loading failed.
         static_cast<StagedBoards&>(Backend::Leaderboards()).Server.Refusal = BackendErrorCode::Timeout;
         OnlineLeaderboards::Invalidate();
         menu.OpenPage<LeaderboardPage>();
     }},
};

struct SocialPictures : ScreenPictures, testing::WithParamInterface<View> {
    SocialPictures() { ShowSky(); }
    OnlinePlayer stage;
};
} // namespace

// People and ranks are staged before going online, so the first answers already contain them.
TEST_P(SocialPictures, ShowAPageInFewDrawCalls) {
    MeetEverybody(stage.Server->People, 50);
    FillBoard(stage.Server->Ranks);
    stage.GoOnline();
    stage.Run(4); // until the welcome messages are gone
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    GetParam().Open(menu);
    // Waiting and drawing take turns, since a picture that the thread has loaded can only appear
    // in a later frame. For the same reason a last 0.1 seconds follow the final wait, which makes
    // 2.1 seconds after opening.
    for (int look = 0; look < 4; ++look) {
        stage.Run(0.5f);
        ImageFile::FinishSaving(); // waits for the thread that loads the pictures of hats
    }
    stage.Run(0.1f);
    Look(GetParam().Name);
    EXPECT_LE(renderer->Counters().DrawCalls, 50);
    EXPECT_LE(renderer->Counters().TextureChanges, 20);
}

INSTANTIATE_TEST_SUITE_P(Pages, SocialPictures, testing::ValuesIn(Views),
                         [](const auto& view) { return std::string(view.param.Name); });

// Pictures are read before the pages are opened. Otherwise pages would open with a delay.
TEST(SocialPages, HaveTheirPicturesLoadedInAdvance) {
    OnlinePlayer stage;
    MeetEverybody(stage.Server->People, 50);
    // Without hats, whose pictures are loaded later.
    for (FriendInfo& info : stage.Server->People.List) info.Activity.clear();
    FillBoard(stage.Server->Ranks);
    stage.GoOnline();
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    for (int frame = 0; frame < 400; ++frame) {
        ImageFile::FinishSaving(); // waits for the thread that reads and writes pictures
        stage.Frame(1);
    }
    // From here on a picture that isn't in memory can't be found on disk either. The recorder
    // starts after the change of folder and after the menu was built, so it hears just what
    // opening these pages and popups causes.
    const TemporaryFolder empty;
    Resources::SetFolder(empty.Path());
    const Log::Recorder log;
    menu.OpenPage<FriendsPage>();
    stage.Frame(1);
    menu.OpenPage<LeaderboardPage>();
    SettingsPopup::Open();
    AccountPopup::Open();
    PlayerSafetyPopups::OpenReport({"player1", "Momo", "friends"});
    stage.Run(0.5f);
    EXPECT_EQ(log.Count(" yok: ") + log.Count("missing"), 0) << log.All();
}

class SocialAudit : public testing::TestWithParam<const char*> {};

// Texts must fit in every language and with any names, in every state of every page.
TEST_P(SocialAudit, FindsNoLayoutFaults) {
    OnlinePlayer stage({1600, 900}, GetParam());
    GuestAccount::Rename("WWWWWWWWWWWWWWWWWW");
    StagedFriends& people = stage.Server->People;
    StagedBoards& boards = stage.Server->Ranks;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    // Checks what is open now at three sizes and then closes the popups, but not the page. The
    // screen stays at 2048 x 1536 afterwards, so the next view is opened at that size and has to
    // adapt to 1600 x 900 first.
    const auto check = [&](std::string_view name) {
        for (const Int2 size : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)}) {
            Display::SetSize(size.x, size.y);
            UiToasts::Clear();
            stage.Run(1);
            ExpectNoFindings(fmt::format("{} {}", name, size.x));
        }
        UiPopups::CloseAll();
    };
    menu.OpenPage<FriendsPage>();
    check("friends offline");
    // The two flags hold different things: the refresh of the friends and the pages of the
    // leaderboards. Both must be set before going online, or the answers would arrive before the
    // loading state is checked.
    people.RefreshHeld = boards.Server.Held = true;
    stage.GoOnline();
    check("friends loading");
    menu.OpenPage<LeaderboardPage>();
    check("ranks loading");
    // The waiting request copied the board when it was made, and nobody has been ranked so far, so
    // the answer is an empty page.
    people.RefreshHeld = boards.Server.Held = false;
    check("ranks empty");
    boards.Server.Refusal = BackendErrorCode::Timeout;
    // The leaderboard is still the current page, because the checks close popups only. That makes
    // the cast valid, and loading again meets the refusal set above.
    static_cast<LeaderboardPage*>(menu.CurrentPage())->Load(true);
    check("ranks failed");
    menu.OpenPage<FriendsPage>();
    check("friends empty");
    boards.Server.Refusal.reset();
    MeetEverybody(people, 7);
    // Entry 1 is Momo. Her new name mixes markup tags with Arabic, which is written from right to
    // left.
    people.List[1].Name = "<b>مرحبا</b> يا صديق";
    FillBoard(boards);
    // The list was changed behind the game's back, so the friends must be announced and the boards
    // declared out of date before the views are opened.
    people.Changed();
    OnlineLeaderboards::Invalidate();
    for (const View& view : Views) {
        view.Open(menu);
        check(view.Name);
    }
}
INSTANTIATE_TEST_SUITE_P(Languages, SocialAudit, testing::ValuesIn(Languages), NameOfLanguage);
