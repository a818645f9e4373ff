/*
 * Finds objects by name on the topmost screen and turns them into finger taps and key strokes on
 * the simulated touch screen. Tap and Type look up their target afresh through Find, so a name
 * belongs to whatever is on top at that moment. Tap then steps frames, so that the next lookup
 * meets the screen it led to.
 */
#include "tests/game/support/NewPlayer.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootScreen.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuPage.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/ui/UiPopup.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace {
constexpr int Settled = 40; // frames until the game has reacted to a tap

// The launch screen counts only while it has a name picker. When neither it nor a popup is there,
// the main menu must already exist.
SceneObject& OnTop() {
    if (UiPopup* popup = UiPopups::Top()) return popup->Object();
    if (const BootScreen* launch = RunningGame::Launch(); launch && launch->NamePicker())
        return launch->NamePicker()->Object();
    MainMenu& menu = *MainMenu::Instance();
    return menu.CurrentPage() ? menu.CurrentPage()->Object() : menu.Object();
}
} // namespace

// Each name narrows the search to the object found before, so {"Row", "Buy"} takes the Buy below
// Row even if another one comes earlier on the page. An empty way gives the topmost object itself.
SceneObject& NewPlayer::Find(std::initializer_list<std::string_view> way) {
    SceneObject* object = &OnTop();
    for (const std::string_view name : way) {
        object = object->FindDeep(name);
        if (!object) throw std::runtime_error("nothing is called " + std::string(name));
    }
    return *object;
}

bool NewPlayer::Sees(std::string_view name) {
    const SceneObject* object = OnTop().FindDeep(name);
    return object && object->IsActive();
}

void NewPlayer::Tap(std::initializer_list<std::string_view> way) {
    Game.Screen.Tap(Find(way).Get<RectTransform>()->ScreenRect().Center());
    Game.Screen.Frame(Settled);
    // There may be no menu yet, as when the name is confirmed on the launch screen, and then there
    // is nothing to audit.
    if (const MainMenu* menu = MainMenu::Instance()) EXPECT_FALSE(menu->AuditState().starts_with("BROKEN"));
}

void NewPlayer::Type(std::initializer_list<std::string_view> way, std::string_view text) {
    Tap(way);
    // Selects what is already in the field, so that the new text replaces it instead of being
    // added to it.
    Game.Screen.Strike(Key::A, {Key::LeftControl});
    Game.Screen.Type(text);
}

void NewPlayer::EnterMenu(std::string_view name) {
    ASSERT_TRUE(Game.RunUntil([] { return RunningGame::Launch()->NamePicker() != nullptr; }));
    Game.Screen.Frame(60);
    if (!name.empty()) Type({"NameField"}, name);
    Tap("Confirm");
    ASSERT_TRUE(Game.RunUntil([this] { return Game.Director().InMenu() && !RunningGame::Launch(); }));
}

bool NewPlayer::Shows(std::string_view popup) {
    const bool comes = Game.RunUntil([&] { return UiPopups::AnyOpen() && UiPopups::Top()->Object().Name() == popup; });
    Game.Screen.Frame(Settled);
    return comes;
}

// The calendar moves on before each check of the condition. The limit of 60 counts seconds of
// frame time, not calendar time, so far more than 60 calendar seconds can pass before it gives up.
bool NewPlayer::Wait(const std::function<bool()>& condition) {
    constexpr int Hurry = 1000; // milliseconds per frame
    return Game.RunUntil(
        [&] {
            Clock::FreezeUtc(Clock::UtcMilliseconds() + Hurry);
            return condition();
        },
        60);
}
