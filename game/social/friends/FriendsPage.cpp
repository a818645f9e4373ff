/*
 * Builds a menu page with the friend code card on the left and a tabbed card with friends and
 * recent players on the right. Changes in FriendsHub or FriendList lead to Refresh, which reads
 * both again and hands the rows to two scroll lists; these call AddRow and AddRecentRow for the
 * widgets. The row buttons start coroutines that wait for FriendsHub. The ids of friends and
 * requests with a running call are kept in `asking`, so that rows built in the meantime are locked
 * too.
 */
#include "game/social/friends/FriendsPage.h"

#include "engine/app/Clipboard.h"
#include "game/core/BotRoster.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/PlayerMascot.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/player/FriendList.h"
#include "game/rooms/WaitingDots.h"
#include "game/social/friends/FriendCodeCard.h"
#include "game/social/friends/FriendRowView.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

namespace {
constexpr Vec2 PageSize{820, 560};
// Rows are 104 units high, so a step of 116 leaves a gap of 12 between them.
constexpr float FirstRow = 8, RowStep = 116;

// Shown in place of an empty list: the player's creature, and a text that says what will appear here.
RectTransform& AddEmpty(RectTransform& page, std::string_view key) {
    RectTransform& empty = Ui::CreateRect("Empty", page, {.Size = PageSize});
    PlayerMascot::Create(empty, 220, {0, -30}).LookAt({0.4f, 0.5f});
    Ui::CreateLocLabel("Text", empty, key, {UiTheme::BodyOnDark(), 27, Ui::FromTop, 0.7f, true},
                       {.Pivot = Ui::Top, .Position = {0, -62}, .Size = {560, 110}});
    return empty;
}

RectTransform& AddLoading(RectTransform& page) {
    RectTransform& loading = Ui::CreateRect("Loading", page, {.Size = PageSize});
    Label& text = Ui::CreateFillLabel("Text", loading, {}, {UiTheme::HeadingOnCard(), 30, Ui::OnCapitals, 0.6f});
    text.Restyle([](TextStyle& style) { style.Markup = true; });
    // The text comes from a function rather than a key, because the dots after it change while the
    // player waits.
    MenuUi::LiveText(text, [] { return Loc::Get("friends.loading") + WaitingDots::Text(); });
    return loading;
}
} // namespace

// Compares just what AddRecentRow uses, so two rows that would look and act the same are equal. A
// further field shown there has to be compared here as well.
bool FriendsPage::RecentRow::operator==(const RecentRow& other) const {
    return Player.NameKey == other.Player.NameKey && Player.Style == other.Player.Style
           && Player.Color == other.Player.Color && Added == other.Added;
}

Task<> FriendsPage::Prepare(const MainMenu&) {
    for (const char* color : {"Blue", "Navy"}) co_await UiKit::Prepare(KitShape::Plate, color);
    co_await UiKit::Prepare(KitShape::WellBean, "Light");
    co_await UiIcons::Prepare({UiIcon::User, UiIcon::Plus, UiIcon::Copy, UiIcon::Cloud, UiIcon::CloudOff, UiIcon::Info,
                               UiIcon::Users, UiIcon::Clock, UiIcon::Reroll, UiIcon::Alert});
}

void FriendsPage::CopyCode() {
    // The card disables its copy button while offline, but this function can also be called
    // without the card, so it checks for itself.
    if (FriendsHub::Offline()) return UiToasts::ShowKey("friends.status.offline", ToastKind::Warning);
    Clipboard::SetText(FriendsHub::MyCode());
    UiToasts::ShowKey("friends.copied", ToastKind::Success, {FriendsHub::MyCode()});
}

void FriendsPage::Build(RectTransform& frame, Vec2) {
    // `tabs` is still empty at this point. The handler reads it only when a request has been sent,
    // after BuildLists has created it.
    FriendCodeCard::Create(frame).Sent = [this] { tabs->Select(0); };
    BuildLists(frame);
    FriendsHub::Changed.Add(this, [this] { Refresh(); });
    FriendList::Changed.Add(this, [this] { Refresh(); });
    OnlineServices::Changed.Add(this, [this] { RefreshButton(); });
    // Has to follow BuildLists, whose widgets it fills. It shows what FriendsHub already knows.
    Refresh();
    // Asks for newer rows unless a call is already running. They reach the page through
    // FriendsHub::Changed.
    if (OnlineServices::IsReady() && !FriendsHub::Busy()) FriendsHub::RefreshAsync().Detach();
}

