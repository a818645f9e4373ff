/*
 * Builds the rows of player lists: a shared frame with plate and creature, and on top of it the
 * full row for a friend or a request. Create picks the widgets by the row's state and places them
 * from the right edge inwards. What the buttons do is up to the caller's two callbacks; the row
 * keeps the buttons that trigger them, so that SetAsking can lock them during a request.
 * CreateFrame and the presence functions don't need a row object and can serve other lists.
 */
#include "game/social/friends/FriendRowView.h"

#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/UiTickers.h"
#include "game/online/FriendRow.h"
#include "game/online/PlayerSafety.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>

namespace {
constexpr Vec2 Size{800, 104};
constexpr float AvatarDiameter = 72, ButtonDiameter = 54, SafetyDiameter = 50;
constexpr float ButtonsEnd = 72; // layout units from the face's right edge to the widgets left of the round button

// A request outranks presence: a player who is online but hasn't been accepted yet gets the
// request's colour. StateKey tests the states in the same order, which keeps dot and text in
// agreement.
Color StateColor(const FriendRow& row) {
    if (row.State == FriendState::IncomingRequest) return {0.55f, 0.85f, 1};
    if (row.State == FriendState::OutgoingRequest) return {1, 0.75f, 0.25f};
    return FriendRowView::PresenceColor(row.IsOnline(), row.InMatch());
}

std::string_view StateKey(const FriendRow& row) {
    if (row.State == FriendState::IncomingRequest) return "friends.state.incoming";
    if (row.State == FriendState::OutgoingRequest) return "friends.state.pending";
    return FriendRowView::PresenceKey(row.IsOnline(), row.InMatch());
}
} // namespace

// A match outranks the online flag, which isn't even read when inMatch is true. PresenceKey
// follows the same order.
Color FriendRowView::PresenceColor(bool isOnline, bool inMatch) {
    if (inMatch) return {1, 0.6f, 0.3f};
    return isOnline ? Color(0.5f, 1, 0.45f) : Color(0.6f, 0.6f, 0.7f);
}

std::string_view FriendRowView::PresenceKey(bool isOnline, bool inMatch) {
    if (inMatch) return "friends.state.in_match";
    return isOnline ? "friends.state.online" : "friends.state.offline";
}

// Adds no FriendRowView, so rows made from the frame alone aren't found by code that collects
// those views. Root is the rect to place in a list.
FriendRowView::Frame FriendRowView::CreateFrame(RectTransform& parent, bool standsOut, const NorbleFigure& figure) {
    RectTransform& root = Ui::CreateRect("Row", parent, {.Anchor = Ui::Top, .Size = Size});
    RectTransform& plate = Ui::CreatePanel("Bg", root, standsOut ? UiArt::Blue : UiArt::Glass, {.Size = Size}).Root;
    RectTransform& face = Ui::Face(plate);
    NorbleAvatar& avatar = NorbleAvatar::Create(
        "Avatar", face, figure, {.Anchor = Ui::Left, .Position = {50, 0}, .Size = Vec2(AvatarDiameter)});
    return {root, face, avatar};
}

void FriendRowView::AddState(RectTransform& face, const FriendRow& row) {
    constexpr float Dot = 14, X = Frame::TextStart;
    Image& dot = Ui::CreateImage("Dot", face, UiArt::SolidPill(Vec2(Dot), Dot / 2), StateColor(row),
                                 {.Anchor = Ui::Left, .Position = {X + 8, -20}, .Size = Vec2(Dot)});
    // The dot pulses only for friends who are online and free; a match or an open request leaves
    // it still.
    if (row.State == FriendState::Friend && row.IsOnline() && !row.InMatch()) dot.Object().Add<UiPulse>();
    Ui::CreateLocLabel("State", face, StateKey(row), {UiTheme::BodyOnDark(), 21, Ui::LeftOfCenter, 0.7f},
                       Ui::At(Ui::Left, {X + 24, -20}, {300, 30}))
        .SetTint(Color::White.WithAlpha(0.85f));
}

