/*
 * Draws one place of a room into a slot that the caller supplies. Build chooses the picture: a
 * member comes first, then the seat's state decides between bot, lock and invitation, and
 * everything else becomes an open place. The pictures share the small Add helpers, and
 * CustomRoomPage::CanManage() decides whether a seat can be tapped. Describe turns the same inputs
 * into a text to compare with an earlier one. Build adds to the slot without clearing it, so a
 * redraw needs an empty slot.
 */
#include "game/rooms/SeatCard.h"

#include "game/backend/LobbyInfo.h"
#include "game/core/BotRoster.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/UiTickers.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/WaitingDots.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
constexpr float AvatarSize = 106, CornerButton = 42;
constexpr float GladOfMatch = 10; // seconds for which the avatars look happy when the match starts

UiPlace Middle(Vec2 position, Vec2 size) { return {.Position = position, .Size = size}; }

// Lets the host tap a seat to open its menu.
void LetHostTap(RectTransform& plate, Image& art, int seat) {
    if (CustomRoomPage::CanManage())
        UiButton::Attach(plate, &art, nullptr, 0).Clicked = [seat] { CustomRoomPage::OpenSeatMenu(seat); };
}

// The parts of a card: contents go on Root, while Plate and Art are what LetHostTap turns into a
// button. These are references, so a Face must not outlive the slot's objects.
struct Face {
    RectTransform& Root;
    RectTransform& Plate;
    Image& Art;
};
Face AddCard(RectTransform& slot, const UiArt::PillStyle& style) {
    const Ui::ArtRect plate = Ui::CreatePanel("Bg", slot, style, {.Size = SeatCard::Size});
    return {Ui::Face(plate.Root, 3), plate.Root, plate.Art};
}

