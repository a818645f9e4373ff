#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendsHub.h"
#include "game/online/PlayerSafety.h"
#include "game/player/FriendList.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiTabs.h"
#include "tests/game/social/StagedServer.h"
#include "tests/support/Screen.h"

#include <cstdlib>

// Friends, boards and what belongs to them. For eyes: QUORBEL_PICTURES names a folder.
namespace {
void MeetEverybody(StagedFriends& people, int friends) {
    people.Know("Pudding", FriendState::IncomingRequest);
    people.Know("Momo", FriendState::Friend, Presence::Online);
    people.Know("Splash", FriendState::Friend, Presence::Busy, "match");
    people.Know("WWWWWWWWWWWWWWWWWW", FriendState::Friend);
    people.Know("Teapot", FriendState::OutgoingRequest);
    while (static_cast<int>(people.List.size()) < friends)
        people.Know(fmt::format("Waffle {}", people.List.size()), FriendState::Friend);
}

void FillBoard(StagedBoards& board) {
    board.Rank("Pudding", 1, 12'345);
    board.Rank("WWWWWWWWWWWWWWWWWW", 2, 9876);
    board.Rank("Momo", 3, 8700);
    for (int rank = 4; rank <= 30; ++rank) board.Rank(fmt::format("Waffle {}", rank), rank, 8000 - 100 * rank);
    board.Page.HasMe = true;
    board.Page.Me = {.Rank = 1'234'567, .PlayerId = "me", .Score = 12, .IsMe = true};
}

struct View {
    const char* Name;
    void (*Open)(MainMenu& menu);
};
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
    {"safety_actions", [](MainMenu&) { PlayerSafetyPopups::OpenActions({"player1", "Momo", "friends"}); }},
    {"safety_report", [](MainMenu&) { PlayerSafetyPopups::OpenReport({"player1", "Momo", "friends"}); }},
    {"safety_blocked",
     [](MainMenu&) {
         for (int player = 20; player < 27; ++player)
             PlayerSafety::Block(fmt::format("player{}", player), player == 21 ? "" : fmt::format("Rude {}", player));
         PlayerSafetyPopups::OpenBlockedList();
     }},
};

struct SocialPictures : ScreenTest, testing::WithParamInterface<View> {
    SocialPictures() : ScreenTest(1600, 900) {
        Canvas& canvas = UiRoot::CreateCanvas("Behind", nullptr, UiRoot::HudOrder - 10);
        Ui::Stretch(Ui::CreatePlain("Sky", canvas.Rect(), {0.35f, 0.78f, 0.9f}, {}).Rect());
    }
    OnlinePlayer stage;
};
} // namespace

TEST_P(SocialPictures, ShowAPageInFewSteps) {
    MeetEverybody(stage.Server->People, 50);
    FillBoard(stage.Server->Ranks);
    stage.GoOnline();
    stage.Run(4); // until the greetings are gone
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    GetParam().Open(menu);
    stage.Run(2);
    for (int pass = 0; pass < 2; ++pass) {
        Canvas::RebuildAll();
        Glyphs::Finish();
    }
    std::vector<const CanvasMesh*> meshes;
    for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
    renderer->Draw(meshes); // for its counters
    const Picture picture = Draw(meshes);
    if (const char* folder = std::getenv("QUORBEL_PICTURES")) {
        ImageFile::Save(fmt::format("{}/{}.png", folder, GetParam().Name), picture).Detach();
        ImageFile::FinishSaving();
    }
    EXPECT_LE(renderer->Counters().DrawCalls, 50);
    EXPECT_LE(renderer->Counters().TextureChanges, 20);
}

INSTANTIATE_TEST_SUITE_P(Pages, SocialPictures, testing::ValuesIn(Views),
                         [](const auto& view) { return std::string(view.param.Name); });
