/*
 * Builds the content of the account popup and updates it to the account's state. Build creates a
 * status block and two tab pages, one to link the account and one to sign in, and ends with
 * Refresh. Refresh reads the account, the connection and the busy flag, and passes them on to the
 * Show methods, which set texts, colours and positions. The buttons start coroutines in
 * AccountFlows, which read the input fields through this view and cause a refresh when they begin
 * and end.
 */
#include "game/social/account/AccountView.h"

#include "engine/base/Clock.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputField.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/player/progress/DailyRewards.h"
#include "game/social/account/AccountFlows.h"
#include "game/social/account/AccountPopup.h"
#include "game/ui/KivvyIdBadge.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float Width = 812, FieldHeight = 54, Gap = 16; // layout units
constexpr Vec2 ActionSize{560, 58};
constexpr std::string_view Dot = "  ·  ";

// Centres an element at the top of its parent. Since y is counted upwards from the top edge, lower
// elements have a more negative y.
UiPlace Down(float y, Vec2 size) { return Ui::At(Ui::Top, {0, y}, size); }

Label& Note(std::string name, RectTransform& page, std::string_view key, float size, const UiPlace& place) {
    Label& note = Ui::CreateLocLabel(
        std::move(name), page, key,
        {.Look = UiTheme::BodyOnDark(), .Size = size, .Lies = Ui::FromTop, .Least = 0.7f, .Wraps = true}, place);
    note.SetTint(Color::White.WithAlpha(0.85f));
    return note;
}

std::string AccountName(const AccountInfo* account) {
    // Tested in this order: no account or no linked method gives the guest text, a linked account
    // without a username gives a general text, and otherwise the username itself is shown.
    if (!account || !account->IsLinked()) return Loc::Get("account.guest_short");
    return account->Username.empty() ? Loc::Get("account.linked_short") : account->Username;
}

// The start of the player's id. It is enough for support to find the account.
std::string ShortId(const AccountInfo* account) {
    constexpr std::size_t Shown = 10;
    if (!account || account->PlayerId.empty()) return "-";
    // An id of 12 characters is cut to its first 10 and an ellipsis, while one of exactly 10 is
    // shown whole.
    return account->PlayerId.size() > Shown ? account->PlayerId.substr(0, Shown) + "…" : account->PlayerId;
}

std::string SyncText(bool isOnline, std::int64_t age) {
    constexpr std::int64_t JustNow = 90; // seconds; a sync this recent is shown as "now"
    // Zero means that there was no sync yet. This must be tested before the age, which would
    // otherwise be counted from 1970 and shown as a huge time.
    if (CloudSync::LastSyncUtc() == 0) return Loc::Get(isOnline ? "account.sync_pending" : "account.sync_local");
    // An age of 89 still reads as "now", and 90 is the first that is shown as a time.
    if (age < JustNow) return Loc::Get("account.sync_now");
    return Loc::Format("account.sync_time", {LiveEvents::FormatCountdown(age)});
}
} // namespace

void AccountView::Fields::SetInteractable(bool on) const {
    for (const Ref<InputField>& field : {Name, Pass}) {
        // Each field needs the CanvasGroup that AddFields gives it; it is used here without a test
        // for null.
        CanvasGroup& group = *field->Object().Get<CanvasGroup>();
        group.SetInteractable(on);
        group.SetAlpha(on ? 1 : 0.5f);
        // A field that is disabled while the player types would otherwise keep the focus.
        if (!on && field->IsFocused()) field->Unfocus();
    }
}

