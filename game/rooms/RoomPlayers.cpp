/*
 * Shows who sits in the room, which action the player can take next and what the room is waiting
 * for. Create builds the fixed parts, and each change of the session leads to Refresh, which reads
 * the members once and hands the same list to the seats and the hint. The seat cards are created
 * on demand inside the grid, while the action buttons all exist from the start and are only shown
 * or hidden. Texts that can change without a session event are bound as live text.
 */
#include "game/rooms/RoomPlayers.h"

#include "game/menu/MenuUi.h"
#include "game/menu/UiTickers.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/SeatCard.h"
#include "game/rooms/WaitingDots.h"
#include "game/ui/UiButton.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr int Columns = 4, MostSlots = 8;
constexpr float Gap = 14;

// Fills the grid row by row, with each row centred. Slot 5 is in column 1 of row 1, so it lies
// half a step left of the middle and one step down.
UiPlace SlotPlace(std::size_t slot) {
    const auto column = static_cast<float>(slot % Columns), row = static_cast<float>(slot / Columns);
    constexpr Vec2 Step = SeatCard::Size + Gap;
    return Ui::At(Ui::Top, {(column - (Columns - 1) / 2.0f) * Step.x, -row * Step.y}, SeatCard::Size);
}

std::string StartingText() {
    if (RoomSession::MissedStart()) return Loc::Get("room.in_progress");
    return Loc::Get("room.starting_short") + WaitingDots::Text();
}

// The order of the checks matters: a missed start overrides the rest, and the network role is only
// looked at once the match has started on the network.
std::string StartingHint() {
    if (RoomSession::MissedStart()) return Loc::Get("room.status_next_game");
    if (!RoomSession::StartedOnNetwork()) return Loc::Get("room.status_here");
    if (NetSession::IsHost()) {
        const int present = static_cast<int>(NetSession::Peers().size()),
                  wanted = static_cast<int>(RoomSession::Members().size());
        // The total is at least 1, even if the member list is empty.
        return Loc::Format("room.connected_count", {present, std::max(1, wanted)});
    }
    // Neither host nor client yet, so the connection is still being made.
    if (!NetSession::IsClient()) return Loc::Get("room.status_connecting");
    return Loc::Get(RoomSession::PlayedOnServer ? "room.status_waiting_players" : "room.status_waiting_host");
}
} // namespace

RoomPlayers& RoomPlayers::Create(RectTransform& room) {
    RectTransform& card = MenuUi::Panel("Members", room, UiArt::CardStyle, Ui::At(Ui::Right, {0, 0}, {990, 700}));
    RoomPlayers& players = card.Object().Add<RoomPlayers>();
    players.BuildHead(card);
    players.grid = Ui::CreateRect("Grid", card, Ui::At(Ui::Top, {0, -94}, {914, 442}));
    players.BuildFoot(card);
    RoomSession::Changed.Add(&players, [&players] { players.Refresh(); });
    // Comes after the grid and the foot are built, because it creates seat cards in the grid and
    // updates the buttons.
    players.Refresh();
    return players;
}

void RoomPlayers::BuildHead(RectTransform& card) {
    const auto left = [](float x, Vec2 size) {
        return UiPlace{.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {x, -56}, .Size = size};
    };
    count = MenuUi::Chip("Count", card, {UiIcon::Users, {}, UiArt::Dark, 26}, left(36, {170, 52})).Text;
    const MenuUi::ChipParts chip =
        MenuUi::Chip("Bots", card, {UiIcon::Norble, {}, UiArt::Teal, 22}, left(218, {150, 52}));
    bots = chip.Root;
    botCount = chip.Text;
    Ui::CreateLocLabel("Title", card, "room.players_title", {UiTheme::HeadingOnCard(), 32, Ui::OnCapitals, 0.6f},
                       {.Anchor = Ui::Top, .Position = {40, -56}, .Size = {300, 44}});
    invite = Ui::CreateButton("Invite", card, {"room.invite", UiArt::Purple, UiIcon::Mail},
                              {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-34, -56}, .Size = {230, 64}});
    invite->Clicked = [] { CustomRoomPage::OpenInvite(-1); };
}

