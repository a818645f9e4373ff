/*
 * Shows dialogs and keeps the open ones on a stack. Open builds the backdrop and card on the popup
 * layer, pushes the popup and raises StackChanged; Update then animates it from its own clocks.
 * Close only starts the way out: the popup leaves the stack at once, while ShowClosing fades it,
 * calls Closed and destroys the object. Content is added after Open, as Alert and Confirm do.
 */
#include "game/ui/UiPopup.h"

#include "engine/base/Statics.h"
#include "engine/ui/CanvasGroup.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

Event<> UiPopups::StackChanged;

namespace {
constexpr float CardRise = -14, RibbonHeight = 6; // offsets from the screen's centre and the card's top
constexpr float Margin = 28, MarginWithTitle = 71.44f, MessageMargin = 16;
constexpr float DeafSeconds = 0.25f; // ignores taps right after opening: they were meant for what lay below
constexpr float CardFade = 0.12f, BackdropFade = 0.22f, ClosingSeconds = 0.18f;

// Plain pointers that own nothing. Close and Destroyed both remove the popup, so none stays behind
// after its object is gone.
std::vector<UiPopup*> stack;
const Statics::Entry reset{&UiPopups::ResetStatics};

void Unregister(UiPopup& popup) {
    // Closing and later destroying a popup both come here; the second call erases nothing, so
    // StackChanged is raised once.
    if (std::erase(stack, &popup) > 0) UiPopups::StackChanged();
}
} // namespace

UiPopup& UiPopup::Open(std::string name, std::string_view titleKey, const UiArt::PillStyle& style, Vec2 size,
                       float footerHeight) {
    RectTransform& root = RectTransform::Create(std::move(name), UiRoot::PopupLayer());
    Ui::Stretch(root);
    UiPopup& popup = root.Object().Add<UiPopup>();
    Sfx::Play(SfxId::PopupOpen);
    CrashReporter::Breadcrumb("popup:" + root.Object().Name());
    // The backdrop sits on the popup's own object. It keeps taps from what lies below, and
    // PointerClicked recognises it by that object.
    popup.backdrop = root.Object().Add<Image>();
    popup.backdrop->SetTint(Color::Clear);
    popup.backdrop->SetCatchesPointers(true);
    UiCoverScreen::Add(root);
    popup.BuildCard(titleKey, style, size, footerHeight);
    // The same values as at the start of ShowOpening, so the card does not flash at full size
    // before the first Update.
    popup.card->SetScale(0.6f);
    popup.cardGroup->SetAlpha(0);
    // Pushed only when the card is complete, so listeners of StackChanged can use Top() fully.
    stack.push_back(&popup);
    UiPopups::StackChanged();
    return popup;
}

UiPopup& UiPopup::Open(std::string name, std::string_view titleKey) {
    return Open(std::move(name), titleKey, UiArt::CardStyle);
}

void UiPopup::BuildCard(std::string_view titleKey, const UiArt::PillStyle& style, Vec2 size, float footerHeight) {
    const auto panel =
        Ui::CreatePanel("Card", *Object().Get<RectTransform>(), style, {.Position = {0, CardRise}, .Size = size});
    panel.Art.SetCatchesPointers(true); // taps on the card must not reach the backdrop
    card = panel.Root;
    cardGroup = card->Object().Add<CanvasGroup>();
    // Weighs the colour parts by perceived brightness. White gives 1 and is light; (1, 0.9, 0.5)
    // gives about 0.88 and counts as dark. AddMessage picks its text look by this.
    isLightCard = 0.299f * style.Top.R + 0.587f * style.Top.G + 0.114f * style.Top.B > 0.9f;

    body = Ui::CreateRect("Body", *card, {});
    Ui::Stretch(*body);
    // The body ends above the footer and below the ribbon: a footer of 90 leaves 118 units free at
    // the bottom.
    body->SetOffsets({Margin, Margin + footerHeight}, {-Margin, titleKey.empty() ? -Margin : -MarginWithTitle});
    footer = Ui::CreateRect(
        "Footer", *card,
        {.Anchor = {0.5f, 0}, .Pivot = {0.5f, 0}, .Position = {0, 21}, .Size = {size.x - 2 * Margin, footerHeight}});
    footer->Object().SetActive(footerHeight > 0);

    if (!titleKey.empty()) {
        // The width is 72% of the card, up to 540: a card of 620 gets 446.4. The red part of the
        // style's top colour alone decides between a gold and a purple ribbon.
        const Ui::Ribbon made = Ui::CreateRibbon(
            "Ribbon", *card, titleKey, style.Top.R < 0.8f ? UiArt::Gold : UiArt::Purple,
            {.Anchor = {0.5f, 1}, .Position = {0, RibbonHeight}, .Size = {std::min(0.72f * size.x, 540.0f), 96}}, 52);
        ribbon = made.Root;
        title = made.Title;
    }
    closeButton =
        Ui::CreateIconButton("Close", *card, UiIcon::Close, UiArt::Red, 64, {.Anchor = {1, 1}, .Position = {-10, -10}});
    closeButton->Object().Add<UiOverhang>();
    closeButton->Clicked = [popup = Ref(*this)] {
        if (popup) popup->Close();
    };
}

