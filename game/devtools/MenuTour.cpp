#include "game/devtools/MenuTour.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"

#include <fmt/format.h>

namespace {
Task<bool> Shoot(std::string path, int number) {
    constexpr std::string_view Ending = ".png";
    if (number > 1 && path.ends_with(Ending))
        path.replace(path.size() - Ending.size(), Ending.size(), fmt::format("_{}.png", number));
    Glyphs::Finish(); // letters are painted on another thread, which fixed steps leave no time
    co_await NextFrame();
    co_return co_await ImageFile::Save(std::move(path), co_await Application::Capture());
}
} // namespace

bool MenuTour::IsWanted() { return CommandLine::Has("-norbleshotmenu"); }

Task<> MenuTour::Run(std::string path, float delay) {
    co_await RealSeconds(delay);
    MainMenu& menu = *MainMenu::Instance();
    bool saved = co_await Shoot(path, 1);
    menu.OpenPage<ModeSelectPage>();
    co_await RealSeconds(1.5f);
    saved &= co_await Shoot(path, 2);
    menu.ClosePage();
    co_await RealSeconds(1);
    menu.PressPlay();
    co_await RealSeconds(2);
    saved &= co_await Shoot(path, 3);
    Application::Quit(saved ? 0 : 1);
}
