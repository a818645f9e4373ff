/*
 * Builds the popup in which the host changes a seat, and carries out the choice. Open checks the
 * seat, fills the component's fields and calls Build, which adds a tile per choice and the button
 * that toggles `all`; Refresh brings the controls in line with that flag. A tap on a tile closes
 * the popup, then starts ApplyAsync or calls the invite callback. ApplyAsync is static and takes
 * copies, so it doesn't depend on the menu while it runs.
 */
#include "game/rooms/SeatMenu.h"

#include "game/menu/MenuUi.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
struct SeatChoice {
    std::string_view State; // new state of the seat; empty for the choice to invite a player
    const char *NameKey, *HintKey;
    UiIcon Icon;
    const UiArt::PillStyle& Style;
};
const SeatChoice Choices[] = {
    {LobbySeat::Open, "room.seat_open", "room.seat_open_hint", UiIcon::Plus, UiArt::Green},
    {LobbySeat::Bot, "room.seat_bot", "room.seat_bot_hint", UiIcon::Norble, UiArt::Teal},
    {LobbySeat::Locked, "room.seat_locked", "room.seat_locked_hint", UiIcon::Lock, UiArt::Blue},
    {{}, "room.invite", "room.seat_invite_hint", UiIcon::Mail, UiArt::Purple}};
constexpr Vec2 TileSize{182, 206};
// Distance between the centres of neighbouring tiles; with tiles 182 wide, it leaves a gap of 12.
constexpr float TileApart = 194;

UiPlace FromFoot(float height, Vec2 size) { return Ui::At(Ui::Bottom, {0, height}, size); }
} // namespace

UiPopup* SeatMenu::Open(int seat, std::function<void()> invite) {
    const LobbySeat* held = RoomSession::InRoom() ? RoomSession::Current()->Seat(seat) : nullptr;
    if (!held || held->State == LobbySeat::Member) return nullptr;
    UiPopup& popup = UiPopup::Open("SeatMenu", {}, UiArt::CardStyle, {860, 484});
    SeatMenu& menu = popup.Object().Add<SeatMenu>();
    // The fields are set before Build, which reads the seat number.
    menu.seat = seat;
    menu.invite = std::move(invite);
    menu.popup = popup;
    menu.Build(popup.Body());
    // Only the loss of the host role is handled here. A change to the seat doesn't redraw the open
    // menu, so the tick keeps showing the state from when it was opened.
    RoomSession::Changed.Add(&menu, [&popup] {
        if (!RoomSession::IsHost()) popup.Close(); // close the menu: the player no longer hosts a room
    });
    return &popup;
}

void SeatMenu::Build(RectTransform& body) {
    // Open has just checked that the room and the seat exist, so neither is tested again.
    const std::string state = RoomSession::Current()->Seat(seat)->State;
    Label& title = Ui::CreateLabel("Title", body, {}, {UiTheme::PunchLook(), 44, Ui::OnCapitals, 0.6f},
                                   Ui::AtTopEdge({0, -32}, {640, 56}));
    LocalizedText::Bind(title, "room.seat_title", {seat + 1}); // players see seat numbers starting at 1
    Ui::CreateLocLabel("Hint", body, state == LobbySeat::Invited ? "room.seat_menu_invited" : "room.seat_menu_hint",
                       {UiTheme::BodyOnDark(), 22, Ui::Centered, 0.7f}, Ui::AtTopEdge({0, -82}, {740, 32}))
        .SetTint(Color::White.WithAlpha(0.88f));
    for (int index = 0; index < static_cast<int>(std::size(Choices)); ++index)
        AddTile(body, index, Choices[index].State == state);
    allButton = Ui::CreateButton("All", body, {{}, UiArt::Glass, UiIcon::Checklist}, FromFoot(14, {460, 58}));
    allButton->Clicked = [this] {
        all = !all;
        Refresh();
    };
    // Must come last: Refresh uses both allButton and the invite tile that AddTile stores.
    Refresh();
}

