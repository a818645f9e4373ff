#pragma once

#include "game/menu/MenuPage.h"

// The menu page for private games: first the ways to enter a room, then the room itself.
class CustomRoomPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "CustomRoomPage";
    static Task<> Prepare(const MainMenu& menu); // loads the page's first images before it is opened

    std::string_view TitleKey() const override { return "room.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    bool HandleBack() override; // handles the back button: asks for confirmation before leaving a room

    // Whether the player can manage the room: true for the host until the match starts. Otherwise the dialogs below do
    // not open.
    static bool CanManage();
    static void OpenSettings();
    static void OpenInvite(int seat); // opens the invitation panel for a seat, -1 for any open seat
    static void OpenSeatMenu(int seat);

private:
    void Build(RectTransform& frame, Vec2 size) override;
    void Refresh();

    // The parts of the page; `intro` shows the ways into a room and is not built inside one.
    Ref<RectTransform> views, intro, room;
    bool leaves = false;
};