AccountView::Fields AccountView::AddFields(RectTransform& page, float y) {
    constexpr int LongestName = 20, LongestPassword = 64;
    // Two fields and the gap fill the width of the page: (812 - 16) / 2 = 398 for each field.
    constexpr Vec2 Size{(Width - Gap) / 2, FieldHeight};
    const auto add = [&](const char* name, std::string_view key, float aside, UiInput::Options options) {
        options.FontSize = 25;
        InputField& field = UiInput::Create(name, page, {}, Ui::At(Ui::Top, {aside, y}, Size), std::move(options));
        // The placeholder is bound to a key instead of getting a fixed text, so that it can follow
        // the language.
        LocalizedText::Bind(*field.Object().Find("TextArea/Placeholder")->Get<Label>(), key);
        // Fields::SetInteractable looks for this group to dim and block the field.
        field.Object().Add<CanvasGroup>();
        return Ref(field);
    };
    // Distance of each field's middle from the centre of the page: (398 + 16) / 2 = 207. The left
    // field then reaches from -406 to -8 and the right one from 8 to 406, which leaves the gap of
    // 16.
    constexpr float Aside = (Size.x + Gap) / 2;
    return {add("Name", "account.username_hint", -Aside,
                {.CharacterLimit = LongestName, .Filter = UiInput::NameFilter(), .Icon = UiIcon::User}),
            add("Pass", "account.password_hint", Aside,
                {.CharacterLimit = LongestPassword, .Password = true, .Icon = UiIcon::Key})};
}

void AccountView::Build(RectTransform& body) {
    BuildStatus(body);
    // The status block is 104 high, so the tabs at -112 begin 8 below it. They are 56 high and end
    // at -168, 12 above the pages.
    UiTabs& tabs = UiTabs::Create(
        "Tabs", body, {{"account.tab.link", UiIcon::Link}, {"account.tab.signin", UiIcon::Key}}, Down(-112, {560, 56}));
    RectTransform& link = Ui::CreateRect("LinkPage", body, Down(-180, {Width, 270}));
    RectTransform& enter = Ui::CreateRect("SignInPage", body, Down(-180, {Width, 270}));
    BuildLinkPage(link);
    BuildSignInPage(enter);
    // The numbers follow the order of the tabs above: 0 is for linking and 1 is for signing in.
    // Both pages lie in the same place.
    tabs.SetPage(0, link);
    tabs.SetPage(1, enter);
    // Must come last, because Refresh uses the widgets of both pages without testing them, except
    // for the Google button.
    Refresh();
}

void AccountView::BuildStatus(RectTransform& body) {
    constexpr Vec2 Size{Width, 104};
    // The texts reach from 92 to 572. The retry button is 220 wide and ends 16 before the right
    // edge, so it begins at 576 and the texts stay clear of it.
    constexpr float TextStart = 92, TextWidth = Width - 332;
    RectTransform& block = Ui::CreateInset("Status", body, true, 28, Down(0, Size)).Rect();
    statusIcon =
        Ui::CreateIcon("Icon", block, UiIcon::Cloud, {.Anchor = Ui::Left, .Position = {50, 0}, .Size = Vec2(40)});
    // Creates an empty line of text and returns its LocalizedText, which ShowStatus later gives a
    // function that builds the text.
    const auto line = [&](const char* name, const UiText& text, float y, float height, float alpha) {
        Label& label = Ui::CreateLabel(
            name, block, {}, text,
            {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {TextStart, y}, .Size = {TextWidth, height}});
        label.SetTint(Color::White.WithAlpha(alpha));
        return Ref(LocalizedText::Of(label));
    };
    statusTitle = line("Title", {UiTheme::PillLook(), 27, Ui::LeftOnCapitals, 0.65f}, 27, 34, 1);
    statusSub = line("Sub", {UiTheme::BodyOnDark(), 19, Ui::LeftOnCapitals, 0.7f}, -4, 28, 0.9f);
    methods = line("Methods", {UiTheme::BodyOnDark(), 19, Ui::LeftOnCapitals, 0.7f}, -31, 26, 0.8f);
    KivvyIdBadge::Create(block, Ui::At(Ui::TopRight, {-16, -12}, {0, 32}));
    retry = Ui::CreateButton("Retry", block, {"online.retry", UiArt::Teal, UiIcon::Reroll},
                             {.Anchor = Ui::Right, .Pivot = Ui::Right, .Position = {-16, -20}, .Size = {220, 46}});
    retry->Clicked = [button = retry] {
        // Blocks a second press at once, before the attempt begins. ShowStatus enables the button
        // again at a later refresh.
        button->SetInteractable(false);
        OnlineServices::RetryAsync().Detach();
    };
}