void SeatMenu::AddTile(RectTransform& body, int index, bool isCurrent) {
    const SeatChoice& choice = Choices[index];
    // Centres four tiles around 0: indices 0 to 3 give -291, -97, 97 and 291. The 1.5 has to
    // change with the number of choices.
    const float x = TileApart * (static_cast<float>(index) - 1.5f);
    UiButton& tile =
        Ui::CreateButton(fmt::format("Seat_{}", index), body, {{}, isCurrent ? choice.Style : UiArt::Glass},
                         Ui::At(Ui::Top, {x, -110}, TileSize));
    tile.Jelly->SetShape(KitShape::Bean);
    const float foot = tile.Jelly->LipUnits();
    Image& bubble = Ui::CreateDisc("Bubble", *tile.Content, isCurrent ? UiArt::White : choice.Style,
                                   Ui::AtTopEdge({0, -64}, Vec2(84)));
    // The current tile has a white bubble, on which a white icon would vanish, so the icon takes
    // the style's colour. The Norble icon is exempt and keeps its white tint.
    Ui::CreateIcon("Icon", bubble.Rect(), choice.Icon, {.Position = {0, 4}, .Size = Vec2(38)},
                   isCurrent && choice.Icon != UiIcon::Norble ? choice.Style.Bottom : Color::White);
    Ui::CreateLocLabel("Name", *tile.Content, choice.NameKey, {UiTheme::PillLook(), 27, Ui::OnCapitals, 0.6f},
                       FromFoot(foot + 44, {TileSize.x - 20, 34}));
    Ui::CreateLocLabel("Sub", *tile.Content, choice.HintKey, {UiTheme::BodyOnDark(), 17, Ui::Centered, 0.6f, true},
                       FromFoot(foot + 8, {TileSize.x - 26, 38}));
    if (isCurrent) {
        Image& check = Ui::CreateDisc("Check", *tile.Content, UiArt::Green,
                                      {.Anchor = Ui::TopRight, .Position = {-16, -16}, .Size = Vec2(42)});
        Ui::CreateIcon("Icon", check.Rect(), UiIcon::Check, {.Position = {0, 2}, .Size = Vec2(18)});
        check.Object().Add<UiOverhang>();
    }
    if (choice.State.empty()) inviteTile = tile;
    tile.Clicked = [this, state = std::string(choice.State)] {
        if (popup->IsClosing()) return; // ignore a second tap while the menu closes
        popup->Close();
        // An empty state marks the invite choice. If Open was given no callback, that tap only
        // closes the menu.
        if (!state.empty())
            ApplyAsync(seat, state, all).Detach();
        else if (invite)
            invite();
    };
}

void SeatMenu::Refresh() {
    constexpr float Round = 29;
    allButton->SetStyle(all ? UiArt::Orange : UiArt::Glass, Round);
    allButton->SetLabelKey(all ? "room.seat_all_on" : "room.seat_all_off");
    // An invitation is for one seat, so it can't be combined with `all`.
    inviteTile->SetInteractable(!all);
}

Task<> SeatMenu::ApplyAsync(int seat, std::string state, bool all) {
    if (!RoomSession::InRoom()) co_return;
    if (!all) {
        co_await RoomSession::SetSeatAsync(seat, state);
        co_return;
    }
    // The indices are collected before the first co_await, because the room and its seats may
    // change while a request runs. With the seats host, open, invited, bot and locked, locking all
    // picks places 1 and 3. The tapped seat gets no special treatment.
    std::vector<int> wanted;
    const std::vector<LobbySeat>& seats = RoomSession::Current()->Seats;
    for (std::size_t place = 1; place < seats.size(); ++place) // skip the first seat: it is the host's
        if (seats[place].State != LobbySeat::Member && seats[place].State != LobbySeat::Invited
            && seats[place].State != state)
            wanted.push_back(seats[place].Index);
    const std::string code = RoomSession::Code();
    // Requests run one after another. The room code is compared before each, so the rest are
    // dropped once the player is no longer in the same room.
    for (const int index : wanted)
        if (RoomSession::Code() == code) co_await RoomSession::SetSeatAsync(index, state);
}