void FriendsPage::BuildLists(RectTransform& frame) {
    RectTransform& card = Ui::CreatePanel("Lists", frame, UiArt::CardStyle, Ui::At(Ui::Right, {0, 0}, {880, 700})).Root;
    tabs = UiTabs::Create("Tabs", card, {{"friends.tab.friends", UiIcon::Users}, {"friends.tab.recent", UiIcon::Clock}},
                          Ui::At(Ui::Top, {0, -30}, {580, 66}));
    requests = tabs->AddInlineBadge(0);
    refresh = Ui::CreateIconButton("Refresh", card, UiIcon::Reroll, UiArt::Teal, 62,
                                   {.Anchor = Ui::TopRight, .Position = {-62, -63}});
    refresh->Clicked = [] { FriendsHub::RefreshAsync().Detach(); };

    // Both pages take the same place on the card, and the tabs decide which one is seen. The index
    // has to match the order of the tabs above: 0 for friends, 1 for recent players.
    const auto addPage = [&](int tab, const char* name) -> RectTransform& {
        RectTransform& page = Ui::CreateRect(name, card, Ui::At(Ui::Bottom, {0, 26}, PageSize));
        tabs->SetPage(tab, page);
        return page;
    };
    RectTransform &friendsPage = addPage(0, "FriendsPage"), &recentPage = addPage(1, "RecentPage");
    friends.Attach(
        MenuUi::ScrollList("List", friendsPage, {.Size = PageSize}), FirstRow, RowStep,
        [this](RectTransform& content, const FriendRow& row) -> RectTransform& { return AddRow(content, row); });
    recent.Attach(
        MenuUi::ScrollList("List", recentPage, {.Size = PageSize}), FirstRow, RowStep,
        [this](RectTransform& content, const RecentRow& one) -> RectTransform& { return AddRecentRow(content, one); });
    emptyFriends = AddEmpty(friendsPage, "friends.empty");
    emptyRecent = AddEmpty(recentPage, "friends.recent_empty");
    loading = AddLoading(friendsPage);
}

void FriendsPage::Refresh() {
    friends.Show(FriendsHub::Rows());
    // An empty list can mean two things. While FriendsHub is busy, rows may still arrive, so the
    // loading text shows; otherwise the hint for an empty list does. With at least one row both
    // are hidden.
    const bool isEmpty = FriendsHub::Rows().empty();
    loading->Object().SetActive(isEmpty && FriendsHub::Busy());
    emptyFriends->Object().SetActive(isEmpty && !FriendsHub::Busy());
    requests->SetCount(FriendsHub::IncomingCount());
    RefreshButton();

    std::vector<RecentRow> met;
    // Whether a recent player was added is known to FriendsHub, not FriendList, so this list too
    // has to be rebuilt when FriendsHub changes.
    for (const RecentPlayer& player : FriendList::Recent()) met.push_back({player, FriendsHub::IsRecentAdded(player)});
    // Must come before the call below, which moves the rows out of `met`.
    emptyRecent->Object().SetActive(met.empty());
    recent.Show(std::move(met));
}

// Kept apart from Refresh because a change of the connection concerns this button but not the
// lists.
void FriendsPage::RefreshButton() { refresh->SetInteractable(!FriendsHub::Busy() && !FriendsHub::Offline()); }

RectTransform& FriendsPage::AddRow(RectTransform& content, const FriendRow& row) {
    // Both callbacks hold their own copy of the row, so they keep working when FriendsHub replaces
    // its rows.
    FriendRowView& view = FriendRowView::Create(
        content, row, [this, row] { Ask(row, true).Detach(); },
        [this, row] {
            // Only the removal of a friend needs a confirmation; a request is declined or dropped
            // at once.
            if (row.State == FriendState::Friend)
                ConfirmRemoval(row);
            else
                Ask(row, false).Detach();
        });
    // The list may build a row while a request for that player is running, for instance after a
    // Refresh. The new buttons then start out locked.
    view.SetAsking(asking.contains(row.PlayerId));
    return *view.Object().Get<RectTransform>();
}

