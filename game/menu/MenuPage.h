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

// A type of page: its name, and how to create it. The menu keeps this to reopen earlier pages on the way back.
struct MenuPageKind {
    std::string_view Name;
    MenuPage& (*Add)(SceneObject& root);
};

// A page over the lobby island: a dimmed background, a back button, a title, and a frame of a fixed size that shrinks
// to fit the screen. Each page provides its title and builds its content into the frame, once:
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

    // Called by MainMenu::OpenPage.
    static MenuPage& Open(const MenuPageKind& kind, MainMenu& menu, RectTransform& layer);
    // Slides the page out and destroys it, then calls onClosed.
    void Close(std::function<void()> onClosed = {});

    MainMenu& Menu() const { return *menu; }
    const MenuPageKind& Kind() const { return *kind; }
    RectTransform& Root() const { return *Object().Get<RectTransform>(); }
    RectTransform& Frame() const { return *frame; }
    bool IsClosing() const { return closing; }

    virtual std::string_view TitleKey() const = 0;
    virtual Vec2 DesignSize() const { return {1480, 740}; }
    virtual LobbyShot Shot() const { return LobbyShot::Page; }
    virtual float DimAlpha() const { return 0.66f; } // 0: the island stays bright and receives touches
    virtual bool AlignRight() const { return false; }
    // Called when the player goes back. Returns false if the page closed something of its own instead, and stays open.
    virtual bool HandleBack() { return true; }

    void Update() override; // overrides must call this first

    // Adds a section title with an icon. The place is relative to the card's upper left corner.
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
