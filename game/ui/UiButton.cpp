/*
 * Turns pointer events into taps and animates whichever body the button has. Presses pass through
 * the shared gesture counter, and accepted taps reach Invoke, which gives feedback and runs
 * Clicked. Jelly and floating bodies do their own movement, while a plain button is scaled here by
 * a spring. Update applies tint and motion every frame and centres icon and label again when
 * needed. Builders must set the parts and icon measures before they choose an icon.
 */
#include "game/ui/UiButton.h"

#include "engine/base/Statics.h"
#include "game/scene/sound/Haptics.h"
#include "game/ui/Ui.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFloatIcon.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/effects/UiSparkles.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

Event<> UiFeedback::Tapped;

namespace {
// Registers ResetStatics, which removes all listeners from the static event so that none outlive a
// reset.
const Statics::Entry reset{&UiFeedback::ResetStatics};
}

void UiFeedback::Tap() {
    Haptics::Selection();
    Tapped();
}
void UiFeedback::ResetStatics() { Tapped.Clear(); }

UiButton& UiButton::Attach(RectTransform& root, ::Label* label, float hitPadding) {
    Ui::CatchPointers(root, hitPadding);
    UiButton& button = root.Object().Add<UiButton>();
    button.Label = label;
    return button;
}

UiButton& UiButton::Attach(RectTransform& root, UiJellyBody& jelly, ::Label* label, float hitPadding) {
    UiButton& button = Attach(root, label, hitPadding);
    button.Jelly = jelly;
    return button;
}

UiButton& UiButton::Attach(RectTransform& root, UiFloatIcon& floater, ::Label* label, float hitPadding) {
    UiButton& button = Attach(root, label, hitPadding);
    button.Floater = floater;
    return button;
}

UiButton& UiButton::Attach(RectTransform& root, Image* background, ::Label* label, float hitPadding) {
    UiButton& button = Attach(root, label, hitPadding);
    button.Background = background;
    return button;
}

RectTransform& UiButton::Root() const { return *Object().Get<RectTransform>(); }

// Stores the style even while the button is greyed out, so ApplyStyle can bring it back once the
// button is interactable again.
void UiButton::SetStyle(const UiArt::PillStyle& newStyle, float cornerRadius) {
    style = newStyle;
    radius = cornerRadius;
    hasStyle = true;
    ApplyStyle();
}

void UiButton::ApplyStyle() {
    // A button that never got a style keeps the look its builder gave it, also when it is
    // disabled.
    if (!hasStyle) return;
    const UiArt::PillStyle& shown = interactable ? style : UiArt::Grey;
    if (Jelly)
        Jelly->SetStyle(shown);
    else if (Background)
        Background->SetSprite(UiArt::Pill(Root().Size(), radius, shown));
    if (Label) UiFonts::Apply(*Label, Floater ? UiTheme::FloatLabelLook() : UiTheme::ButtonLook(shown));
    UpdateIconTint();
}

void UiButton::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    // Ends a press in progress, so the body does not stay pushed in on a button that no longer
    // reacts.
    if (!on) Release();
    ApplyStyle();
}

// Also forgets the hover, so after the button is enabled again it shows as hovered only when the
// pointer next enters.
void UiButton::Release() {
    fingers.Cancel();
    hovered = false;
    if (Jelly) {
        Jelly->SetHeld(false);
        Jelly->SetHovered(false);
    }
    if (Floater) Floater->SetPressed(false);
}

void UiButton::SetIcon(UiIcon icon) {
    hasIconTint = false;
    ShowIcon(icon);
}

void UiButton::SetIcon(UiIcon icon, Color tint) {
    hasIconTint = true;
    iconTint = tint;
    ShowIcon(icon);
}

// The kind is stored before UpdateIconTint, which needs it to tell coloured icons from plain ones.
void UiButton::ShowIcon(UiIcon icon) {
    iconKind = icon;
    iconIsArt = false;
    if (!Icon) return;
    Icon->SetEnabled(icon != UiIcon::None);
    UpdateIconTint();
    PlaceIcon(Ui::ShowIcon(*Icon, icon, IconSize));
}

// Subtracts the offset of the visible part, so that part and not the sprite's box is centred. With
// a ContentLift of 5 and a center of (2, -1) the icon goes to (-2, 6).
void UiButton::PlaceIcon(const Ui::IconInk& ink) {
    iconWidth = ink.Width;
    iconCenter = ink.Center;
    centredSize = 0; // makes Update centre icon and label again
    if (!CentreContent) Icon->Rect().SetPosition(Vec2(0, ContentLift) - iconCenter);
}

