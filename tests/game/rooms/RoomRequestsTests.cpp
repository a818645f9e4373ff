/*
 * Presses the buttons of the room pages as a player would and checks what reaches a server that
 * holds back its answers. A table gives for each request the page to open, the buttons to tap and
 * the text the server should note down. One test refuses the request again and again, the other
 * answers it after the page has gone. Both tap through Ask and depend on the server's record in
 * Asked or on the log.
 */
#include "engine/base/Log.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/rooms/FindRoomPage.h"
#include "game/ui/UiToasts.h"
#include "tests/game/rooms/RoomStage.h"

#include <gtest/gtest.h>

namespace {
// A request that the room pages send to the server, and the buttons that lead to it.
struct Request {
    const char* Name;
    void (*Open)(RoomStage& stage);
    std::vector<const char*> Taps; // names of the buttons; the last one sends the request
    // Has to equal the server's note as a whole, because Times compares for equality: "ready 1"
    // does not count as "ready 0".
    const char* Asked;
};

// Needs a running stage, because FullHouse reads the id of the signed-in player. FullHouse(true)
// makes its third member, p2, with ready off, so that guest is the one this loop changes.
LobbyInfo ReadyToStart() {
    LobbyInfo room = RoomStage::FullHouse(true);
    for (LobbyMember& member : room.Members) member.Data.Set("ready", "1");
    return room;
}
void Host(RoomStage& stage) {
    stage.Enter(ReadyToStart());
    stage.Menu.OpenPage<CustomRoomPage>();
}
// Member 0 is the player, here a guest of p1. The button asks for the opposite of the state set
// here: from "0" the request is "ready 1".
void Visit(RoomStage& stage, bool isReady) {
    LobbyInfo room = RoomStage::FullHouse(false);
    room.Members[0].Data.Set("ready", isReady ? "1" : "0");
    stage.Enter(room);
    stage.Menu.OpenPage<CustomRoomPage>();
}

// Open is a function and not a finished room, because this table is built before a stage exists.
// Seat 6 is the one FullHouse leaves open.
const Request Requests[] = {
    {"Create", [](RoomStage& stage) { stage.Menu.OpenPage<CustomRoomPage>(); }, {"Create", "Button1"}, "create"},
    {"Join",
     [](RoomStage& stage) {
         const MenuPage& page = *stage.Menu.OpenPage<CustomRoomPage>();
         // The space and the hyphen must not reach the server: " pb-2m" is sent as "pb2m".
         page.Object().FindDeep("Code")->Get<InputField>()->SetText(" pb-2m");
     },
     {"JoinButton"},
     "join pb2m"},
    {"JoinAnOpenOne",
     [](RoomStage& stage) {
         stage.Server->Rooms.Rooms = {{.Id = "a", .Code = "AAAAAA", .HostId = "h", .HostName = "Momo", .Mode = "race"}};
         stage.Menu.OpenPage<FindRoomPage>();
         stage.Server->Answer();
         stage.Frame(2);
         stage.Server->Asked.clear();
     },
     {"Join"},
     "join AAAAAA"},
    {"Ready", [](RoomStage& stage) { Visit(stage, false); }, {"Ready"}, "ready 1"},
    {"NotReady", [](RoomStage& stage) { Visit(stage, true); }, {"Waiting"}, "ready 0"},
    {"Start", Host, {"Start"}, "start"},
    {"Mode", Host, {"Mode_race"}, "room race"},
    {"Settings", Host, {"Visibility", "Button1"}, "settings"},
    {"Seat", Host, {"Well", "Seat_1"}, "seat 6 bot"},
    {"Kick", Host, {"Kick", "Button1"}, "kick p1"},
};

class RoomRequests : public testing::TestWithParam<Request> {
protected:
    void Ask() {
        for (const char* name : GetParam().Taps) {
            stage.Run(0.8f);
            UiButton* button = stage.Button(name);
            // A failure here leaves Ask but not the test that called it.
            ASSERT_TRUE(button && button->IsInteractable()) << name;
            // Measured before the first tap, since that tap may close the popup that holds the
            // button.
            const Vec2 place = RoomStage::MiddleOf(button->Object());
            stage.TouchScreen::Tap(place);
            stage.TouchScreen::Tap(place); // a double tap must not send the request twice
        }
    }
    int Times() const { return static_cast<int>(std::ranges::count(stage.Server->Asked, GetParam().Asked)); }

    // Declared before the stage, so it also records what is logged while the stage is built and
    // torn down.
    const Log::Recorder log;
    RoomStage stage;
};

TEST_P(RoomRequests, GoOutOnceAndAgainAfterARefusal) {
    GetParam().Open(stage);
    int asked = 0;
    for (const BackendErrorCode code :
         {BackendErrorCode::Unknown, BackendErrorCode::Offline, BackendErrorCode::NotSignedIn,
          BackendErrorCode::InvalidInput, BackendErrorCode::NotFound, BackendErrorCode::AlreadyExists,
          BackendErrorCode::RateLimited, BackendErrorCode::Conflict, BackendErrorCode::Full,
          BackendErrorCode::Forbidden, BackendErrorCode::Unsupported, BackendErrorCode::Timeout}) {
        SCOPED_TRACE(static_cast<int>(code));
        Ask();
        // The record is not cleared in this loop, so the count must be 1 after the first refusal's
        // round and 12 after the last one.
        EXPECT_EQ(Times(), ++asked);
        UiToasts::Clear();
        stage.Run(0.6f); // until the earlier toasts are gone
        stage.Server->Refuse(code);
        stage.Run(0.1f);
        std::vector<Label*> toasts;
        UiRoot::ToastLayer().Object().Collect(toasts, false);
        EXPECT_EQ(toasts.size(), 1u);
    }
    EXPECT_EQ(log.Count("exception"), 0) << log.All();
}

TEST_P(RoomRequests, MayBeAnsweredWhenNobodyIsThereAnyMore) {
    GetParam().Open(stage);
    Ask();
    stage.Server->Room = ReadyToStart();
    // Popups and menu go away while the request is still open, so the answer finds no page to show
    // itself on.
    UiPopups::CloseAll();
    stage.Menu.Hide();
    stage.Run(0.5f);
    stage.Server->Answer();
    stage.Run(0.5f);
    stage.Menu.Show(true);
    stage.Menu.OpenPage<CustomRoomPage>();
    stage.Run(0.5f);
    EXPECT_EQ(stage.Menu.AuditState(), "page:CustomRoomPage");
    EXPECT_EQ(log.Count("exception"), 0) << log.All();
}

INSTANTIATE_TEST_SUITE_P(Pages, RoomRequests, testing::ValuesIn(Requests),
                         [](const auto& request) { return std::string(request.param.Name); });
} // namespace
