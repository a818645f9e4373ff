/*
 * Puts the room pages, dialogs and banners into all the states listed in one table, and uses this
 * table twice. RoomPictures opens each state on a fresh stage, saves its picture and limits the
 * work of the renderer. Audit goes through the whole table on a single stage, once for each
 * language and screen size, and looks for texts that are cut off or too small. A state therefore
 * has to open correctly both on a new stage and after the states listed before it.
 */
#include "engine/render/ImageFile.h"
#include "engine/ui/Label.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/rooms/FindRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/SeatMenu.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/rooms/RoomStage.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

#include <fmt/format.h>

// Shows every state of the room pages. Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
void OpenRoom(RoomStage& stage, const LobbyInfo& room) {
    stage.Enter(room);
    stage.Menu.OpenPage<CustomRoomPage>();
}
LobbyInfo Starting(LobbyInfo room) {
    room.Data.Set("state", "starting");
    return room;
}
// These rows include a mode that no version knows, and two rooms that refuse the player with a
// reason. They need at least as many rows as RoomStage::Names has entries, because one state below
// overwrites the host names by index.
std::vector<PublicRoomInfo> OpenRooms() {
    return {{"a", "AAAAAA", "h1", "Zippy Wizard", "drops", 3, 6},
            {"b", "BBBBBB", "h2", "Groovy Pirate", "hotpotato", 2, 4, 0, 20},
            {"c", "CCCCCC", "h3", "The Mighty Mammut", "unheard-of", 5, 4, 10, 20},
            {"d", "DDDDDD", "h4", "Turbo Turnip", "race", 6, 8, 10, 0, false, "level_too_low"},
            {"e", "EEEEEE", "h5", "Momo", "soccer", 4, 8, 7, 30, false, "level_too_low"}};
}
void FindRooms(RoomStage& stage, std::vector<PublicRoomInfo> rooms) {
    // The list is filled before the answer, because the server copies it into the result at that
    // moment.
    stage.Server->Rooms = {.Level = 3, .ClaimedLevel = 12, .Capped = true, .Rooms = std::move(rooms)};
    stage.Menu.OpenPage<FindRoomPage>();
    // Must come after the page has opened, since only then is there a request to answer.
    stage.Server->Answer();
}

// Open is a plain function pointer, so the functions in the table can't capture anything and get
// the stage as their argument. Name serves as the name of both the test and the picture, so it has
// to be unique and made of letters, digits and underscores.
struct View {
    const char* Name;
    void (*Open)(RoomStage& stage);
};
// The order matters to Audit: room_intro shows the page without a room and so comes before the
// states that enter one. The request that find_loading leaves open is answered together with that
// of the next state.
const View Views[] = {
    {"room_intro", [](RoomStage& stage) { stage.Menu.OpenPage<CustomRoomPage>(); }},
    {"room_host", [](RoomStage& stage) { OpenRoom(stage, RoomStage::FullHouse(true)); }},
    {"room_guest", [](RoomStage& stage) { OpenRoom(stage, RoomStage::FullHouse(false)); }},
    {"room_starting", [](RoomStage& stage) { OpenRoom(stage, Starting(RoomStage::FullHouse(true))); }},
    {"room_names", [](RoomStage& stage) { OpenRoom(stage, RoomStage::WithNames(RoomStage::FullHouse(true))); }},
    {"room_create", [](RoomStage&) { RoomCreateDialog::Open(false, {}); }},
    {"room_settings", [](RoomStage&) { RoomCreateDialog::Open(true, {true, 20, 30}); }},
    {"room_seat",
     [](RoomStage& stage) {
         OpenRoom(stage, RoomStage::FullHouse(true));
         // The menu belongs to a seat of the current room, so the room has to be entered first.
         SeatMenu::Open(4);
     }},
    {"find_loading", [](RoomStage& stage) { stage.Menu.OpenPage<FindRoomPage>(); }},
    {"find_full", [](RoomStage& stage) { FindRooms(stage, OpenRooms()); }},
    {"find_names",
     [](RoomStage& stage) {
         std::vector<PublicRoomInfo> rooms = OpenRooms();
         for (std::size_t room = 0; room < std::size(RoomStage::Names); ++room)
             rooms[room].HostName = RoomStage::Names[room];
         FindRooms(stage, std::move(rooms));
     }},
    {"find_empty", [](RoomStage& stage) { FindRooms(stage, {}); }},
    {"find_failed",
     [](RoomStage& stage) {
         stage.Menu.OpenPage<FindRoomPage>();
         // Ends the request for the list with an error, so the page shows its message instead of
         // rows.
         stage.Server->Refuse(BackendErrorCode::Offline);
     }},
    {"banner_names",
     [](RoomStage& stage) {
         stage.Menu.OpenPage<FindRoomPage>();
         // The name also serves as the id. The invitation lasts 100 seconds, far longer than the
         // picture takes, so the banner can't expire meanwhile.
         RoomInvites::Arrived({.Id = RoomStage::Names[0],
                               .HostName = RoomStage::Names[0],
                               .Mode = "hotpotato",
                               .Players = 7,
                               .Capacity = 8,
                               .ExpiresUtc = Clock::UtcSeconds() + 100});
     }},
};

