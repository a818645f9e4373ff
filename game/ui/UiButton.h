#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/TapGesture.h"
#include "game/ui/art/PillStyle.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class Image;
class Label;
class Sprite;
class UiBadge;
class UiFloatIcon;
class UiJellyBody;
enum class UiIcon;
namespace Ui {
struct IconInk;
}

// Feedback for every tap: a short vibration, and an event for the sound.
namespace UiFeedback {
extern Event<> Tapped; // raised at every tap; AudioKit plays the tap sound on it
void Tap();
void ResetStatics();
} // namespace UiFeedback

enum class UiButtonTrigger { Click, Press }; // when a button acts: as the finger lifts, or at first touch

// Any widget that can be pressed. Its body is a jelly, a floating icon or a plain image, depending on the Attach that
// made it. A press that leaves the button or turns into a drag does nothing; two fingers at once count as one tap.
class UiButton final : public Component,
                       public PressHandler,
                       public ReleaseHandler,
                       public EnterHandler,
                       public ExitHandler,
                       public ClickHandler {
public:
    // The button takes touches up to hitPadding layout units outside of the root.
    static UiButton& Attach(RectTransform& root, UiJellyBody& jelly, ::Label* label, float hitPadding);
    static UiButton& Attach(RectTransform& root, UiFloatIcon& floater, ::Label* label, float hitPadding);
    static UiButton& Attach(RectTransform& root, Image* background, ::Label* label, float hitPadding);

    std::function<void()> Clicked;
    UiButtonTrigger Trigger = UiButtonTrigger::Click;
    bool SparkleOnClick = false;

    // Parts of the button, set by the code that builds it.
    Ref<Image> Background, Icon;
    Ref<UiJellyBody> Jelly;
    Ref<UiFloatIcon> Floater;
    Ref<::Label> Label;
    Ref<UiBadge> Badge;
    Ref<RectTransform> Content; // holds icon and label, and moves with the body
    bool CentreContent = false; // whether icon and label are kept centred together
    float IconSize = 0;         // height of the icon's visible part
    float ContentLift = 0;      // how far the face's centre lies above the button's, layout units

    RectTransform& Root() const;
    const UiArt::PillStyle& Style() const { return style; }
    void SetStyle(const UiArt::PillStyle& newStyle, float cornerRadius);
    void ApplyStyle();

    void SetIcon(UiIcon icon);
    void SetIcon(UiIcon icon, Color tint);
    void SetIconArt(Sprite* art);
    void SetLabel(std::string_view text); // the text is shown as it is; it is not a text key
    void SetLabelKey(std::string_view key, std::vector<LocArg> args = {});

    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool on); // false greys the button out and makes it ignore taps
    bool IsVisible() const { return Object().IsActive(); }
    void SetVisible(bool on) { Object().SetActive(on); }

    float Squash() const;
    void Pop(float strength); // makes the button bounce happily
    void Click();             // does the same as a tap by the player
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

    std::string centredText; // label text when icon and label were last centred
    float centredSize = 0;
    UiArt::PillStyle style;
    float radius = 0;
    bool hasStyle = false, interactable = true, hovered = false;
    TapGesture fingers;
    float flash = 0; // how dark the button is after a press: 1 at first, then down to 0
    UiSpring scale{1};
    float contentOffset = 0;
    UiIcon iconKind{};
    bool hasIconTint = false, iconIsArt = false;
    Color iconTint;
    float iconWidth = 0; // width of the icon's visible part
    Vec2 iconCenter{0.0f};
};