void RoomPlayers::BuildFoot(RectTransform& card) {
    // All four buttons share this place, so ShowAction must keep exactly one of them visible.
    const UiPlace place = Ui::At(Ui::Bottom, {0, 36}, Ui::ButtonArea(UiButtonSize::Large, 420));
    ready = Ui::CreateButton("Ready", card, {"room.ready", UiArt::Green, UiIcon::Check}, place);
    ready->Clicked = [] { RoomSession::SetReadyAsync(true).Detach(); };
    waiting = Ui::CreateButton("Waiting", card, {"room.wait_host", UiArt::Navy, UiIcon::Hourglass}, place);
    // Despite its waiting text this button acts: a tap takes back the player's readiness.
    waiting->Clicked = [] { RoomSession::SetReadyAsync(false).Detach(); };
    start = Ui::CreateButton("Start", card, {"room.start", UiArt::Gold, UiIcon::Play}, place);
    start->Clicked = [] { RoomSession::StartAsync().Detach(); };
    // Gets no click handler; it only displays the progress of the start.
    starting = Ui::CreateButton("Starting", card, {{}, UiArt::Gold, UiIcon::Hourglass}, place);
    starting->Label->Restyle([](TextStyle& style) { style.Markup = true; });
    MenuUi::LiveText(*starting->Label, StartingText);
    hint = Ui::CreateLabel("Hint", card, {}, {UiTheme::BodyOnDark(), 22, Ui::Centered, 0.7f},
                           {.Anchor = Ui::Bottom, .Position = {0, 134}, .Size = {910, 32}});
    hint->SetTint(Color::White.WithAlpha(0.88f));
}

int RoomPlayers::Capacity() {
    const LobbyInfo* room = RoomSession::Current();
    if (!room) return 0;
    if (!room->HasSeats()) return room->MaxPlayers;
    // Counts the seats that a person has or could take. With three members, one open seat and two
    // bots, the capacity is 4. Seats in other states don't count.
    return static_cast<int>(std::ranges::count_if(room->Seats, [](const LobbySeat& seat) {
        return seat.State == LobbySeat::Member || seat.State == LobbySeat::Open || seat.State == LobbySeat::Invited;
    }));
}

void RoomPlayers::ShowCount(Label& label, int present, int capacity) {
    // The second number is at least the first, so five players with a capacity of 4 appear as 5/5
    // and not as 5/4.
    LocalizedText::Bind(label, [present, most = std::max(capacity, present)] {
        return fmt::format("{}/{}", Loc::Culture().Show(present), Loc::Culture().Show(most));
    });
}

void RoomPlayers::Refresh() {
    if (!RoomSession::InRoom()) return seats.Keep(0); // remove all seats, so that the next room starts without old ones
    // From here on a current room is required, as ShowSeats dereferences it.
    const std::vector<RoomMember> members = RoomSession::Members();
    const int present = static_cast<int>(members.size());
    ShowCount(*count, present, Capacity());
    bots->Object().SetActive(RoomSession::BotSeats() > 0 && RoomSession::HasSeats());
    LocalizedText::Bind(*botCount, "room.bots_count", {RoomSession::BotSeats()});
    invite->SetVisible(CustomRoomPage::CanManage() && RoomSession::HasSeats());
    ShowSeats(members);
    ShowAction();
    ShowHint(members);
}

