#include "game/rooms/invites/InvitePanel.h"

#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "game/backend/Backend.h"
#include "game/menu/MenuPage.h"
#include "game/menu/MenuUi.h"
#include "game/online/FriendRow.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr Vec2 CardSize{1240, 690}; // size of the invitation panel, in layout units
constexpr float ColumnWidth = 570;
constexpr float TypingPause = 0.6f; // seconds without typing before the search starts
constexpr std::size_t ShortestQuery = 2;

RectTransform& Column(std::string name, RectTransform& body, Vec2 side) {
    RectTransform& column = Ui::CreateRect(std::move(name), body, Ui::At(side, {0, 0}, {ColumnWidth, 0}));
    column.SetAnchors({side.x, 0}, {side.x, 1});
    column.SetPivot(side);
    column.SetOffsets({side.x > 0 ? -ColumnWidth : 0, 0}, {side.x > 0 ? 0 : ColumnWidth, 0});
    return column;
}
} // namespace

InvitePanel& InvitePanel::Open(int seat) {
    UiPopup& popup = UiPopup::Open("InvitePanel", "room.invite_title", UiArt::CardStyle, CardSize);
    InvitePanel& panel = popup.Object().Add<InvitePanel>();
    panel.seat = seat;
    panel.BuildSearch(Column("Search", popup.Body(), Ui::Left));
    Ui::CreateImage("Divider", popup.Body(), UiArt::SolidPill({6, 560}, 3), Color::White.WithAlpha(0.12f),
                    {.Size = {6, 560}});
    panel.BuildFriends(Column("Friends", popup.Body(), Ui::Right));
    FriendsHub::Changed.Add(&panel, [&panel] { panel.ShowFriends(); });
    RoomSession::Changed.Add(&panel, [&panel, &popup] {
        if (!RoomSession::IsHost()) return popup.Close(); // close the panel: the player no longer hosts a room
        panel.ShowResults();
        panel.ShowFriends();
    });
    panel.ShowFriends();
    FriendsHub::RefreshAsync().Detach();
    return panel;
}

void InvitePanel::BuildSearch(RectTransform& column) {
    MenuPage::Heading(column, "room.invite_search_title", UiIcon::Search, {4, 0}, ColumnWidth - 10);
    field = UiInput::Create(
        "Query", column, Loc::Get("room.invite_search_placeholder"), Ui::At(Ui::TopLeft, {8, -48}, {458, 76}),
        {.CharacterLimit = 24, .FontSize = 30, .Filter = UiInput::NameFilter(), .Icon = UiIcon::User});
    field->Changed.Add(this, [this](const std::string& text) { Ask(text, TypingPause); });
    field->Submitted.Add(this, [this](const std::string& text) { Ask(text, 0); });
    UiButton& go = Ui::CreateIconButton("Go", column, UiIcon::Search, UiArt::Teal, 88,
                                        {.Anchor = Ui::TopRight, .Position = {-50, -86}});
    go.Clicked = [this] { Ask(field->Text(), 0); };
    searchStatus = Ui::CreateLocLabel("Status", column, "room.invite_search_hint",
                                      {UiTheme::BodyOnDark(), 21, Ui::LeftOfCenter, 0.6f},
                                      Ui::At(Ui::TopLeft, {14, -134}, {ColumnWidth - 28, 30}));
    searchStatus->SetTint(Color::White.WithAlpha(0.85f));
    results = InviteList::Create("Results", column, Ui::At(Ui::Bottom, {0, 0}, {ColumnWidth, 412}));
    results->Chosen = [this](const InviteList::Person& person) { Invite(person.PlayerId, person.Name).Detach(); };
}

void InvitePanel::BuildFriends(RectTransform& column) {
    MenuPage::Heading(column, "room.invite_friends_title", UiIcon::Users, {4, 0}, 350);
    friendsCount = MenuUi::Chip("Online", column, {UiIcon::None, {}, UiArt::Dark, 21},
                                {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-10, -22}, .Size = {170, 42}})
                       .Text;
    friendsStatus =
        Ui::CreateLabel("Status", column, {},
                        {.Look = UiTheme::BodyOnDark(), .Size = 24, .Lies = Ui::Centered, .Least = 0.7f, .Wraps = true},
                        {.Position = {0, -20}, .Size = {440, 120}});
    friends = InviteList::Create("List", column, Ui::At(Ui::Bottom, {0, 0}, {ColumnWidth, 532}));
    friends->Chosen = results->Chosen;
}

// --- Searching for players

void InvitePanel::SearchNow(std::string_view query) {
    field->SetText(query);
    Ask(query, 0);
}