// `accept` is used only by incoming requests. `remove` serves every state, since the round red
// button stands for removing a friend, declining a request or dropping a pending one.
FriendRowView& FriendRowView::Create(RectTransform& parent, const FriendRow& row, std::function<void()> accept,
                                     std::function<void()> remove) {
    const bool isFriend = row.State == FriendState::Friend, asks = row.State == FriendState::IncomingRequest;
    const auto [root, face, avatar] = CreateFrame(parent, asks, {row.Style, row.Color, false, row.Level});
    FriendRowView& view = root.Object().Add<FriendRowView>();
    view.PlayerId = row.PlayerId;
    avatar.Dress(row.Outfit).Detach();
    if (isFriend && row.IsOnline()) avatar.Mascot().Happy(0.6f);
    // Friends get a wider name because their level chip takes 148 units on the right, where the
    // other states use 170 or 230.
    Label& name = Ui::CreateLabel("Name", face, row.Name, {UiTheme::PillLook(), 31, Ui::LeftOnCapitals, 0.6f},
                                  Ui::At(Ui::Left, {Frame::TextStart, 16}, {isFriend ? 385.0f : 300.0f, 40}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    view.AddState(face, row);

    // Moves `remove` into the button, so it may run only once per row. Each branch below calls it
    // exactly once.
    const auto addRound = [&](const char* object) {
        UiButton& button = Ui::CreateIconButton(object, face, UiIcon::Close, UiArt::Red, ButtonDiameter,
                                                {.Anchor = Ui::Right, .Position = {-34, 0}});
        button.Clicked = std::move(remove);
        view.Buttons.emplace_back(button);
    };
    // The widget beside the round button has the same place in every state, 72 units from the
    // right edge; only its size differs, and `sized` fills that in.
    const UiPlace before = Ui::At(Ui::Right, {-ButtonsEnd, 0});
    const auto sized = [&before](Vec2 size) {
        UiPlace place = before;
        place.Size = size;
        return place;
    };
    // Width used so far, counted from the right edge. For an incoming request it grows to 72 + 170
    // = 242, which puts the safety button at -242 - 34 = -276.
    float taken = ButtonsEnd;
    if (isFriend) {
        const MenuUi::ChipParts level =
            MenuUi::Chip("Level", face, {UiIcon::None, {}, UiArt::Dark, 21}, sized({136, 40}));
        // A level below 1 is shown as 1.
        LocalizedText::Bind(level.Text, "profile.level", {std::max(row.Level, 1)});
        level.Text.Rect().SetOffsets({26, 1}, {-12, 1});
        Image& star = Ui::CreateImage("Star", level.Root, UiArt::Star(), Color::White,
                                      {.Anchor = Ui::Left, .Position = {4, 2}, .Size = Vec2(34)});
        star.SetKeepsAspect(true);
        star.Object().Add<UiOverhang>();
        addRound("Remove");
        // The chip is 136 wide; the other 12 units make room for the star, which reaches beyond
        // its left edge.
        taken += 148;
    } else if (asks) {
        UiButton& yes = Ui::CreateButton("Accept", face, {"friends.accept", UiArt::Green, UiIcon::Check},
                                         sized({170, UiTheme::ButtonHeight(UiButtonSize::Small)}));
        yes.Clicked = std::move(accept);
        view.Buttons.emplace_back(yes);
        addRound("Decline");
        taken += 170;
    } else {
        Ui::CreateLabel("Code", face, row.Code(), {UiTheme::BodyOnDark(), 19, {TextAlign::Right, TextAnchor::Middle}},
                        sized({230, 30}))
            .SetTint(Color::White.WithAlpha(0.6f));
        addRound("Remove");
        taken += 230;
    }
    // Bots get no safety button, nor do players on whom PlayerSafety allows no action. The button
    // isn't added to Buttons, so SetAsking leaves it usable while a request runs.
    if (!row.IsBot && PlayerSafety::CanActOn(row.PlayerId))
        PlayerSafetyPopups::ActionsButton(
            face, {row.PlayerId, row.Name, "friends", {row.Style, row.Color, row.Level, row.Outfit}},
            {.Anchor = Ui::Right, .Position = {-taken - 34, 0}, .Size = Vec2(SafetyDiameter)});
    return view;
}

void FriendRowView::SetAsking(bool on) {
    for (const Ref<UiButton>& button : Buttons) button->SetInteractable(!on);
}
