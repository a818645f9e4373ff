#pragma once

#include "game/menu/MenuPage.h"

#include <vector>

class SceneObject;

// What one sees over the lobby island. One page at a time lies over it; those it was opened from wait on a stack.
class MainMenu final : public Component {
public:
    static MainMenu& Create(SceneObject& parent);
    static MainMenu* Instance(); // none without a menu

    // The page that is open already stays as it is.
    template <class T> T* OpenPage() { return static_cast<T*>(&OpenPage(MenuPage::KindOf<T>)); }
    void ClosePage();  // the way back: to the page before, or home
    bool HandleBack(); // of the back key; false when there was nothing to close
    MenuPage* CurrentPage() const { return page.Get(); }
    int PageDepth() const { return static_cast<int>(pageStack.size()); }

    void OnPageClosing(MenuPage& closing); // pages tell
    static void ResetStatics();

private:
    MenuPage& OpenPage(const MenuPageKind& kind);
    MenuPage& ShowPage(const MenuPageKind& kind);
    void AfterPageClosed();

    Ref<RectTransform> pageLayer;
    Ref<MenuPage> page;
    std::vector<const MenuPageKind*> pageStack; // the oldest first
};