RectTransform& FriendsPage::AddRecentRow(RectTransform& content, const RecentRow& one) {
    const RecentPlayer& player = one.Player;
    const auto [root, face, avatar] = FriendRowView::CreateFrame(content, false, {player.Style, player.Color});
    // Recent players carry no outfit, so it is looked up by name key; without a key the creature
    // keeps its plain look.
    if (!player.NameKey.empty()) avatar.Dress(BotRoster::OutfitOf(player.NameKey)).Detach();
    constexpr float X = FriendRowView::Frame::TextStart;
    Ui::CreateLocLabel("Name", face, player.NameKey, {UiTheme::PillLook(), 31, Ui::LeftOnCapitals, 0.6f},
                       Ui::At(Ui::Left, {X, 16}, {420, 40}))
        .Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    Ui::CreateLocLabel("State", face, "friends.state.last_match", {UiTheme::BodyOnDark(), 21, Ui::LeftOfCenter, 0.7f},
                       Ui::At(Ui::Left, {X, -20}, {400, 30}))
        .SetTint(Color::White.WithAlpha(0.8f));
    const UiButtonFace look = one.Added ? UiButtonFace{"friends.sent", UiArt::Grey, UiIcon::Check}
                                        : UiButtonFace{"friends.add_short", UiArt::Green, UiIcon::Plus};
    UiButton& add = Ui::CreateButton("Add", face, look,
                                     Ui::At(Ui::Right, {-14, 0}, {200, UiTheme::ButtonHeight(UiButtonSize::Small)}));
    add.SetInteractable(!one.Added);
    // The player is copied and the button held by Ref, because a Refresh can replace the row
    // before the request ends.
    add.Clicked = [this, player, button = Ref(add)] { AddAgain(player, button).Detach(); };
    return root;
}

void FriendsPage::ConfirmRemoval(const FriendRow& row) {
    // The page may be closed while the question is open, so it is held by Ref and checked before
    // use.
    UiPopups::Confirm("friends.remove_title", "friends.remove_message", {row.Name}, "friends.remove",
                      [page = Ref(*this), row] {
                          if (page) page->Ask(row, false).Detach();
                      });
}

// Accepts or removes a friend or request. FriendsHub tells the player about errors.
Task<> FriendsPage::Ask(FriendRow row, bool accepts) {
    // The row is a parameter by value because the coroutine outlives the call that started it. The
    // insertion fails if the id is already in the set, so a second click for the same player ends
    // here.
    if (!asking.insert(row.PlayerId).second) co_return;
    ShowAsking(row.PlayerId);
    const bool isDone = co_await (accepts ? FriendsHub::AcceptAsync(row) : FriendsHub::RemoveAsync(row));
    // The id has to leave the set before the call below, which reads the set to decide whether the
    // buttons are locked.
    asking.erase(row.PlayerId);
    ShowAsking(row.PlayerId);
    // Only an accepted request is announced; a removal ends without a toast.
    if (isDone && accepts) UiToasts::ShowKey("friends.accepted_toast", ToastKind::Success, {row.Name});
}

// Searches for the views afresh instead of remembering one, since the row may have been rebuilt
// between the start and the end of a request.
void FriendsPage::ShowAsking(const std::string& playerId) {
    std::vector<FriendRowView*> views;
    Frame().Object().Collect(views, true);
    for (FriendRowView* view : views)
        if (view->PlayerId == playerId) view->SetAsking(asking.contains(playerId));
}

Task<> FriendsPage::AddAgain(RecentPlayer player, Ref<UiButton> button) {
    button->SetInteractable(false);
    const FriendAddResult result = co_await FriendsHub::AddRecentAsync(player);
    // The name is wrapped in a LocKey because a recent player has a text key rather than a
    // finished name.
    if (result == FriendAddResult::Added)
        co_return UiToasts::ShowKey("friends.request_sent", ToastKind::Success, {LocKey{player.NameKey}});
    if (result == FriendAddResult::Duplicate) co_return UiToasts::ShowKey("friends.status.duplicate", ToastKind::Info);
    UiToasts::ShowKey(result == FriendAddResult::Offline ? "friends.status.offline" : "friends.status.failed",
                      ToastKind::Error);
    // Only errors get here, and the button is freed for another try. After Added or Duplicate it
    // stays disabled. The row may have been replaced during the wait, hence the check.
    if (button) button->SetInteractable(true);
}

void FriendsPage::Update() {
    MenuPage::Update();
    // Once the page is closing, its lists are no longer updated.
    if (IsClosing()) return;
    const float dt = UiFx::FrameTime(0.1f);
    friends.Update(dt);
    recent.Update(dt);
}