// Adds a player's name to the seat. Long names are cut off with an ellipsis.
Label& AddName(RectTransform& face) {
    Label& name = Ui::CreateLabel("Name", face, {}, {UiTheme::PillLook(), 23, Ui::OnCapitals, 0.55f},
                                  Ui::At(Ui::Top, {0, -109}, {face.Size().x + 8, 30}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    return name;
}

// Returns the chip's label so that its text can be replaced. BuildInvited needs this: it passes an
// empty key and then supplies a text with the time left.
Label& AddState(RectTransform& face, UiIcon icon, std::string_view key, const UiArt::PillStyle& style) {
    return MenuUi::Chip("State", face, {icon, key, style, 19}, Ui::At(Ui::Bottom, {0, 1}, {face.Size().x - 4, 38}))
        .Text;
}

// Adds a disc with a pulsing icon, to show that the seat waits for a player.
void AddDisc(std::string name, RectTransform& parent, const UiArt::PillStyle& style, UiIcon icon,
             const UiPlace& place) {
    Image& disc = Ui::CreateDisc(std::move(name), parent, style, place);
    Ui::CreateIcon("Icon", disc.Rect(), icon, Middle({0, 3}, 0.46f * place.Size)).Object().Add<UiPulse>();
}

// Adds the host's "remove player" button on the card's corner.
void AddKick(RectTransform& slot, const RoomMember& member) {
    UiButton& kick = Ui::CreateIconButton("Kick", slot, UiIcon::Close, UiArt::Red, CornerButton,
                                          {.Anchor = Ui::TopRight, .Position = {-19, -19}});
    kick.Object().Add<UiOverhang>();
    // The id and name are copied into the handlers, because the member reference need not be valid
    // any more when the host taps or confirms.
    kick.Clicked = [id = member.PlayerId, name = member.Name] {
        UiPopups::Confirm("room.kick_title", "room.kick_message", {name}, "room.kick",
                          [id] { RoomSession::KickAsync(id).Detach(); });
    };
}

// Uses the left corner, since the right one may hold the kick button: a host can see both on the
// same card.
void AddSafety(RectTransform& slot, const RoomMember& member) {
    PlayerSafetyPopups::ActionsButton(
        slot, {member.PlayerId, member.Name, "room", {member.Style, member.Color, member.Level, member.Outfit}},
        {.Anchor = Ui::TopLeft, .Position = {19, -19}, .Size = Vec2(CornerButton)})
        .Object()
        .Add<UiOverhang>();
}

// Contents go on the face, but the crown and the corner buttons go on the slot. The crown and the
// kick button share the top right corner without meeting, because a host's card never gets a kick
// button.
void BuildMember(RectTransform& slot, const RoomMember& member) {
    // The viewer's own card is checked first, so hosts see themselves in gold while the others see
    // them in purple.
    const UiArt::PillStyle style = member.IsMe     ? MenuUi::TileOf(UiArt::Gold)
                                   : member.IsHost ? MenuUi::TileOf(UiArt::Purple)
                                                   : UiArt::Navy;
    RectTransform& face = AddCard(slot, style).Root;
    NorbleAvatar& avatar = NorbleAvatar::Create("Avatar", face, {member.Style, member.Color, false, member.Level},
                                                Ui::At(Ui::Top, {0, -4}, Vec2(AvatarSize)), false);
    if (member.IsMe)
        avatar.SetPlayerLook();
    else
        avatar.Dress(member.Outfit).Detach();
    // A starting match outranks readiness: members then get 10 seconds, otherwise 1.2 when ready
    // and 0.2 when not.
    avatar.Mascot().Happy(RoomSession::IsStarting() ? GladOfMatch : member.Ready ? 1.2f : 0.2f);
    Label& name = AddName(face);
    if (member.IsMe)
        LocalizedText::Bind(name, "ranks.you", {member.Name});
    else
        name.SetText(member.Name);
    if (member.IsHost) {
        Image& crown = Ui::CreateIcon("Crown", slot, UiIcon::Crown,
                                      {.Anchor = Ui::TopRight, .Position = {-30, -18}, .Size = Vec2(34)});
        crown.Rect().SetRotation(-12);
        crown.Object().Add<UiOverhang>();
    }
    // Being host outranks being ready in all three choices. Keep their conditions in the same
    // order, or icon, text and colour will disagree.
    AddState(face,
             member.IsHost  ? UiIcon::Crown
             : member.Ready ? UiIcon::Check
                            : UiIcon::Hourglass,
             member.IsHost  ? "room.chip_host"
             : member.Ready ? "room.chip_ready"
                            : "room.chip_waiting",
             member.IsHost  ? UiArt::Gold
             : member.Ready ? UiArt::Jade
                            : UiArt::Blue);
    // The viewer's own card ends here, so hosts can't kick themselves.
    if (member.IsMe) return;
    if (!member.IsHost && RoomSession::IsHost()) AddKick(slot, member);
    if (PlayerSafety::CanActOn(member.PlayerId)) AddSafety(slot, member);
}

// The seat number alone decides the bot's name, look and outfit, through BotOn, so no bot data has
// to come with the seat.
void BuildBot(RectTransform& slot, int seat) {
    const BotProfile& bot = SeatCard::BotOn(seat);
    const Face card = AddCard(slot, MenuUi::TileOf(UiArt::Teal));
    LetHostTap(card.Plate, card.Art, seat);
    NorbleAvatar& avatar = NorbleAvatar::Create("Avatar", card.Root, {bot.Style, bot.Color},
                                                Ui::At(Ui::Top, {0, -4}, Vec2(AvatarSize)), false);
    avatar.Dress(bot.Outfit).Detach();
    avatar.Mascot().Happy(RoomSession::IsStarting() ? GladOfMatch : 0.5f);
    LocalizedText::Bind(AddName(card.Root), bot.NameKey);
    AddState(card.Root, UiIcon::Norble, "room.seat_bot", UiArt::Navy);
}

void BuildInvited(RectTransform& slot, const LobbySeat& seat) {
    const Face card = AddCard(slot, MenuUi::TileOf(UiArt::Purple));
    LetHostTap(card.Plate, card.Art, seat.Index);
    AddDisc("Mail", card.Root, UiArt::Gold, UiIcon::Mail, Ui::AtTopEdge({0, -54}, Vec2(88)));
    AddName(card.Root).SetText(OnlineServices::DisplayName(seat.InviteeName, seat.InviteePlayerId));
    // Only the expiry time is captured, by value, so the text can be worked out again later
    // without the seat.
    MenuUi::LiveText(AddState(card.Root, UiIcon::Clock, {}, UiArt::Gold), [until = seat.InviteExpiresUtc] {
        return Loc::Format("room.seat_invited", {RoomInvites::TimeLeft(until)});
    });
}

Image& AddWell(RectTransform& slot, float alpha) {
    Image& well = Ui::CreateInset("Well", slot, true, 30, {.Size = SeatCard::Size});
    well.SetTint(Color::White.WithAlpha(alpha));
    return well;
}

void AddCaption(RectTransform& slot, std::string name, std::string_view key, float height, float size, float alpha) {
    Ui::CreateLocLabel(std::move(name), slot, key, {UiTheme::PillLook(), size, Ui::OnCapitals, 0.6f},
                       Middle({0, height}, {SeatCard::Size.x - 24, 30}))
        .SetTint(Color::White.WithAlpha(alpha));
}

void BuildLocked(RectTransform& slot, int seat) {
    Image& well = AddWell(slot, 0.5f);
    LetHostTap(well.Rect(), well, seat);
    Ui::CreateIcon("Lock", slot, UiIcon::Lock, Middle({0, 22}, Vec2(50)), {0.78f, 0.82f, 1, 0.85f});
    AddCaption(slot, "Text", "room.seat_locked", -40, 22, 0.7f);
}

void BuildOpen(RectTransform& slot, const LobbySeat* seat) {
    Image& well = AddWell(slot, 0.78f);
    // A null seat is tested first, so the code below the early return can read seat->Index.
    // Viewers who can't manage the room get the dots instead of a plus.
    if (!seat || !CustomRoomPage::CanManage()) {
        WaitingDots::Add(slot, {0, 22}, 20);
        return AddCaption(slot, "Text", seat ? "room.seat_open" : "room.slot_empty", -40, 22, 0.6f);
    }
    LetHostTap(well.Rect(), well, seat->Index);
    AddDisc("Plus", slot, UiArt::Green, UiIcon::Plus, Middle({0, 24}, Vec2(70)));
    AddCaption(slot, "Text", "room.seat_open", -38, 22, 0.95f);
    AddCaption(slot, "Tap", "room.seat_tap", -66, 18, 0.7f);
}

// Scales a seat in with a small bounce, then removes itself.
class SlotPop final : public Component {
public:
    float Delay = 0;
    void Update() override {
        constexpr float Duration = 0.35f;
        time += UiFx::FrameTime(0.1f);
        // Until Delay has passed, the difference is negative and clamps to 0. With a delay of 0.2,
        // the share is 0.5 at 0.375 seconds and reaches 1 at 0.55.
        const float share = Clamp01((time - Delay) / Duration);
        Object().Get<RectTransform>()->SetScale(UiAnim::EaseOutBack(share, 2));
        if (share >= 1) Destroy();
    }

private:
    float time = 0;
};
} // namespace

// With 8 bots, seat 2 gives 2 * 5 + 3 = 13, and 13 % 8 picks bot 5. Unless the number of bots is a
// multiple of five, consecutive seats go through the whole list before a bot repeats. The list
// must not be empty, since the modulo would divide by zero.
const BotProfile& SeatCard::BotOn(int seat) {
    const auto& all = BotRoster::All();
    // Picks a bot for the seat. The modulo keeps any seat number from a server within the list of bots.
    return all[(static_cast<std::size_t>(seat) * 5 + 3) % all.size()];
}

std::string SeatCard::Describe(const LobbySeat* seat, const RoomMember* member) {
    const char* const viewer = RoomSession::IsStarting() ? "starting" : RoomSession::IsHost() ? "host" : "guest";
    if (member)
        return fmt::format("{}|{}|{}|{}|{}|{}|{}|{}|{}", viewer, RoomSession::IsHost(), member->PlayerId, member->Name,
                           member->Style, member->Color, member->Ready, member->IsHost,
                           PlayerSafety::CanActOn(member->PlayerId));
    // The viewer doesn't matter here: for a null seat, BuildOpen draws the same picture for
    // everyone.
    if (!seat) return "free";
    // A new InviteId changes the text even if the name stays the same. This matters because the
    // card keeps the expiry time it was built with.
    return fmt::format("{}|{}|{}|{}|{}", viewer, seat->Index, seat->State, seat->InviteId, seat->InviteeName);
}

void SeatCard::Build(RectTransform& slot, const LobbySeat* seat, const RoomMember* member) {
    if (member) return BuildMember(slot, *member);
    if (seat && seat->State == LobbySeat::Bot) return BuildBot(slot, seat->Index);
    if (seat && seat->State == LobbySeat::Locked) return BuildLocked(slot, seat->Index);
    if (seat && seat->State == LobbySeat::Invited) return BuildInvited(slot, *seat);
    BuildOpen(slot, seat);
}

void SeatCard::PopIn(RectTransform& slot, float delay) {
    // Hides the seat at once, so that it isn't seen at full size before SlotPop's first Update.
    slot.SetScale(0);
    slot.Object().Add<SlotPop>().Delay = delay;
}