void RoomPlayers::ShowSeats(const std::vector<RoomMember>& members) {
    const LobbyInfo& room = *RoomSession::Current();
    // A room with seats shows one slot per seat, up to eight. Without seats, the slots follow the
    // player limit, kept between 2 and 8.
    const std::size_t slots = room.HasSeats() ? std::min<std::size_t>(room.Seats.size(), MostSlots)
                                              : static_cast<std::size_t>(std::clamp(room.MaxPlayers, 2, MostSlots));
    for (std::size_t slot = 0; slot < slots; ++slot) {
        const LobbySeat* seat = room.HasSeats() ? &room.Seats[slot] : nullptr;
        // Dereferences `seat`, so it may only be used where the room has seats, as in the second
        // case below.
        const auto sits = [&](const RoomMember& member) { return member.PlayerId == seat->PlayerId; };
        // Without seats, members fill the slots in list order, and `min` keeps the iterator in
        // range: with three members, slot 5 gives the end and thus an empty slot. With seats, the
        // member is found by id, and a seat in another state has none.
        const auto found = !seat                              ? members.begin() + std::min(slot, members.size())
                           : seat->State == LobbySeat::Member ? std::ranges::find_if(members, sits)
                                                              : members.end();
        const RoomMember* member = found == members.end() ? nullptr : &*found;
        // The builder captures local variables by reference, so it may only run during this call.
        seats.Show(slot, SeatCard::Describe(seat, member), [&]() -> RectTransform& {
            RectTransform& root = Ui::CreateRect(fmt::format("Slot{}", slot), *grid, SlotPlace(slot));
            SeatCard::Build(root, seat, member);
            // A member's card pops in whenever it is built, a bot's only during the start. `seat`
            // is tested because it is null in rooms without seats.
            const bool isBot = seat && seat->State == LobbySeat::Bot;
            // At the start of the match, all players and bots pop in.
            if (member || (isBot && RoomSession::IsStarting())) SeatCard::PopIn(root, 0.05f * static_cast<float>(slot));
            return root;
        });
    }
    // Drops the cards of higher slots left from a larger layout: after a change from eight slots
    // to six, slots 6 and 7 go.
    seats.Keep(slots);
}

void RoomPlayers::ShowAction() {
    const bool isStarting = RoomSession::IsStarting(), isHost = RoomSession::IsHost(), isReady = RoomSession::MyReady();
    const bool isFree = !RoomSession::Busy();
    // The four conditions exclude each other and cover all cases: starting, host, ready guest, and
    // guest who isn't ready. A new condition must keep this, since the buttons lie on top of each
    // other.
    starting->SetVisible(isStarting);
    start->SetVisible(!isStarting && isHost);
    // The host also has to wait until all are ready, while the guests' buttons are locked only
    // during a request.
    start->SetInteractable(isFree && RoomSession::AllReady());
    waiting->SetVisible(!isStarting && !isHost && isReady);
    waiting->SetInteractable(isFree);
    ready->SetVisible(!isStarting && !isHost && !isReady);
    ready->SetInteractable(isFree);
}

void RoomPlayers::ShowHint(const std::vector<RoomMember>& members) {
    const int present = static_cast<int>(members.size()), botSeats = RoomSession::BotSeats();
    const auto say = [this](std::string_view key, std::vector<LocArg> args = {}) {
        LocalizedText::Bind(*hint, key, std::move(args));
    };
    if (RoomSession::IsStarting()) {
        // Live text, because the number of connected players can change without a refresh. The
        // other hints are bound anew by each Refresh.
        MenuUi::LiveText(*hint, StartingHint);
        return;
    }
    if (!RoomSession::IsHost()) return say(RoomSession::MyReady() ? "room.hint_tap_cancel" : "room.hint_get_ready");
    // Tested before readiness, so that a host without opponents is told about that first.
    if (RoomSession::Competitors() < 2)
        return say(RoomSession::HasSeats() ? "room.hint_alone_seats" : "room.hint_alone");
    if (!RoomSession::AllReady()) return say("room.hint_ready", {RoomSession::ReadyCount(), present});
    if (!RoomSession::HasSeats()) return say("room.hint_go");
    // Players and bots are formatted as separate phrases and then inserted into the sentence. The
    // counts are captured by value, since the function outlives this method.
    LocalizedText::Bind(*hint, [present, botSeats] {
        return Loc::Format("room.hint_go_lineup",
                           {Loc::Format("room.count_players", {present}), Loc::Format("room.count_bots", {botSeats})});
    });
}
