#include "game/menu/MainMenu.h"

#include "engine/base/Statics.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"

#include <algorithm>

namespace {
Ref<MainMenu> instance;
const Statics::Entry reset{&MainMenu::ResetStatics};
} // namespace

MainMenu& MainMenu::Create(SceneObject& parent) {
    Canvas& canvas = UiRoot::CreateCanvas("MainMenu", &parent, UiRoot::MenuOrder);
    canvas.Object().Add<UiMinCanvasWidth>().Apply();
    MainMenu& menu = canvas.Object().Add<MainMenu>();
    menu.pageLayer = Ui::CreateRect("Pages", UiRoot::SafeArea(canvas.Rect()), {});
    Ui::Stretch(*menu.pageLayer);
    instance = menu;
    return menu;
}

MainMenu* MainMenu::Instance() { return instance.Get(); }
void MainMenu::ResetStatics() { instance = nullptr; }

MenuPage& MainMenu::OpenPage(const MenuPageKind& kind) {
    if (page) {
        if (page->Kind().Name == kind.Name) return *page;
        // The place is free before the page closes, or that would already lead back.
        const Ref<MenuPage> before = std::exchange(page, nullptr);
        pageStack.push_back(&before->Kind());
        before->Close();
    }
    // Who comes to a page that waits below goes back to it, and leaves those above for good.
    pageStack.erase(
        std::ranges::find_if(pageStack, [&](const MenuPageKind* below) { return below->Name == kind.Name; }),
        pageStack.end());
    return ShowPage(kind);
}

MenuPage& MainMenu::ShowPage(const MenuPageKind& kind) {
    page = MenuPage::Open(kind, *this, *pageLayer);
    return *page;
}

void MainMenu::ClosePage() {
    if (!page || !page->HandleBack()) return;
    if (page) page->Close(); // which tells when it does
}

bool MainMenu::HandleBack() {
    if (!page) return false;
    ClosePage();
    return true; // a page that stays has done something, too
}

void MainMenu::OnPageClosing(MenuPage& closing) {
    if (page.Get() != &closing) return;
    page = nullptr;
    AfterPageClosed();
}

void MainMenu::AfterPageClosed() {
    if (pageStack.empty()) return;
    const MenuPageKind& before = *pageStack.back();
    pageStack.pop_back();
    ShowPage(before);
}
