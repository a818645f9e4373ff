/*
 * Switches between two views, the ways into a room and the room itself, depending on whether
 * RoomSession is in a room. Each change of the session runs Refresh, which shows one view and
 * hides the other. The static functions open the host's dialogs and do nothing when the player
 * can't manage the room.
 */
#include "game/rooms/CustomRoomPage.h"

#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/RoomInfo.h"
#include "game/rooms/RoomIntro.h"
#include "game/rooms/RoomPlayers.h"
#include "game/rooms/SeatMenu.h"
#include "game/rooms/invites/InvitePanel.h"
#include "game/ui/UiPopup.h"

Task<> CustomRoomPage::Prepare(const MainMenu&) {
    co_await UiKit::Prepare(KitShape::WellBean, "Light");
    for (const UiArt::PillStyle* color : {&UiArt::Purple, &UiArt::Teal, &UiArt::Gold})
        co_await UiKit::Prepare(KitShape::Plate, std::string(UiKit::ColorOf(MenuUi::CardOf(*color))));
}

void CustomRoomPage::Build(RectTransform& frame, Vec2 size) {
    views = frame;
    room = Ui::CreateRect("Room", frame, {.Size = size});
    RoomInfo::Create(*this, *room);
    RoomPlayers::Create(*room);
    RoomSession::Changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void CustomRoomPage::Refresh() {
    if (leaves || IsClosing()) return; // don't show the intro for a moment while the player leaves the room
    // The intro is built the first time it is needed and from then on only shown or hidden.
    if (!intro && !RoomSession::InRoom()) {
        intro = RoomIntro::Create(*this, *views, DesignSize());
        intro->Object().MoveToBack();
    }
    if (intro) intro->Object().SetActive(!RoomSession::InRoom());
    room->Object().SetActive(RoomSession::InRoom());
}

bool CustomRoomPage::HandleBack() {
    if (!RoomSession::InRoom()) return true;
    // The page may be gone when the player confirms, so it is held by a checked reference, while
    // leaving the room goes ahead either way. `leaves` is set first so that a session change
    // during leaving can't bring up the intro.
    UiPopups::Confirm("room.leave_title", "room.leave_message", {}, "room.leave", [page = Ref(*this)] {
        if (page) page->leaves = true;
        RoomSession::LeaveAsync().Detach();
        if (page) page->Menu().ClosePage();
    });
    return false;
}

bool CustomRoomPage::CanManage() { return RoomSession::IsHost() && !RoomSession::IsStarting(); }

void CustomRoomPage::OpenSettings() {
    if (!CanManage()) return;
    // Relies on a host having a current room.
    const LobbyInfo& room = *RoomSession::Current();
    RoomCreateDialog::Open(
        true, {!room.IsPrivate, room.LevelMin, room.LevelMax}, [](const RoomCreateDialog::Choice& choice) {
            RoomSession::SetSettingsAsync(choice.IsPublic, choice.LevelMin, choice.LevelMax).Detach();
        });
}

void CustomRoomPage::OpenInvite(int seat) {
    if (CanManage()) InvitePanel::Open(seat);
}

void CustomRoomPage::OpenSeatMenu(int seat) {
    if (CanManage()) SeatMenu::Open(seat, [seat] { OpenInvite(seat); });
}
