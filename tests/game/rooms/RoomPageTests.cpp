/*
 * Checks the room page, its dialogs and the search for rooms against a server that the test plays
 * itself. A test changes a LobbyInfo and passes it on with Tell, as if the server had reported it,
 * then looks at the objects of the page. Requests of the page are collected in stage.Server->Asked
 * and stay open until Answer or Refuse, so the state in between can be checked too. Time passes
 * only with Frame, Run and similar calls of the stage.
 */
#include "engine/base/HeapCounter.h"
#include "engine/base/Log.h"
#include "engine/ui/Label.h"
#include "game/rooms/FindRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/SeatMenu.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiToasts.h"
#include "tests/game/rooms/RoomStage.h"

#include <gtest/gtest.h>
#include <limits>

namespace {
struct RoomPage : testing::Test {
    RoomPage() { Clock::SetCaptureRate(60); } // creatures get their outfits at once, even on slow machines

    RoomStage stage;

    SceneObject& Page() const { return stage.Menu.CurrentPage()->Object(); }
    // Null when the page has no such seat, which several tests rely on.
    SceneObject* Slot(int number) const { return Page().FindDeep("Slot" + std::to_string(number)); }
    void Open(const LobbyInfo& room) {
        // The player is in the room before the page opens, so the page starts with the seats and
        // not with the choice to create or join.
        stage.Enter(room);
        stage.Menu.OpenPage<CustomRoomPage>();
        stage.Run(1);
    }
    std::string Text(std::string_view name) const { return Page().FindDeep(name)->Get<Label>()->Text(); }
    // Lists the object and everything below it, parents first. A Ref turns empty when its object
    // is destroyed, so a list taken earlier shows later what has survived.
    static std::vector<Ref<SceneObject>> Everything(SceneObject& root) {
        std::vector<Ref<SceneObject>> all = {root};
        for (int child = 0; child < root.ChildCount(); ++child)
            std::ranges::copy(Everything(root.Child(child)), std::back_inserter(all));
        return all;
    }
    static std::string Toast() {
        const SceneObject* toast = UiRoot::ToastLayer().Object().FindDeep("Toast");
        // Empty when no toast is on the screen, so a test can also check that nothing was said.
        return toast ? toast->Find("Text")->Get<Label>()->Text() : "";
    }
};

// Seats without a change must stay as they are, or a button could disappear while the player presses it.
TEST_F(RoomPage, BuildsOnlyThoseSeatsAnewThatChanged) {
    LobbyInfo room = RoomStage::FullHouse(true);
    Open(room);
    const Ref<SceneObject> guest = Slot(1), latecomer = Slot(2), bot = Slot(4);
    const std::vector<Ref<SceneObject>> before = Everything(Page());
    // The same room again: no object may be destroyed, and an equal number of objects means that
    // none was added either.
    stage.Tell(room);
    stage.Frame();
    EXPECT_TRUE(std::ranges::all_of(before, [](const Ref<SceneObject>& object) { return bool(object); }));
    EXPECT_EQ(Everything(Page()).size(), before.size()) << "nothing is new";
    room.Members[2].Data.Set("ready", "1");
    stage.Tell(room);
    // Holds whether the old object is already destroyed or not, since the slot must now be a
    // different one.
    EXPECT_NE(latecomer.Get(), Slot(2));
    EXPECT_TRUE(guest);
    EXPECT_TRUE(bot);
}

TEST_F(RoomPage, ShowsAtMostOneThingToDo) {
    LobbyInfo room = RoomStage::FullHouse(true);
    const std::string me = room.HostId;
    const auto expect = [&](std::string_view shown, bool works) {
        stage.Tell(room);
        // Exactly the expected button may exist; the other three must be absent and not merely
        // locked.
        for (const std::string_view name : {"Ready", "Waiting", "Start", "Starting"})
            EXPECT_EQ(stage.Button(name) != nullptr, name == shown) << name;
        EXPECT_EQ(stage.Button(shown)->IsInteractable(), works) << shown;
    };
    Open(room);
    // A guest who isn't ready yet keeps the host from starting.
    expect("Start", false);
    room.Members[2].Data.Set("ready", "1");
    expect("Start", true);
    room.Members.resize(1); // only the host and bots are left
    expect("Start", true);
    // Without bots the host is alone, and a room with one player can't start.
    for (LobbySeat& seat : room.Seats) seat.State = seat.State == "bot" ? "locked" : seat.State;
    expect("Start", false);
    room = RoomStage::FullHouse(false);
    expect("Ready", true);
    // In a guest's room the first member is the player himself, so his own button changes from
    // Ready to Waiting.
    room.Members[0].Data.Set("ready", "1");
    expect("Waiting", true);
    // The start of the game goes before the ready mark that is still set.
    room.Data.Set("state", "starting");
    expect("Starting", true);
}

// Other players may have a newer version of the game, with unknown modes and seats.
TEST_F(RoomPage, OpensWithWhateverAServerSays) {
    LobbyInfo room = RoomStage::FullHouse(true);
    room.Data.Set("mode", "chess");
    room.Seats.push_back({.Index = 8, .State = "throne"});
    // No member has this id, so the seat is treated as free.
    room.Seats[1].PlayerId = "nobody";
    room.Seats[4].Index = std::numeric_limits<int>::min(); // the seat of a bot
    Open(room);
    EXPECT_FALSE(Slot(8));
    EXPECT_TRUE(Slot(1)->FindDeep("Plus")) << "a free seat";
    EXPECT_EQ(Page().FindDeep("Count")->FindDeep("Text")->Get<Label>()->Text(), "3/5");
    room.Seats.clear();
    // Three players are in a room for two. The slots follow the limit, so slot 2 is gone, but the
    // counter never shows fewer places than players: 3/3.
    room.MaxPlayers = 2;
    stage.Tell(room);
    EXPECT_TRUE(Slot(1));
    EXPECT_FALSE(Slot(2));
    EXPECT_EQ(Page().FindDeep("Count")->FindDeep("Text")->Get<Label>()->Text(), "3/3");

    // A reason that the game doesn't know gives the general message, and the page offers to join a
    // room again.
    stage.Server->Left("xyz");
    EXPECT_EQ(Toast(), "The room is closed");
    EXPECT_TRUE(stage.Button("JoinButton"));
    UiToasts::Clear();
    // Gives the old toast time to disappear, or Toast would still find it.
    stage.Run(0.6f);
    // An unknown kind of answer is passed over without a message.
    RoomSession::InviteAnswered("Momo", "title");
    EXPECT_EQ(Toast(), "");
}

TEST_F(RoomPage, ShowsNamesAsTheyWereTyped) {
    Open(RoomStage::WithNames(RoomStage::FullHouse(true)));
    for (int seat = 1; seat <= 3; ++seat) {
        const Label& label = *Slot(seat)->FindDeep("Name")->Get<Label>();
        // Seats 1 to 3 show the names 0 to 2 of the list.
        EXPECT_EQ(label.Text(), RoomStage::Names[seat - 1]);
        // Without this, tags within a name would change how it looks instead of being shown as
        // text.
        EXPECT_FALSE(label.Style().Markup);
    }
}

// While nothing happens on the room page, only the remaining time of an invitation changes.
TEST_F(RoomPage, TakesHardlyAnyMemoryWhileNothingHappens) {
    Open(RoomStage::FullHouse(true));
    // Lets the page finish its opening animations and first pictures before anything is counted.
    stage.Run(3);
    constexpr int Frames = 600;
    int busy = Frames;
    // Several rounds, because other threads may still load pictures during one.
    for (int round = 0; round < 3; ++round) {
        int count = 0;
        for (int frame = 0; frame < Frames; ++frame) {
            const std::int64_t before = HeapCounter::Total();
            stage.Frame();
            // Adds 1 for a frame that took memory, however often it did so.
            count += HeapCounter::Total() > before;
        }
        // Only the quietest round counts. Fewer than 60 of its 600 frames, less than one in ten,
        // may take memory.
        busy = std::min(busy, count);
    }
    EXPECT_LT(busy, 60);
}

TEST_F(RoomPage, ClosesWhatBelongsToARoomThatIsGone) {
    Open(RoomStage::FullHouse(true));
    CustomRoomPage::OpenSeatMenu(6);
    // Two popups are open now, and both have to close with the room.
    CustomRoomPage::OpenInvite(-1);
    stage.Run(0.5f);
    stage.Server->Left("closed");
    stage.Run(0.5f);
    EXPECT_FALSE(UiPopups::AnyOpen());
}

// The host may change another seat before the server has answered the first request.
TEST_F(RoomPage, ForgetsNoSeatWhileAnotherOneIsUnderWay) {
    Open(RoomStage::FullHouse(true));
    const Task<> first = SeatMenu::ApplyAsync(6, "bot", false), second = SeatMenu::ApplyAsync(7, "open", false);
    // The second change is held back while the first is unanswered, so only one request has been
    // sent.
    EXPECT_EQ(stage.Server->Asked, std::vector<std::string>{"seat 6 bot"});
    stage.Server->Answer();
    // The second task needs a moment to notice the answer and send its own request.
    stage.Frame(2);
    EXPECT_EQ(stage.Server->Asked.back(), "seat 7 open");
}

TEST_F(RoomPage, SaysThatTheConnectionIsMissingWhenNoRoomOpens) {
    stage.Menu.OpenPage<CustomRoomPage>();
    // The first tap opens the dialog and the second confirms it, which sends the request that is
    // refused below.
    for (const char* button : {"Create", "Button1"}) {
        stage.Run(0.8f);
        stage.Tap(stage.Button(button)->Object());
    }
    stage.Server->Refuse(BackendErrorCode::Offline);
    stage.Run(0.1f);
    EXPECT_EQ(Text("Status"), Loc::Get("room.status.offline"));
}

TEST_F(RoomPage, DoesNotCallTheSeaCalmWhileTheServerIsOutOfReach) {
    const auto note = [this] { return Page().FindDeep("Conn")->Find("Text")->Get<Label>()->Text(); };
    Open(RoomStage::FullHouse(true));
    ApiClient::Configure("http://127.0.0.1:1", false); // nobody answers there
    stage.Frame();
    // The new address alone changes nothing. The page learns that the server is out of reach from
    // a request that fails, which follows next.
    EXPECT_EQ(note(), Loc::Get("room.net_note"));
    EXPECT_TRUE(stage.Get(ApiClient::SendAsync("GET", "/api/rooms/r1")).Unreachable);
    stage.Frame();
    EXPECT_EQ(note(), Loc::Get("room.online_note"));
}

TEST_F(RoomPage, AsksBeforeItLeavesARoom) {
    Open(RoomStage::FullHouse(false));
    stage.Menu.HandleBack();
    // Going back only opens a question, so the room page is still there.
    EXPECT_EQ(stage.Menu.AuditState(), "page:CustomRoomPage");
    stage.Run(0.5f);
    stage.Tap(stage.Button("Button1")->Object());
    // The request to leave is never answered here: the player gets home and out of the room
    // without waiting for the server.
    EXPECT_EQ(stage.Menu.AuditState(), "home");
    EXPECT_FALSE(RoomSession::InRoom());
    EXPECT_EQ(stage.Server->Asked, std::vector<std::string>{"leave"});
    stage.Run(0.2f);
    EXPECT_FALSE(stage.Menu.Object().FindDeep("PrivateGame")->FindDeep("Splat")) << "he was marked as still inside";
}

// The player can leave the page without leaving the room, for example by tapping a currency counter.
TEST_F(RoomPage, IsMarkedOnTheHomeScreenForWhoIsStillInTheRoom) {
    stage.Menu.OpenPage<FindRoomPage>();
    Open(RoomStage::FullHouse(false));
    stage.Menu.OpenPage<FindRoomPage>();
    // The room page was replaced by the list and not left with the back button, so no question
    // appeared and the player is still in the room.
    stage.Menu.ClosePage();
    stage.Run(1);
    ASSERT_EQ(stage.Menu.AuditState(), "home");
    const UiBadge& mark = *stage.Button("PrivateGame")->Badge;
    EXPECT_EQ(mark.Count(), 1);
    stage.Server->Left("closed");
    stage.Run(0.5f);
    EXPECT_EQ(mark.Count(), 0);
}

TEST_F(RoomPage, GivesAllFreeSeatsButTheFirstToBots) {
    LobbyInfo room = RoomStage::FullHouse(true);
    // Seat 0 is free now as well, but no request may name it.
    room.Seats[0].State = "open";
    Open(room);
    EXPECT_FALSE(SeatMenu::Open(1)) << "somebody sits there";
    EXPECT_FALSE(SeatMenu::Open(12));
    const Task<> all = SeatMenu::ApplyAsync(3, "bot", true);
    // The task can send its next request after an answer, so a single Answer might not be enough
    // to finish it.
    while (!all.Done()) {
        stage.Server->Answer();
        stage.Frame();
    }
    EXPECT_EQ(stage.Server->Asked, (std::vector<std::string>{"seat 6 bot", "seat 7 bot"}));
}

// An error must not be reported for a page that the player has already closed.
TEST_F(RoomPage, ForgetsTheListOfAPageThatWasLeft) {
    const Log::Recorder log;
    stage.Menu.OpenPage<FindRoomPage>();
    stage.Run(0.5f);
    // The request for the list is still open when its page disappears.
    stage.Menu.ClosePage();
    stage.Run(0.5f);
    stage.Server->Refuse(BackendErrorCode::Offline);
    stage.Run(0.2f);
    EXPECT_EQ(log.Count("refused"), 0) << log.All();
}

TEST_F(RoomPage, KeepsTheLevelsOfARoomInOrder) {
    RoomCreateDialog::Choice chosen;
    // The dialog starts with levels 7 to 25. The callback writes into a local variable, which has
    // to outlive the dialog.
    RoomCreateDialog::Open(true, {true, 7, 25}, [&](const RoomCreateDialog::Choice& choice) { chosen = choice; });
    const auto tap = [&](std::string_view name) {
        stage.Run(0.5f);
        stage.Tap(stage.Button(name)->Object());
    };
    tap("Min20");
    // A highest level below the lowest one can't be chosen, but an equal one can.
    EXPECT_FALSE(stage.Button("Max10")->IsInteractable());
    EXPECT_TRUE(stage.Button("Max20")->IsInteractable());
    tap("Min30"); // above the highest level allowed, so that limit is removed
    tap("Min10");
    tap("Button1");
    EXPECT_TRUE(chosen.IsPublic);
    EXPECT_EQ(chosen.LevelMin, 10);
    // 0 means no upper limit. It was removed by the tap on Min30, and lowering the minimum again
    // doesn't bring it back.
    EXPECT_EQ(chosen.LevelMax, 0);
}
} // namespace