void AccountView::BuildLinkPage(RectTransform& page) {
    // Asked once, while the page is built. Without the row, the google button stays null, which is
    // why Refresh tests it.
    const bool hasGoogle = AccountPopup::GoogleOffered();
    if (hasGoogle) BuildGoogleRow(page);
    // The Google row is 60 high, so the fields begin 10 below it. Without the row they move up to
    // -16.
    linkTop = hasGoogle ? -70.0f : -16.0f;
    linkFields = AddFields(page, linkTop);
    // The zero position of this button and of the note below is only a start. ShowLink places
    // both, since they move when the fields are hidden.
    linkUser =
        Ui::CreateButton("LinkUser", page, {"account.link_username", UiArt::Green, UiIcon::Link}, Down(0, ActionSize));
    linkUser->Clicked = [this] { AccountFlows::LinkUsernameAsync(this).Detach(); };
    Label& note = Note("Note", page, "account.password_rules", 19, Down(0, {ActionSize.x, 60}));
    linkNote = LocalizedText::Of(note);
}

void AccountView::BuildGoogleRow(RectTransform& page) {
    // The texts reach from 76 to 598, and the button at the right begins at 812 - 12 - 190 = 610.
    constexpr float Height = 60, TextStart = 76, TextWidth = Width - 290, Ball = 44;
    RectTransform& row = Ui::CreateRect("Google", page, Down(0, {Width, Height}));
    Ui::CreateInset("Well", row, false, 24, {.Size = {Width, Height}});
    Image& ball =
        Ui::CreateDisc("Ball", row, UiArt::Red, {.Anchor = Ui::Left, .Position = {40, 0}, .Size = Vec2(Ball)});
    Ui::CreateIcon("Icon", ball.Rect(), UiIcon::Globe, {.Position = {0, 1}, .Size = Vec2(0.54f * Ball)});
    Ui::CreateLocLabel("Title", row, "account.google", {UiTheme::HeadingOnLight(), 24, Ui::LeftOnCapitals, 0.7f},
                       {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {TextStart, 12}, .Size = {TextWidth, 30}});
    Ui::CreateLocLabel("Caption", row, "account.google_caption",
                       {UiTheme::CaptionOnLight(), 18, Ui::LeftOnCapitals, 0.7f},
                       {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {TextStart, -14}, .Size = {TextWidth, 26}});
    google = Ui::CreateButton("Button", row, {"account.link", UiArt::Red, UiIcon::Link},
                              Ui::At(Ui::Right, {-12, 0}, {190, 44}));
    google->Clicked = [] { AccountFlows::LinkGoogleAsync().Detach(); };
}

void AccountView::BuildSignInPage(RectTransform& page) {
    Note("Text", page, "account.signin_hint", 20, Down(2, {Width - 60, 50}));
    // The fields are 54 high and end at -114, 12 above the sign-in button, which itself ends at
    // -184.
    signFields = AddFields(page, -60);
    signIn = Ui::CreateButton("SignIn", page, {"account.signin", UiArt::Blue, UiIcon::Key}, Down(-126, ActionSize));
    signIn->Clicked = [this] { AccountFlows::SignInAsync(this).Detach(); };
    warning = Note("Warn", page, "account.signin_warning", 19, Down(-198, {ActionSize.x, 60}));
    // Overlaps the warning on purpose; Refresh shows one of the two at a time.
    signOut =
        Ui::CreateButton("SignOut", page, {"account.signout", UiArt::White, UiIcon::Close}, Down(-206, {320, 50}));
    signOut->Clicked = [] {
        // SignOutAsync doesn't ask, so the question has to be here.
        UiPopups::Confirm("account.signout_title", "account.signout_message", {}, "account.signout",
                          [] { AccountFlows::SignOutAsync().Detach(); });
    };
}

void AccountView::Refresh() {
    const AccountInfo* account = OnlineServices::Account();
    // Linking and signing in need the online service. While an action runs, canAct is false
    // although canLink may still be true.
    const bool canLink = OnlineServices::HasOtherPlayers(), canAct = canLink && !AccountFlows::Busy();
    ShowStatus(account);
    if (google) ShowGoogle(account, canAct);
    ShowLink(account, canAct);
    signIn->SetInteractable(canAct);
    signFields.SetInteractable(canLink);
    // A device account has nothing to sign out from, so the button appears only while the player
    // uses another kind of account.
    const bool isAway = account && !account->IsDeviceAccount;
    signOut->SetVisible(isAway);
    // The sign-out button takes the place of this note. Signing in asks for confirmation anyway.
    warning->Object().SetActive(!isAway);
    signOut->SetInteractable(canAct);
}

