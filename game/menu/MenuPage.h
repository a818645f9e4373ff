#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/scene/LobbyShot.h"

#include <functional>
#include <string_view>

class CanvasGroup;
class Image;
class Label;
class MainMenu;
class MenuPage;
class UiButton;
enum class UiIcon;

// What the menu remembers of a page on the way back, to build it anew.
struct MenuPageKind {
    std::string_view Name;
    MenuPage& (*Add)(SceneObject& root);
};

// A page over the lobby island: the dimmed view behind it, the way back, a title, and a frame of a fixed size that
// shrinks to fit the screen. A page says what it is called and builds its content into the frame, once:
//     class PrizesPage final : public MenuPage {
//     public:
//         static constexpr std::string_view PageName = "PrizesPage";
//
//     private:
//         std::string_view TitleKey() const override { return "prizes.title"; }
//         void Build(RectTransform& frame, Vec2 size) override;
//     };
//     MainMenu::Instance()->OpenPage<PrizesPage>();
class MenuPage : public Component {
public:
    static constexpr float HeaderHeight = 100; // layout units

    template <class T>
    static constexpr MenuPageKind KindOf{T::PageName, [](SceneObject& root) -> MenuPage& { return root.Add<T>(); }};

    // The menu does this.
    static MenuPage& Open(const MenuPageKind& kind, MainMenu& menu, RectTransform& layer);
    // It slides away; then it is gone, and whoever asked hears of it.
    void Close(std::function<void()> onClosed = {});

    MainMenu& Menu() const { return *menu; }
    const MenuPageKind& Kind() const { return *kind; }
    RectTransform& Root() const { return *Object().Get<RectTransform>(); }
    RectTransform& Frame() const { return *frame; }
    bool IsClosing() const { return closing; }

    virtual std::string_view TitleKey() const = 0;
    virtual Vec2 DesignSize() const { return {1480, 740}; }
    virtual LobbyShot Shot() const { return LobbyShot::Page; }
    virtual float DimAlpha() const { return 0.66f; } // 0: the island stays bright, and fingers reach it
    virtual bool AlignRight() const { return false; }
    // The way back was taken. False: the page closed something of its own, and stays.
    virtual bool HandleBack() { return true; }

    void Update() override; // pages with an own one call it first

    // A section's title with its icon, from the upper left corner of a card.
    static Label& Heading(RectTransform& card, std::string_view key, UiIcon icon, Vec2 place, float width);

protected:
    virtual void Build(RectTransform& frame, Vec2 size) = 0;
    virtual void OnClosing() {}

private:
    void Setup();
    void BuildHeader();
    void PlaceFrame(float aside, float scale);
    void ShowOpening();
    void ShowClosing();

    const MenuPageKind* kind = nullptr;
    Ref<MainMenu> menu;
    Ref<RectTransform> frame;
    Ref<CanvasGroup> group;
    Ref<Image> dim;
    Ref<UiButton> back;
    Ref<Label> title;
    float time = 0, closeTime = 0; // seconds
    bool closing = false;
    std::function<void()> closed;
};