// A null sprite hides the picture.
void UiButton::SetIconArt(Sprite* art) {
    iconKind = UiIcon::None;
    iconIsArt = true;
    if (!Icon) return;
    Icon->SetEnabled(art != nullptr);
    UpdateIconTint();
    if (CentreContent)
        PlaceIcon(Ui::ShowArt(*Icon, art, IconSize));
    else
        Icon->SetSprite(art); // the code that built the button has already placed the icon
}

void UiButton::UpdateIconTint() {
    if (!Icon) return;
    const UiArt::PillStyle& shown = interactable ? style : UiArt::Grey;
    Color tint = hasIconTint ? iconTint : shown.IsLight() ? UiTheme::PurpleDark : Color::White;
    // Art and coloured icons keep their own colours, so this overrides even a tint given to
    // SetIcon. The disabled dimming comes afterwards and so applies to them too.
    if (iconIsArt || UiIcons::IsColored(iconKind)) tint = Color::White;
    if (!interactable) tint = iconIsArt ? Color(0.8f, 0.8f, 0.85f, 0.75f) : tint * Color(0.95f, 0.95f, 0.97f, 0.85f);
    Icon->SetTint(tint);
}

void UiButton::SetLabel(std::string_view text) {
    if (!Label) return;
    // The label is released from its text key first, so the key no longer competes with the plain
    // text.
    if (LocalizedText* bound = Label->Object().Get<LocalizedText>()) bound->Clear();
    Label->SetText(text);
}

void UiButton::SetLabelKey(std::string_view key, std::vector<LocArg> args) {
    if (Label) LocalizedText::Bind(*Label, key, std::move(args));
}

// Gives how far the body is flattened. A plain button at scale 0.93 gives 0.07, a hovered one can
// be slightly negative, and a floating one gives 0 because its spring is never moved.
float UiButton::Squash() const { return Jelly ? Jelly->Press() * 0.08f : 1 - scale.Value; }

void UiButton::Pop(float strength) {
    // Jelly and floating bodies take a softer, limited value: 5 becomes 1.5, 1 is raised to 0.4
    // and 10 is cut to 2. A plain button adds the full strength to its spring.
    const float gentle = Clamp(0.3f * strength, 0.4f, 2);
    if (Jelly)
        Jelly->Pop(gentle);
    else if (Floater)
        Floater->Pop(gentle);
    else
        scale.Velocity += strength;
}

void UiButton::Click() {
    if (!interactable) return;
    if (Jelly)
        Jelly->Tap(1);
    else if (Floater)
        Floater->Tap();
    else
        scale.Value = 0.9f;
    flash = 1;
    Invoke();
}

// Does not check interactable; Click and the pointer handlers do that before they call it. The
// callback comes last because no member may be touched once it has run.
void UiButton::Invoke() {
    UiFeedback::Tap();
    if (SparkleOnClick) { // on the parent, because claiming a reward may remove the button
        // SparkleOnClick needs a parent rectangle, which is used without a null check. The centre
        // is converted to the parent's space and measured from its middle.
        const RectTransform& root = Root();
        RectTransform& around = *root.ParentRect();
        const Vec2 place = root.Convert(root.LocalRect().Center(), around) - around.LocalRect().Center();
        UiSparkles::Burst(around, place, 6, {1, 0.97f, 0.8f}, std::max(root.Size().x, root.Size().y) / 2);
    }
    // Call a copy: the callback may replace Clicked or destroy the button.
    if (const auto action = Clicked) action();
}

void UiButton::PointerPressed(const PointerEvent& event) {
    if (!interactable || !event.IsPrimary()) return;
    fingers.Press();
    flash = 1;
    if (Jelly)
        Jelly->SetHeld(true);
    else if (Floater)
        Floater->SetPressed(true);
    else
        scale.Velocity -= 2.6f;
    // Invoke must stay the last step here, since its callback may destroy the button.
    if (Trigger == UiButtonTrigger::Press && fingers.Click()) Invoke();
}

void UiButton::PointerReleased(const PointerEvent& event) {
    if (!event.IsPrimary() || !fingers.Release()) return;
    if (Jelly) Jelly->SetHeld(false);
    if (Floater) Floater->SetPressed(false);
}

void UiButton::PointerEntered(const PointerEvent&) {
    hovered = interactable;
    if (Jelly) Jelly->SetHovered(hovered);
}

void UiButton::PointerLeft(const PointerEvent&) {
    hovered = false;
    if (Jelly) Jelly->SetHovered(false);
}

