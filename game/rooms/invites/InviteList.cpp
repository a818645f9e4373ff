/*
 * Shows people who can be invited as a scrolling list of rows. Create attaches the list to a
 * scroll view; Show takes the full list of people and reuses, rebuilds, adds or removes rows until
 * they match it. Each row remembers the Person it was drawn from, which is how Show finds out what
 * changed. A tap on a row's button is passed on through Chosen.
 */
#include "game/rooms/invites/InviteList.h"

#include "engine/ui/ScrollView.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/UiTickers.h"
#include "game/online/PublicLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/social/friends/FriendRowView.h"
#include "game/ui/UiButton.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr Vec2 RowSize{548, 92}; // size of a player's row, in layout units
constexpr float RowStep = 102, FirstRow = 8;

void ShowInvited(UiButton& button, bool isInvited) {
    button.SetStyle(isInvited ? UiArt::Grey : UiArt::Green, 28);
    button.SetLabelKey(isInvited ? "room.invited" : "room.invite_one");
    button.SetIcon(isInvited ? UiIcon::Check : UiIcon::Mail);
    button.SetInteractable(!isInvited);
}

void AddState(RectTransform& face, const InviteList::Person& person, float left, float width) {
    // A person in a match counts as busy even if their presence says online, and then the dot
    // doesn't pulse.
    const bool isBusy = person.InMatch || person.Presence == Presence::Busy;
    const bool isHere = person.Presence != Presence::Offline;
    Image& dot =
        Ui::CreateImage("Dot", face, UiArt::SolidPill(Vec2(14), 7), FriendRowView::PresenceColor(isHere, isBusy),
                        {.Anchor = Ui::Left, .Position = {left + 7, -16}, .Size = Vec2(14)});
    if (person.Presence == Presence::Online && !isBusy) dot.Object().Add<UiPulse>();

    const std::string key(FriendRowView::PresenceKey(isHere, isBusy));
    Label& state = Ui::CreateLabel("State", face, {}, {UiTheme::BodyOnDark(), 19, Ui::LeftOfCenter, 0.6f},
                                   Ui::At(Ui::Left, {left + 22, -16}, {width - 22, 28}));
    state.SetTint(Color::White.WithAlpha(0.85f));
    if (person.IsFriend)
        LocalizedText::Bind(state, "room.invite_friend_state", {LocKey{key}});
    else
        LocalizedText::Bind(state, key);
}
} // namespace

InviteList& InviteList::Create(std::string name, RectTransform& parent, const UiPlace& place) {
    const MenuUi::ScrollParts parts = MenuUi::ScrollList(std::move(name), parent, place);
    InviteList& list = parts.View.Object().Add<InviteList>();
    list.content = parts.Content;
    return list;
}

void InviteList::Show(std::vector<Person> wanted) {
    while (rows.size() > wanted.size()) {
        rows.back().Root->Object().Destroy();
        rows.pop_back();
    }
    // Rows are matched by position, not by player: going from A, B, C to A, C destroys the third
    // row and rebuilds the second for C.
    for (std::size_t index = 0; index < wanted.size(); ++index) {
        Person& person = wanted[index];
        if (index == rows.size()) {
            rows.push_back(Build(index, person));
            continue;
        }
        Row& row = rows[index];
        // The new flag is stored in Shown before the comparison below. A changed invitation
        // therefore only restyles the button and doesn't cause the whole row to be rebuilt.
        if (std::exchange(row.Shown.IsInvited, person.IsInvited) != person.IsInvited)
            ShowInvited(*row.Invite, person.IsInvited);
        if (row.Shown == person) continue;
        row.Root->Object().Destroy();
        row = Build(index, person);
    }
    // Three rows give a height of 3 * 102 + 8 = 314; an empty list leaves 8.
    content->SetSizeDelta({content->SizeDelta().x, static_cast<float>(rows.size()) * RowStep + FirstRow});
}

InviteList::Row InviteList::Build(std::size_t index, const Person& person) {
    const bool isHere = person.Presence != Presence::Offline;
    RectTransform& root =
        Ui::CreateRect(fmt::format("Row{}", index), *content,
                       Ui::At(Ui::Top, {0, -RowStep * static_cast<float>(index) - FirstRow}, RowSize));
    RectTransform& card =
        Ui::CreatePanel("Bg", root, isHere ? UiArt::Glass : UiArt::Darker(UiArt::Glass, 0.15f), {.Size = RowSize}).Root;
    RectTransform& face = Ui::Face(card, 2);
    constexpr float ButtonWidth = 178;
    // The text gets the space that the avatar and the button leave: with an avatar of 70, it
    // starts at 88 and is 286 narrower than the face.
    const float size = std::min(70.0f, face.Size().y), left = size + 18,
                width = face.Size().x - left - ButtonWidth - 20;

    // Without a style, both parts of the look are replaced: the default style is used, with a
    // colour worked out from the player id.
    const bool isKnown = !person.Style.empty();
    NorbleAvatar::Create("Avatar", face,
                         {.Class = isKnown ? person.Style : std::string(SkinCatalog::DefaultStyle),
                          .Color = isKnown ? person.Color : PublicLook::ColorOf(person.PlayerId)},
                         {.Anchor = Ui::Left, .Position = {size / 2 + 4, 0}, .Size = Vec2(size)}, false)
        .Dress(person.Outfit)
        .Detach();
    Label& name = Ui::CreateLabel("Name", face, person.Name, {UiTheme::PillLook(), 28, Ui::LeftOnCapitals, 0.6f},
                                  Ui::At(Ui::Left, {left, 15}, {width, 36}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    AddState(face, person, left, width);

    UiButton& invite = Ui::CreateButton("Invite", face, {"room.invite_one", UiArt::Green, UiIcon::Mail},
                                        Ui::At(Ui::Right, {-4, 0}, {ButtonWidth, 56}));
    // The person is copied, as the vector passed to Show is gone by the time of a tap. Chosen is
    // read at the tap, so it can be set after the rows are built; if the list or the handler is
    // missing, nothing happens.
    invite.Clicked = [list = Ref(*this), person] {
        if (list && list->Chosen) list->Chosen(person);
    };
    // The button is created in its "not invited" look, and Show doesn't restyle a row it has just
    // built, so an existing invitation must be applied here.
    if (person.IsInvited) ShowInvited(invite, true);
    return {.Shown = person, .Root = root, .Invite = invite};
}
