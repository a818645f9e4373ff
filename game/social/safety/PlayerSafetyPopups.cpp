/*
 * Lets the player act on somebody they have met. ActionsButton opens the actions popup, which
 * offers a report and, depending on the current state, blocking or unblocking. A choice closes
 * that popup first and then runs the action, which opens the report popup, asks for confirmation
 * or unblocks at once. The player's data is copied into each handler, because the handlers run
 * long after the caller's object may be gone.
 */
#include "game/social/safety/PlayerSafetyPopups.h"

#include "game/menu/NorbleAvatar.h"
#include "game/online/PlayerSafety.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
// Nothing is blocked until the player confirms. The name is stored along with the ID, so that the
// list of blocked players can show it later.
void AskToBlock(const MetPlayer& player) {
    UiPopups::Confirm("safety.block_title", "safety.block_message", {player.Name}, "safety.block", [player] {
        PlayerSafety::Block(player.PlayerId, player.Name);
        UiToasts::ShowKey("safety.blocked_toast", ToastKind::Success, {player.Name});
    });
}

void Unblock(const MetPlayer& player) {
    PlayerSafety::Unblock(player.PlayerId);
    UiToasts::ShowKey("safety.unblocked_toast", ToastKind::Info, {player.Name});
}
} // namespace

// The height of the place sets the button's diameter. The player is taken by value and moved into
// the handler, which keeps its own copy for later presses.
UiButton& PlayerSafetyPopups::ActionsButton(RectTransform& parent, MetPlayer player, const UiPlace& place) {
    UiButton& button = Ui::CreateIconButton("Safety", parent, UiIcon::Alert, UiArt::Navy, place.Size.y, place);
    button.Clicked = [player = std::move(player)] { OpenActions(player); };
    return button;
}

NorbleAvatar& PlayerSafetyPopups::AddFace(RectTransform& body, const MetPlayer& player, const UiPlace& place) {
    const PublicLook& look = player.Look;
    NorbleAvatar& avatar = NorbleAvatar::Create("Avatar", body, {look.Style, look.Color, false, look.Level}, place);
    // Dressing runs detached, so the avatar is returned without waiting for its outfit.
    avatar.Dress(look.Outfit).Detach();
    return avatar;
}

UiPopup& PlayerSafetyPopups::OpenActions(const MetPlayer& player) {
    // Read once on opening: the hint and the second button both depend on it and therefore agree
    // with each other.
    const bool isBlocked = PlayerSafety::IsBlocked(player.PlayerId);
    UiPopup& popup = UiPopup::Open("PlayerActions", "safety.actions_title", UiArt::CardStyle, {640, 380});
    constexpr float Face = 124, TextStart = 154, TextWidth = 426;
    AddFace(popup.Body(), player, Ui::At(Ui::TopLeft, {12, 0}, Vec2(Face))).Mascot().LookAt({0.6f, 0});
    Label& name =
        Ui::CreateLabel("Name", popup.Body(), player.Name, {UiTheme::PunchLook(), 40, Ui::LeftOnCapitals, 0.6f},
                        Ui::At(Ui::TopLeft, {TextStart, -14}, {TextWidth, 52}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    Ui::CreateLocLabel("Hint", popup.Body(), isBlocked ? "safety.actions_hint_blocked" : "safety.actions_hint",
                       {UiTheme::BodyOnDark(), 22, Ui::LeftFromTop, 0.7f, true},
                       Ui::At(Ui::TopLeft, {TextStart, -70}, {TextWidth, 58}))
        .SetTint(Color::White.WithAlpha(0.85f));

    // Adds one of the two large buttons. The handler captures the popup as a Ref, and the player
    // and the action by copy, since it runs after OpenActions has returned. The popup is closed
    // before the action, which may open another one.
    const auto add = [&](const char* object, const UiButtonFace& face, float x, void (*act)(const MetPlayer&)) {
        constexpr float Width = 270;
        Ui::CreateButton(
            object, popup.Body(), face,
            {.Anchor = Ui::Bottom, .Position = {x, 54}, .Size = Ui::ButtonArea(UiButtonSize::Large, Width)})
            .Clicked = [popup = Ref(popup), player, act] {
            if (!popup || popup->IsClosing()) return; // another finger has already pressed a button
            popup->Close();
            act(player);
        };
    };
    // Half the distance between the buttons' centres: 2 * 143 - 270 leaves a gap of 16.
    constexpr float Aside = 143;
    // The lambda drops the popup that OpenReport returns, because an action must return nothing.
    add("Report", {"safety.report", UiArt::Orange, UiIcon::Alert}, -Aside,
        [](const MetPlayer& one) { OpenReport(one); });
    if (isBlocked)
        add("Block", {"safety.unblock", UiArt::Teal, UiIcon::Check}, Aside, &::Unblock);
    else
        add("Block", {"safety.block", UiArt::Red, UiIcon::Lock}, Aside, &AskToBlock);
    return popup;
}
