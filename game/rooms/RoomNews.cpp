#include "game/rooms/RoomNews.h"

#include "game/hud/ScreenWipe.h"
#include "game/menu/MainMenu.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiToasts.h"

namespace {
// Servers may have other words for it. What they say never becomes a text's key as it is.
const char* KeyFor(std::string_view reason) {
    return reason == "connection" ? "room.left_connection"
           : reason == "kicked"   ? "room.left_kicked"
                                  : "room.left_closed";
}

// A match goes on without its room. Afterwards he stands at home and would wonder why.
Task<> TellWhyItIsOver(const MainMenu& menu, std::string reason) {
    if (reason == "left") co_return; // by himself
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
