#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"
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

// A dialog over everything else: a card in the middle of a dimmed screen. While one is open, a match on this device
// stands still.
class UiPopup final : public Component, public ClickHandler {
public:
    // Without a title key it has no ribbon.
    static UiPopup& Open(std::string name, std::string_view titleKey, const UiArt::PillStyle& style = UiArt::CardStyle,
                         Vec2 size = {620, 360}, float footerHeight = 0);
    void Close();
    bool IsClosing() const { return closing; }

    RectTransform& Card() const { return *card; }
    RectTransform& Body() const { return *body; }     // room for the content
    RectTransform& Footer() const { return *footer; } // a row of buttons
    Label* Title() const { return title.Get(); }
    UiButton& CloseButton() const { return *closeButton; }
    bool IsLightCard() const { return isLightCard; }

    bool Dismissable = true;      // a tap beside the card closes it, and so does the back key
    std::function<void()> Closed; // it is gone from the screen

    Label& AddMessage(std::string_view key, std::vector<LocArg> args = {});

    struct FooterButton {
        std::string LabelKey;
        UiArt::PillStyle Style;
        std::function<void()> Action;
        bool CloseAfter = true;
        UiIcon Icon = UiIcon::None;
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
    float time = 0, closeTime = 0; // seconds
    bool closing = false, isLightCard = false;
};

// The open ones, the topmost last.
namespace UiPopups {
extern Event<> StackChanged;

bool AnyOpen();
UiPopup* Top();
bool CloseTop(); // false when there is none, or it insists on an answer
void CloseAll();

UiPopup& Alert(std::string_view titleKey, std::string_view messageKey, std::function<void()> onOk = {});
UiPopup& Confirm(std::string_view titleKey, std::string_view messageKey, std::vector<LocArg> messageArgs,
                 std::string_view confirmKey, std::function<void()> onConfirm, std::function<void()> onCancel = {});
void ResetStatics();
} // namespace UiPopups