void AccountView::ShowStatus(const AccountInfo* account) {
    const bool isOnline = OnlineServices::IsOnline();
    Ui::ShowIcon(*statusIcon, isOnline ? UiIcon::Cloud : UiIcon::CloudOff, 40);
    statusIcon->SetTint(OnlineServices::StatusColor());
    // The texts are built again when the language changes. The account may have changed by then, so they use a copy.
    const std::optional<AccountInfo> shown = account ? std::optional(*account) : std::nullopt;
    // The pointer given to AccountName refers to the copy inside the function, so it stays valid
    // for as long as the function is kept.
    statusTitle->SetBuilder([key = OnlineServices::StatusKey(), shown] {
        return fmt::format("{}{}{}", Loc::Get(key), Dot, AccountName(shown ? &*shown : nullptr));
    });
    // Measured at the refresh and then kept, so the shown age doesn't grow until the next refresh.
    // The lower limit of 0 covers a device clock that is behind the time of the last sync.
    const std::int64_t age = std::max<std::int64_t>(0, Clock::UtcSeconds() - CloudSync::LastSyncUtc());
    statusSub->SetBuilder([id = ShortId(account), isOnline, age] {
        return fmt::format("{}{}{}", Loc::Format("account.player_id", {id}), Dot, SyncText(isOnline, age));
    });
    methods->SetBuilder([shown] { return AccountPopup::MethodsLine(shown ? &*shown : nullptr); });
    // Offered only if a press can help: the device is offline, no attempt is running, and there is
    // an online provider to connect to.
    retry->SetVisible(!isOnline && OnlineServices::Status() != BackendStatus::Connecting
                      && Backend::HasOnlineProvider());
    retry->SetInteractable(!AccountFlows::Busy());
}

void AccountView::ShowGoogle(const AccountInfo* account, bool canAct) {
    const bool isLinked = account && account->Has(AuthProvider::Google);
    google->SetStyle(isLinked ? UiArt::Grey : UiArt::Red, google->Root().Size().y / 2);
    google->SetLabelKey(isLinked ? "account.linked" : "account.link");
    google->SetIcon(isLinked ? UiIcon::Check : UiIcon::Link);
    // A linked button only reports the state, so it stays disabled even when actions are allowed.
    google->SetInteractable(canAct && !isLinked);
}

void AccountView::ShowLink(const AccountInfo* account, bool canAct) {
    // True only if there is an account, so the username can be read below without another test for
    // null.
    const bool isLinked = account && account->Has(AuthProvider::Username);
    linkUser->SetStyle(isLinked ? UiArt::Grey : UiArt::Green, linkUser->Root().Size().y / 2);
    if (isLinked)
        linkUser->SetLabelKey("account.linked_as", {account->Username});
    else
        linkUser->SetLabelKey("account.link_username");
    linkUser->SetIcon(isLinked ? UiIcon::Check : UiIcon::Link);
    linkUser->SetInteractable(canAct && !isLinked);
    // With a Google row, linkTop is -70. The button is then at -70 - 54 - 12 = -136, or at -70 if
    // the username is linked.
    const float below = isLinked ? linkTop : linkTop - FieldHeight - 12; // moves up when the fields are hidden
    linkUser->Root().SetPosition({0, below});
    // The note follows 10 below the button, which is 58 high: a button at -136 puts it at -204,
    // where its height of 60 still fits on the page of 270.
    linkNote->Text()->Rect().SetPosition({0, below - ActionSize.y - 10});
    LinkName().Object().SetActive(!isLinked);
    LinkPass().Object().SetActive(!isLinked);
    linkFields.SetInteractable(canAct);
    // A linked username comes first, even offline. Otherwise the note gives the password rules, or
    // says that linking needs a connection.
    linkNote->Set(isLinked                            ? "account.linked_note"
                  : OnlineServices::HasOtherPlayers() ? "account.password_rules"
                                                      : "account.link_offline");
}