Label& UiPopup::AddMessage(std::string_view key, std::vector<LocArg> args) {
    Label& message = Ui::CreateFillLabel("Message", *body, {},
                                         {.Look = isLightCard ? UiTheme::BodyOnLight() : UiTheme::BodyOnDark(),
                                          .Size = 26,
                                          .Lies = Ui::Centered,
                                          .Least = 0.65f,
                                          .Wraps = true});
    message.Rect().SetOffsets({MessageMargin, 0}, {-MessageMargin, 0});
    LocalizedText::Bind(message, key, std::move(args));
    return message;
}

// Lays the buttons out in one centred row. The popup needs a footer height above 0, or the footer
// that holds them stays inactive.
std::vector<UiButton*> UiPopup::AddFooterButtons(const std::vector<FooterButton>& buttons) {
    constexpr float Gap = UiTheme::Gap, WidestSlot = 300;
    std::vector<UiButton*> made;
    const auto count = static_cast<float>(buttons.size());
    // Buttons share the width left between the gaps, but none gets a slot wider than 300. Two such
    // slots with a gap of 20 would make a row of 620, with centres at -160 and 160.
    const float slot = std::min((footer->Size().x - Gap * (count - 1)) / count, WidestSlot);
    const float row = Gap * (count - 1) + slot * count;
    for (const FooterButton& wanted : buttons) {
        const auto index = static_cast<float>(made.size());
        UiButton& button = Ui::CreateButton("Button" + std::to_string(made.size()), *footer,
                                            {wanted.LabelKey, wanted.Style, wanted.Icon},
                                            {.Position = {Gap * index + slot * (index + 0.5f) - row / 2, 0},
                                             .Size = Ui::ButtonArea(UiButtonSize::Medium, slot)});
        button.Clicked = [popup = Ref(*this), action = wanted.Action, closes = wanted.CloseAfter] {
            if (!popup || popup->IsClosing()) return; // ignore a second finger on another button
            if (action) action();
            // Checks the popup again, because the action may have destroyed it.
            if (closes && popup) popup->Close();
        };
        made.push_back(&button);
    }
    return made;
}

void UiPopup::Close() {
    // Further calls do nothing, so the fade does not restart and the sound plays once.
    if (std::exchange(closing, true)) return;
    closeTime = 0;
    // The card goes deaf while it fades, but the backdrop still catches taps until the object is
    // destroyed.
    cardGroup->SetCatchesPointers(false);
    Sfx::Play(SfxId::PopupClose);
    // Top and AnyOpen no longer count the popup from here on, although it is still visible.
    Unregister(*this);
}

// Covers popups that are destroyed without Close.
void UiPopup::Destroyed() { Unregister(*this); }

void UiPopup::PointerClicked(const PointerEvent& event) {
    const bool isBare = event.Pressed == &Object(); // clicks on the card bubble up to the popup
    if (isBare && Dismissable && time > DeafSeconds) Close();
}

// Only one clock runs at a time. Once closing begins, the opening time stands still, and
// ShowClosing uses it to know how far the popup had faded in.
void UiPopup::Update() {
    (closing ? closeTime : time) += UiFx::FrameTime(0.1f);
    if (closing)
        ShowClosing();
    else
        ShowOpening();
}