struct RoomPictures : ScreenPictures, testing::WithParamInterface<View> {
    RoomPictures() { ShowSky(); }
    RoomStage stage;
};
} // namespace

TEST_P(RoomPictures, ShowAPageInFewSteps) {
    GetParam().Open(stage);
    // Twelve rounds of 0.12 seconds let about 1.4 seconds pass, which also completes the opening
    // animations.
    for (int picture = 0; picture < 12; ++picture) { // until the pictures of all hats have loaded
        ImageFile::FinishSaving();
        stage.Run(0.12f);
    }
    Look(GetParam().Name);
    // Read after the picture was drawn, so the counters belong to the state that it shows.
    EXPECT_LE(renderer->Counters().DrawCalls, 50);
    EXPECT_LE(renderer->Counters().TextureChanges, 20);
}

// Names the tests after their states; otherwise they would only be numbered.
INSTANTIATE_TEST_SUITE_P(Pages, RoomPictures, testing::ValuesIn(Views),
                         [](const auto& view) { return std::string(view.param.Name); });

namespace {
void Audit(Int2 pixels, std::string_view language) {
    constexpr float Readable = 11; // smallest readable font size, in layout units
    RoomStage stage(pixels, language);
    for (const View& view : Views) {
        view.Open(stage);
        stage.Run(1);
        // The function picks the findings to ignore. Anything else that the check finds makes the
        // test fail.
        ExpectNoFindings(fmt::format("{} {}", language, view.Name), [](const auto& finding) {
            return finding.Detail.starts_with("truncated \"WWW"); // this very long name may be cut off
        });
        // An open popup covers the page, so its texts are measured instead of those behind it.
        std::vector<Label*> labels;
        (UiPopups::AnyOpen() ? UiPopups::Top()->Object() : stage.Menu.CurrentPage()->Object()).Collect(labels, false);
        for (const Label* label : labels)
            EXPECT_GE(label->ShownSize(), Readable) << language << ' ' << view.Name << ' ' << label->Text();
        // A popup left open would be measured again in place of the next state.
        UiPopups::CloseAll();
    }
}
} // namespace

// All texts must fit, whatever the language.
TEST(RoomAudit, FindsNothingInAnyLanguageOnAnyScreen) {
    // Each combination gets a new stage, so no state carries over from one language or size to the
    // next.
    for (const char* language : Languages)
        for (const Int2 pixels : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)}) Audit(pixels, language);
}

// The button with the levels that may join is narrow: long words would shrink until nobody can read them on a phone.
TEST(RoomAudit, LevelsOfARoomAreReadableInAnyLanguage) {
    constexpr float Readable = 15; // font size in layout units
    for (const char* language : Languages)
        for (const auto& [from, to] : {std::pair(5, 0), std::pair(0, 20), std::pair(10, 30)}) {
            RoomStage stage({1280, 590}, language);
            LobbyInfo room = RoomStage::FullHouse(true);
            // Set before the page opens, so the button shows these levels from the start.
            room.LevelMin = from;
            room.LevelMax = to;
            OpenRoom(stage, room);
            stage.Run(0.5f);
            const Label& levels = *stage.Menu.CurrentPage()->Object().FindDeep("Level")->Get<UiButton>()->Label;
            EXPECT_GE(levels.ShownSize(), Readable) << language << ' ' << levels.Text();
        }
}