void InvitePanel::Ask(std::string_view query, float delay) {
    pendingQuery = query;
    due = delay;
}

// A search that is due waits until the previous one has ended, so that the results finally match the text in the field.
void InvitePanel::Update() {
    if (due < 0) return;
    due = std::max(due - UiFx::FrameTime(0.1f), 0.0f);
    if (due > 0 || searching) return;
    due = -1;
    std::string query(Unicode::Trim(pendingQuery));
    if (query != lastQuery) Search(std::move(query));
}

void InvitePanel::Search(std::string query) {
    lastQuery = query;
    if (Unicode::Characters(query).size() >= ShortestQuery) return Find(std::move(query)).Detach();
    found.clear();
    ShowResults();
    LocalizedText::Bind(*searchStatus, query.empty() ? "room.invite_search_hint" : "room.invite_search_short");
}

Task<> InvitePanel::Find(std::string query) {
    searching = true;
    LocalizedText::Bind(*searchStatus, "room.invite_searching");
    try {
        const std::vector<PlayerSearchResult> answer = co_await Backend::Friends().SearchPlayersAsync(query);
        found.clear();
        for (const PlayerSearchResult& player : answer) {
            if (player.PlayerId == OnlineServices::PlayerId() || PlayerSafety::IsBlocked(player.PlayerId)) continue;
            found.push_back({.PlayerId = player.PlayerId,
                             .Name = OnlineServices::DisplayName(player.Name, player.PlayerId),
                             .Presence = player.Presence,
                             .IsFriend = player.IsFriend});
        }
        ShowResults();
        if (found.empty())
            LocalizedText::Bind(*searchStatus, "room.invite_no_results", {query});
        else
            LocalizedText::Bind(*searchStatus, "room.invite_results", {static_cast<int>(found.size())});
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        Log::Info(fmt::format("[Quorbel] Oyuncu araması: {}", OnlineServices::Message(error)));
        LocalizedText::Bind(*searchStatus, OnlineServices::ErrorKey(error));
        lastQuery.reset();
    }
    searching = false;
}

// --- The lists of players

void InvitePanel::ShowResults() {
    std::vector<InviteList::Person> people = found;
    for (InviteList::Person& person : people) {
        person.IsInvited = invitedHere.contains(person.PlayerId) || RoomSession::IsInvited(person.PlayerId);
        // Search results contain no looks: take a friend's from the friend list.
        if (const FriendRow* known = FriendsHub::Find(person.PlayerId)) {
            person.Style = known->Style;
            person.Color = known->Color;
            person.Outfit = known->Outfit;
        }
    }
    results->Show(std::move(people));
}

void InvitePanel::ShowFriends() {
    std::vector<InviteList::Person> people;
    for (const FriendRow& row : FriendsHub::Rows()) { // the rows are already sorted: friends online first
        if (row.State != FriendState::Friend || row.IsBot) continue;
        people.push_back({.PlayerId = row.PlayerId,
                          .Name = row.Name,
                          .Style = row.Style,
                          .Color = row.Color,
                          .Outfit = row.Outfit,
                          .Presence = row.Presence,
                          .InMatch = row.InMatch(),
                          .IsFriend = true,
                          .IsInvited = invitedHere.contains(row.PlayerId) || RoomSession::IsInvited(row.PlayerId)});
    }
    const auto online = static_cast<int>(std::ranges::count_if(
        people, [](const InviteList::Person& person) { return person.Presence != Presence::Offline; }));
    LocalizedText::Bind(*friendsCount, "room.invite_online", {online});
    friendsStatus->Object().SetActive(people.empty());
    if (people.empty())
        LocalizedText::Bind(*friendsStatus, FriendsHub::Offline() ? "room.invite_friends_offline"
                                            : FriendsHub::Busy()  ? "friends.loading"
                                                                  : "room.invite_friends_empty");
    friends->Show(std::move(people));
}

void InvitePanel::InviteFirstHit() {
    if (!found.empty()) Invite(found.front().PlayerId, found.front().Name).Detach();
}

// Invites a player. Only the first one is invited to the seat for which the panel was opened.
Task<> InvitePanel::Invite(std::string playerId, std::string name) {
    if (!invitedHere.insert(playerId).second) co_return;
    ShowResults();
    ShowFriends();
    const int wanted = std::exchange(seat, -1);
    const bool isInvited = co_await RoomSession::InviteAsync(playerId, wanted);
    if (isInvited) {
        UiToasts::ShowKey("room.invite_sent", ToastKind::Success, {name});
        co_return;
    }
    if (seat < 0) seat = wanted;
    invitedHere.erase(playerId);
    ShowResults();
    ShowFriends();
}