void UiPopup::ShowOpening() {
    card->SetScale(0.6f + 0.4f * UiAnim::EaseOutBack(time / 0.42f, 2.2f));
    cardGroup->SetAlpha(Clamp01(time / CardFade));
    backdrop->SetTint(UiTheme::Backdrop.WithAlpha(UiTheme::Backdrop.A * Clamp01(time / BackdropFade)));
    if (ribbon) {
        // The ribbon starts 56 units above its place and drops onto the card, from 0.08 to 0.48
        // seconds.
        ribbon->SetPosition({0, RibbonHeight + 56 * (1 - UiAnim::EaseOutBounce((time - 0.08f) / 0.4f))});
        // The sway grows from 0.5 to 1.5 seconds after opening, so it does not start with a jerk.
        const float sway = UiFx::IdleAllowed() ? 0.6f * Clamp01(time - 0.5f) : 0; // degrees
        ribbon->SetRotation(sway * std::sin(1.4f * time));
    }
    // The button has grown fully by 0.48 seconds; after the first second its scale is left alone.
    if (closeButton && closeButton->Content && time < 1)
        closeButton->Root().SetScale(UiAnim::EaseOutBack((time - 0.18f) / 0.3f, 2.6f));
}

void UiPopup::ShowClosing() {
    // A popup that closes while still fading in fades out from there instead of flashing up.
    const float gone = Clamp01(closeTime / ClosingSeconds);
    card->SetScale(1 - 0.18f * gone * gone * gone);
    // A popup closed after 0.06 seconds was at half opacity, so it fades from 0.5 to 0.
    cardGroup->SetAlpha((1 - gone) * Clamp01(time / CardFade));
    backdrop->SetTint(UiTheme::Backdrop.WithAlpha(UiTheme::Backdrop.A * (1 - gone) * Clamp01(time / BackdropFade)));
    if (gone < 1) return;
    // Runs before the object is destroyed, so the callback can still use the popup. The copy keeps
    // the function alive if the callback replaces Closed.
    if (const auto closed = Closed) closed();
    Object().Destroy();
}

bool UiPopups::AnyOpen() { return !stack.empty(); }
UiPopup* UiPopups::Top() { return stack.empty() ? nullptr : stack.back(); }

// Looks at the top popup only: one that is not Dismissable also shields those beneath it.
bool UiPopups::CloseTop() {
    UiPopup* top = Top();
    if (!top || !top->Dismissable) return false;
    top->Close();
    return true;
}

void UiPopups::CloseAll() {
    const std::vector<UiPopup*> open = stack; // a copy, because closing a popup removes it from the stack
    // Goes from the top down and ignores Dismissable. Listeners of StackChanged may remove other
    // popups meanwhile, so each pointer is looked up in the stack before use. Popups opened during
    // the loop are not in the copy and stay open.
    for (auto popup = open.rbegin(); popup != open.rend(); ++popup)
        if (std::ranges::find(stack, *popup) != stack.end()) (*popup)->Close();
}

// onOk runs only from the button. Code that must run however the popup ends belongs in Closed.
UiPopup& UiPopups::Alert(std::string_view titleKey, std::string_view messageKey, std::function<void()> onOk) {
    UiPopup& popup = UiPopup::Open("Alert", titleKey, UiArt::Paper, {620, 360}, 90);
    popup.AddMessage(messageKey);
    popup.AddFooterButtons({{"common.ok", UiArt::Green, std::move(onOk)}});
    return popup;
}

// Likewise, onCancel runs only from the cancel button, not after the close button, a tap outside
// or the back key.
UiPopup& UiPopups::Confirm(std::string_view titleKey, std::string_view messageKey, std::vector<LocArg> messageArgs,
                           std::string_view confirmKey, std::function<void()> onConfirm,
                           std::function<void()> onCancel) {
    UiPopup& popup = UiPopup::Open("Confirm", titleKey, UiArt::Paper, {680, 380}, 90);
    popup.AddMessage(messageKey, std::move(messageArgs));
    popup.AddFooterButtons({{"common.cancel", UiArt::White, std::move(onCancel)},
                            {std::string(confirmKey), UiArt::Green, std::move(onConfirm), true, UiIcon::Check}});
    return popup;
}

// Forgets the popups without closing them, so neither Closed nor StackChanged is called.
void UiPopups::ResetStatics() {
    stack.clear();
    StackChanged.Clear();
}
