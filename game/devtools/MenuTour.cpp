/*
 * Drives the real menu through four scenes with fixed waits, and awaits each picture before it
 * moves on. The menu must exist once the delay is over and stay alive throughout.
 */
#include "game/devtools/MenuTour.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "game/devtools/CaptureTours.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/player/MatchRewards.h"
#include "game/ui/UiPopup.h"

bool MenuTour::IsWanted() { return CommandLine::Has("-norbleshotmenu"); }

Task<> MenuTour::Run(std::string path, float delay) {
    co_await RealSeconds(delay);
    MainMenu& menu = *MainMenu::Instance();
    bool saved = co_await CaptureTours::Capture(path, 1);
    menu.OpenPage<ModeSelectPage>();
    co_await RealSeconds(1.5f);
    saved &= co_await CaptureTours::Capture(path, 2);
    menu.ClosePage();
    co_await RealSeconds(1);
    MatchRewards::Grant(1, 8, true);
    menu.PlayRewards(MatchRewards::Unshown);
    co_await RealSeconds(2.3f);
    saved &= co_await CaptureTours::Capture(path, 3);
    // Popups may open after the rewards, so they are closed every second until the menu is free
    // for the press on play.
    while (menu.Busy()) {
        co_await RealSeconds(1);
        UiPopups::CloseAll();
    }
    menu.PressPlay();
    co_await RealSeconds(2);
    saved &= co_await CaptureTours::Capture(path, 4);
    // Reports success only if all four pictures were saved.
    Application::Quit(saved ? 0 : 1);
}
