#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/TapGesture.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class Image;
class Label;
class UiBadge;
class UiFloatIcon;
class UiJellyBody;
namespace Ui {
struct IconInk;
}

// What every tap feels and sounds like.
namespace UiFeedback {
extern Event<> Tapped; // the sound listens here
void Tap();
void ResetStatics();
} // namespace UiFeedback

enum class UiButtonTrigger { Click, Press }; // Press acts as soon as a finger comes down

// Anything that is pressed. Its body is a jelly, a floating icon, or a plain picture, whichever it was attached with.
// A press that leaves the button, or is dragged away, does nothing; two fingers at once count as one tap.
class UiButton final : public Component,
                       public PressHandler,
                       public ReleaseHandler,
                       public EnterHandler,
                       public ExitHandler,
                       public ClickHandler {
public:
    // Fingers hit it up to so many layout units outside of the root.
    static UiButton& Attach(RectTransform& root, UiJellyBody& jelly, ::Label* label, float hitPadding);
    static UiButton& Attach(RectTransform& root, UiFloatIcon& floater, ::Label* label, float hitPadding);
    static UiButton& Attach(RectTransform& root, Image* background, ::Label* label, float hitPadding);

    std::function<void()> Clicked;
    UiButtonTrigger Trigger = UiButtonTrigger::Click;
    bool SparkleOnClick = false;

    // Its parts, for those who build one.
    Ref<Image> Background, Icon;
    Ref<UiJellyBody> Jelly;
    Ref<UiFloatIcon> Floater;
    Ref<::Label> Label;
    Ref<UiBadge> Badge;
    Ref<RectTransform> Content; // holds icon and label, and rides on the body
    bool CentreContent = false; // icon and label stay in the middle as a group
    float IconSize = 0;         // of what one sees of a pictogram
    float ContentLift = 0;      // of the face above the button's middle, layout units

    RectTransform& Root() const;
    const UiArt::PillStyle& Style() const { return style; }
    void SetStyle(const UiArt::PillStyle& newStyle, float cornerRadius);
    void ApplyStyle();

    void SetIcon(UiIcon icon);
    void SetIcon(UiIcon icon, Color tint);
    void SetIconArt(Sprite* art);
    void SetLabel(std::string_view text); // as it is
    void SetLabelKey(std::string_view key, std::vector<LocArg> args = {});

    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool on); // off: grey and deaf
    bool IsVisible() const { return Object().IsActive(); }
    void SetVisible(bool on) { Object().SetActive(on); }

    float Squash() const;
    void Pop(float strength); // a happy bounce
    void Click();             // from code, as a finger would
    void Invoke();

    void Update() override;
    void Disabled() override;
    void PointerPressed(const PointerEvent& event) override;
    void PointerReleased(const PointerEvent& event) override;
    void PointerEntered(const PointerEvent& event) override;
    void PointerLeft(const PointerEvent& event) override;
    void PointerClicked(const PointerEvent& event) override;

private:
    static UiButton& Attach(RectTransform& root, ::Label* label, float hitPadding);
    void ShowIcon(UiIcon icon);
    void PlaceIcon(const Ui::IconInk& ink);
    void UpdateIconTint();
    void CentreGroup();
    void Release();

    std::string centredText; // for which the group was centred last
    float centredSize = 0;
    UiArt::PillStyle style;
    float radius = 0;
    bool hasStyle = false, interactable = true, hovered = false;
    TapGesture fingers;
    float flash = 0; // 1 right after a press
    UiSpring scale{1};
    float contentOffset = 0;
    UiIcon iconKind = UiIcon::None;
    bool hasIconTint = false, iconIsArt = false;
    Color iconTint;
    float iconWidth = 0; // of what one sees
    Vec2 iconCenter{0.0f};
};
