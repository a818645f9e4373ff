#include "game/rooms/RoomNews.h"

#include "game/hud/ScreenWipe.h"
#include "game/menu/MainMenu.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiToasts.h"

namespace {
// Returns the text key for a reason sent by the server. Unknown reasons count as "closed".
const char* KeyFor(std::string_view reason) {
    return reason == "connection" ? "room.left_connection"
           : reason == "kicked"   ? "room.left_kicked"
                                  : "room.left_closed";
}

// Tells the player why the room is gone. If a match is running, the message waits until the player is back in the menu.
Task<> TellWhyItIsOver(const MainMenu& menu, std::string reason) {
    if (reason == "left") co_return; // no message if the player left the room on purpose
    co_await Until([&menu] { return menu.IsOpen() && !ScreenWipe::Running(); });
    if (!RoomSession::InRoom()) UiToasts::ShowKey(KeyFor(reason), ToastKind::Warning);
}

void TellAnswer(const std::string& name, std::string_view outcome) {
    constexpr struct {
        std::string_view Outcome;
        const char* Key;
        ToastKind Kind;
    } Known[] = {{"accepted", "room.invite_accepted", ToastKind::Success},
                 {"declined", "room.invite_declined", ToastKind::Info},
                 {"expired", "room.invite_expired", ToastKind::Info}};
    for (const auto& [known, key, kind] : Known)
        if (outcome == known) UiToasts::ShowKey(key, kind, {name});
}
} // namespace

void RoomNews::Tell(MainMenu& menu) {
    RoomSession::Left.Add(&menu,
                          [&menu](std::string_view reason) { TellWhyItIsOver(menu, std::string(reason)).Detach(); });
    RoomSession::InviteAnswered.Add(&menu, [&menu](const std::string& name, const std::string& outcome) {
        if (menu.IsOpen()) TellAnswer(name, outcome);
    });
}
