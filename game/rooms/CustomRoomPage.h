#pragma once

#include "game/menu/MenuPage.h"

// Where friends gather for a match of their own: the ways into a room, and the room itself once the player is in one.
class CustomRoomPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "CustomRoomPage";
    static Task<> Prepare(const MainMenu& menu); // what it shows first, before anybody opens it

    std::string_view TitleKey() const override { return "room.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    bool HandleBack() override; // out of a room only after a question

    // The host, until the match begins. For anybody else nothing opens.
    static bool CanManage();
    static void OpenSettings();
    static void OpenInvite(int seat); // -1: any that is open
    static void OpenSeatMenu(int seat);

private:
    void Build(RectTransform& frame, Vec2 size) override;
    void Refresh();

    Ref<RectTransform> views, intro, room; // no way in for who is in already
    bool leaves = false;
};
