#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "game/devtools/UiLayoutAudit.h"
#include "game/online/PlayerSafety.h"
#include "game/rooms/FindRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/SeatMenu.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "tests/game/rooms/RoomStage.h"
#include "tests/support/Screen.h"

#include <cstdlib>
#include <fmt/format.h>

// Every state of the room pages. For eyes: QUORBEL_PICTURES names a folder.
namespace {
void OpenRoom(RoomStage& stage, const LobbyInfo& room) {
    stage.Enter(room);
    stage.Menu.OpenPage<CustomRoomPage>();
}
LobbyInfo Starting(LobbyInfo room) {
    room.Data.Set("state", "starting");
    return room;
}
void FindRooms(RoomStage& stage, bool shown) {
    const auto* page = stage.Menu.OpenPage<FindRoomPage>();
    if (shown) stage.Until([&] { return page->RowCount() > 0; });
}

struct View {
    const char* Name;
    void (*Open)(RoomStage& stage);
};
const View Views[] = {
    {"room_intro", [](RoomStage& stage) { stage.Menu.OpenPage<CustomRoomPage>(); }},
    {"room_host", [](RoomStage& stage) { OpenRoom(stage, RoomStage::FullHouse(true)); }},
    {"room_guest", [](RoomStage& stage) { OpenRoom(stage, RoomStage::FullHouse(false)); }},
    {"room_starting", [](RoomStage& stage) { OpenRoom(stage, Starting(RoomStage::FullHouse(true))); }},
    {"room_create", [](RoomStage&) { RoomCreateDialog::Open(false, {}); }},
    {"room_settings", [](RoomStage&) { RoomCreateDialog::Open(true, {true, 20, 30}); }},
    {"room_seat",
     [](RoomStage& stage) {
         OpenRoom(stage, RoomStage::FullHouse(true));
         SeatMenu::Open(4);
     }},
    {"find_loading", [](RoomStage& stage) { FindRooms(stage, false); }},
    {"find_full", [](RoomStage& stage) { FindRooms(stage, true); }},
    {"find_empty",
     [](RoomStage& stage) {
         for (const PublicRoomInfo& room : stage.Get(Backend::Lobbies().ListPublicAsync()).Rooms)
             PlayerSafety::Block(room.HostId, room.HostName);
         FindRooms(stage, false);
     }},
    {"find_failed",
     [](RoomStage& stage) {
         OnlineServices::SimulateWorld = false;
         stage.Get(Backend::UseMockAsync());
         FindRooms(stage, false);
     }},
};

struct RoomPictures : ScreenTest, testing::WithParamInterface<View> {
    RoomPictures() : ScreenTest(1600, 900) {
        Canvas& canvas = UiRoot::CreateCanvas("Behind", nullptr, UiRoot::HudOrder - 10);
        Ui::Stretch(Ui::CreatePlain("Sky", canvas.Rect(), {0.35f, 0.78f, 0.9f}, {}).Rect());
    }
    RoomStage stage;
};
} // namespace

TEST_P(RoomPictures, ShowAPageInFewSteps) {
    GetParam().Open(stage);
    stage.Run(std::string_view(GetParam().Name) == "find_loading" ? 0.4f : 1.5f);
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
    EXPECT_LE(renderer->Counters().DrawCalls, 70);
}

INSTANTIATE_TEST_SUITE_P(Pages, RoomPictures, testing::ValuesIn(Views),
                         [](const auto& view) { return std::string(view.param.Name); });