void UiButton::PointerClicked(const PointerEvent& event) {
    // Buttons with the Press trigger have already acted in PointerPressed, so the later click is
    // ignored to avoid a second Invoke.
    if (!interactable || Trigger != UiButtonTrigger::Click || !event.IsPrimary()) return;
    if (fingers.Click()) Invoke();
}

void UiButton::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    // The flash fades from 1 to 0 in about 0.2 seconds.
    flash = std::max(0.0f, flash - 5 * dt);
    const bool pressed = fingers.IsHeld();
    // Right after a press the light is 1 - 0.14 - 0.05 = 0.81. Hovering only offsets a fading
    // flash, as the result is capped at 1.
    const float light =
        std::min(1.0f, 1 - 0.14f * flash - (pressed ? 0.05f : 0.0f) + (hovered && !pressed ? 0.04f : 0.0f));
    if (CentreContent && Icon && Label
        && (Label->Text() != centredText || std::abs(Label->Style().Size - centredSize) > 0.01f))
        CentreGroup();

    if (Jelly) {
        if (Content) {
            Content->SetPosition(Jelly->ContentOffset());
            Content->SetScale(Jelly->ContentScale());
        }
        Jelly->SetTint({light, light, light});
    } else if (!Floater) {
        const float high = scale.Step(pressed ? 0.93f : hovered ? 1.03f : 1, 420, 15, dt);
        // At a height of 0.93 the width is about 0.966.
        Root().SetScale({high * (1 + 0.55f * (1 - high)), high}); // the button widens as it flattens
        contentOffset = UiAnim::Damp(contentOffset, pressed ? -2.0f : 0.0f, 30, dt);
        if (Content) Content->SetPosition({0, contentOffset});
        if (Background) Background->SetTint({light, light, light});
    }
}

// Update calls this only when Icon and Label exist. Text and size are recorded first, so it does
// not run again until one of them changes or PlaceIcon resets the size.
void UiButton::CentreGroup() {
    centredText = Label->Text();
    centredSize = Label->Style().Size;
    const Vec2 size = Root().Size();
    RectTransform& text = Label->Rect();
    // Without a visible icon the label fills the face again, with the same insets that
    // CreateButton uses.
    if (!Icon->IsEnabled() || !Icon->Art()) {
        const float inset = 0.3f * size.y;
        text.SetAnchors({0, 0}, {1, 1});
        text.SetPivot(Vec2(0.5f));
        text.SetOffsets({inset, ContentLift}, {-inset, ContentLift});
        return;
    }
    const auto gap = static_cast<float>(RoundToInt(0.23f * size.y));
    const float room = std::max(20.0f, size.x - 0.6f * size.y - iconWidth - gap);
    // Leave room beside the letters for their outline.
    const float air = std::max(4.0f, 0.1f * centredSize);
    // In a button of 300 by 100 with an icon of 40, the gap is 23 and the room 177. A label of 100
    // at size 36 gets a width of 104, so the group starts at -83.5, with the icon centred at -63.5
    // and the text at 31.5.
    const float width = std::min(std::max(Label->PreferredSize().x + air, 10.0f), room);
    const float left = -(iconWidth + gap + width) / 2;
    const float way =
        iconKind == UiIcon::Forward && Label->Style().RightToLeft ? -1.0f : 1.0f; // in Arabic, forward is to the left
    Icon->Rect().SetAnchor(Vec2(0.5f));
    Icon->Rect().SetScale({way, 1});
    // A mirrored icon has its visible centre on the other side, so the horizontal correction is
    // flipped with it.
    Icon->Rect().SetPosition(Vec2(left + iconWidth / 2, ContentLift) - iconCenter * Vec2(way, 1));
    text.SetAnchor(Vec2(0.5f));
    text.SetPivot(Vec2(0.5f));
    text.SetSizeDelta({width, size.y});
    text.SetPosition({left + iconWidth + gap + width / 2, ContentLift});
}

// Puts everything Update animates back to rest, so the button does not reappear half pressed. The
// root's scale is reset only for plain buttons, because only they change it here.
void UiButton::Disabled() {
    Release();
    flash = contentOffset = 0;
    scale = UiSpring(1);
    if (!Jelly && !Floater) Root().SetScale(1);
    if (Content) {
        Content->SetPosition(Vec2(0.0f));
        Content->SetScale(1);
    }
    if (Background) Background->SetTint(Color::White);
    if (Jelly) Jelly->SetTint(Color::White);
}
