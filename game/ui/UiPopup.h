#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "game/ui/art/PillStyle.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class CanvasGroup;
class Image;
class Label;
class RectTransform;
class UiButton;
enum class UiIcon;

// A dialog over everything else: a card in the middle of a dimmed screen. While a popup is open, a match pauses, unless
// it has players on other devices.
class UiPopup final : public Component, public ClickHandler {
public:
    // Opens a popup. An empty title key leaves out the title ribbon.
    static UiPopup& Open(std::string name, std::string_view titleKey, const UiArt::PillStyle& style,
                         Vec2 size = {620, 360}, float footerHeight = 0);
    static UiPopup& Open(std::string name, std::string_view titleKey); // opens a popup in UiArt::CardStyle
    void Close();
    bool IsClosing() const { return closing; }

    RectTransform& Card() const { return *card; }
    RectTransform& Body() const { return *body; }     // parent for the popup's content
    RectTransform& Footer() const { return *footer; } // holds the row of buttons
    Label* Title() const { return title.Get(); }
    UiButton& CloseButton() const { return *closeButton; }
    bool IsLightCard() const { return isLightCard; }

    bool Dismissable = true;      // whether a tap outside the card or the back key closes the popup
    std::function<void()> Closed; // called once the popup has left the screen

    Label& AddMessage(std::string_view key, std::vector<LocArg> args = {});

    struct FooterButton {
        std::string LabelKey;
        UiArt::PillStyle Style;
        std::function<void()> Action;
        bool CloseAfter = true;
        UiIcon Icon{};
    };
    std::vector<UiButton*> AddFooterButtons(const std::vector<FooterButton>& buttons);

    void Update() override;
    void Destroyed() override;
    void PointerClicked(const PointerEvent& event) override;

private:
    void BuildCard(std::string_view titleKey, const UiArt::PillStyle& style, Vec2 size, float footerHeight);
    void ShowOpening();
    void ShowClosing();

    Ref<RectTransform> card, body, footer, ribbon;
    Ref<Label> title;
    Ref<UiButton> closeButton;
    Ref<Image> backdrop;
    Ref<CanvasGroup> cardGroup;
    float time = 0, closeTime = 0; // seconds since the popup opened, and since it began to close
    bool closing = false, isLightCard = false;
};

// The stack of open popups; the last one is on top.
namespace UiPopups {
extern Event<> StackChanged;

bool AnyOpen();
UiPopup* Top();
bool CloseTop(); // closes the top popup; false when there is none or it is not Dismissable
void CloseAll();

UiPopup& Alert(std::string_view titleKey, std::string_view messageKey, std::function<void()> onOk = {});
UiPopup& Confirm(std::string_view titleKey, std::string_view messageKey, std::vector<LocArg> messageArgs,
                 std::string_view confirmKey, std::function<void()> onConfirm, std::function<void()> onCancel = {});
void ResetStatics();
} // namespace UiPopups
