/*
 * Builds a card with the player's own code, a field that sends friend requests, and a note about
 * the connection. Submitting the field or pressing the add button starts Submit, which waits for
 * FriendsHub and passes the result to ShowResult for the status line. After a success it also
 * clears the field and calls Sent. RefreshOnline runs once after the widgets are built and again
 * at each change of OnlineServices, and adapts the code, the copy button and the note.
 */
#include "game/social/friends/FriendCodeCard.h"

#include "engine/base/Unicode.h"
#include "engine/ui/InputField.h"
#include "game/backend/FriendCodes.h"
#include "game/menu/MenuPage.h"
#include "game/menu/UiTickers.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/social/friends/FriendsPage.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/LocalizedText.h"

namespace {
constexpr float Width = 498, WellHeight = 96, WellRadius = 34;
constexpr Color Good{0.6f, 1, 0.55f}, Bad{1, 0.55f, 0.6f};
constexpr float Left = 36;

// Text keys of the messages for requests that failed.
constexpr struct {
    FriendAddResult Result;
    const char* Key;
} Refusals[] = {
    {FriendAddResult::Self, "friends.status.self"},       {FriendAddResult::Duplicate, "friends.status.duplicate"},
    {FriendAddResult::Full, "friends.status.full"},       {FriendAddResult::NotFound, "friends.status.not_found"},
    {FriendAddResult::Offline, "friends.status.offline"}, {FriendAddResult::Failed, "friends.status.failed"}};

// Returns the row rather than the inset, so callers place their widgets in a rect of the same size
// as the well.
RectTransform& AddWell(const char* name, RectTransform& card, const UiPlace& place) {
    RectTransform& row = Ui::CreateRect(name, card, place);
    Ui::CreateInset("Well", row, true, WellRadius, {.Size = place.Size});
    return row;
}
} // namespace

FriendCodeCard& FriendCodeCard::Create(RectTransform& frame) {
    RectTransform& root = Ui::CreatePanel("Code", frame, UiArt::CardStyle, Ui::At(Ui::Left, {0, 0}, {570, 700})).Root;
    FriendCodeCard& card = root.Object().Add<FriendCodeCard>();
    card.BuildCode(root);
    card.BuildField(root);
    card.BuildNote(root);
    // The direct call to RefreshOnline after this is needed as well: BuildNote leaves the icon,
    // title and text empty, and they would stay so until the first change of the connection.
    OnlineServices::Changed.Add(&card, [&card] { card.RefreshOnline(); });
    card.RefreshOnline();
    return card;
}

void FriendCodeCard::BuildCode(RectTransform& card) {
    MenuPage::Heading(card, "friends.your_code", UiIcon::User, {Left, -30}, Width);
    RectTransform& row = AddWell("CodeRow", card, Ui::At(Ui::Top, {0, -84}, {Width, WellHeight}));
    const TextLook gilded = UiTheme::CandyLook(UiTheme::PurpleDeep).WithGradient(Color::White, {1, 0.85f, 0.4f});
    code = Ui::CreateLabel("Code", row, {}, {gilded, 46, Ui::LeftOfCenter, 0.6f},
                           Ui::At(Ui::Left, {26, 2}, {Width - 128, 74}));
    code->Restyle([](TextStyle& style) { style.CharacterSpacing = 3; });
    // Bound to a function instead of a key because the label shows either a localized message or
    // the code itself. RefreshOnline has to refresh it when the connection changes.
    LocalizedText::Bind(*code,
                        [] { return FriendsHub::Offline() ? Loc::Get("friends.code_offline") : FriendsHub::MyCode(); });
    copy =
        Ui::CreateIconButton("Copy", row, UiIcon::Copy, UiArt::Teal, 72, {.Anchor = Ui::Right, .Position = {-50, 0}});
    copy->Clicked = &FriendsPage::CopyCode;
    Ui::CreateLocLabel("Share", card, "friends.share_hint", {UiTheme::BodyOnDark(), 21, Ui::LeftFromTop, 0.7f, true},
                       Ui::At(Ui::Top, {0, -190}, {Width, 54}))
        .SetTint(Color::White.WithAlpha(0.88f));
}

void FriendCodeCard::BuildField(RectTransform& card) {
    MenuPage::Heading(card, "friends.add_title", UiIcon::Plus, {Left, -246}, Width);
    field = UiInput::Create("Field", card, {}, {.Anchor = Ui::Top, .Position = {0, -346}, .Size = {Width, 84}},
                            {.CharacterLimit = 32, .FontSize = 36, .Filter = UiInput::NameFilter()});
    LocalizedText::Bind(*field->Object().FindDeep("Placeholder")->Get<Label>(), "friends.input_hint");
    // Submitting the field and pressing the button below start the same coroutine, so the `adding`
    // flag covers both and one request runs at a time.
    field->Submitted.Add(this, [this](const std::string&) { Submit().Detach(); });
    add = Ui::CreateButton("Add", card, {"friends.add", UiArt::Jade, UiIcon::Plus},
                           {.Anchor = Ui::Top, .Position = {0, -432}, .Size = {Width, 58}});
    add->Clicked = [this] { Submit().Detach(); };
    statusIcon = Ui::CreateImage("StatusIcon", card, nullptr, Color::White,
                                 {.Anchor = Ui::TopLeft, .Position = {Left + 16, -494}, .Size = Vec2(30)});
    statusIcon->SetKeepsAspect(true);
    // The text starts at 36 + 42 = 78 and is 498 - 46 = 452 wide, so it ends at 530 of the card's
    // 570 units. The left pivot centres it vertically on -494, the height given to the icon.
    status = Ui::CreateLabel(
        "Status", card, {}, {UiTheme::BodyOnDark(), 22, Ui::LeftOfCenter, 0.65f, true},
        {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {Left + 42, -494}, .Size = {Width - 46, 56}});
    SetStatus("friends.status.hint", UiIcon::Info, Color::White);
}

void FriendCodeCard::BuildNote(RectTransform& card) {
    // The texts start at 90 and are 388 wide, which leaves 20 units to the right edge of the well.
    constexpr float TextStart = 90, TextWidth = Width - 110;
    RectTransform& note = AddWell("Note", card, Ui::At(Ui::Bottom, {0, 34}, {Width, WellHeight}));
    noteIcon = Ui::CreateImage("Icon", note, nullptr, Color::White,
                               {.Anchor = Ui::Left, .Position = {50, 0}, .Size = Vec2(48)});
    noteIcon->SetKeepsAspect(true);
    noteTitle = Ui::CreateLabel("Title", note, {}, {UiTheme::PillLook(), 25, Ui::LeftOfCenter, 0.6f},
                                Ui::At(Ui::Left, {TextStart, 18}, {TextWidth, 32}));
    noteText = Ui::CreateLabel("Text", note, {}, {UiTheme::BodyOnDark(), 20, Ui::LeftOfCenter, 0.7f, true},
                               Ui::At(Ui::Left, {TextStart, -17}, {TextWidth, 34}));
    noteText->SetTint(Color::White.WithAlpha(0.9f));
}

// Reads the current state instead of being told what changed, so it can run at any time, but only
// after all three Build methods, since it uses widgets from the code row and the note.
void FriendCodeCard::RefreshOnline() {
    const bool isOffline = FriendsHub::Offline();
    LocalizedText::Of(*code).Refresh();
    Ui::ShowIcon(*noteIcon, isOffline ? UiIcon::CloudOff : UiIcon::Cloud, 30);
    noteIcon->SetTint(OnlineServices::StatusColor().WithAlpha(0.85f));
    LocalizedText::Bind(*noteTitle, OnlineServices::StatusKey());
    LocalizedText::Bind(*noteText, isOffline ? "friends.online_note" : "friends.online_note_live");
    // While offline the label shows a message instead of a code, so there is nothing to copy.
    copy->SetInteractable(!isOffline);
}

void FriendCodeCard::SetStatus(std::string_view key, UiIcon icon, Color color) {
    LocalizedText::Bind(*status, key);
    status->SetTint(color);
    Ui::ShowIcon(*statusIcon, icon, 22);
    statusIcon->SetTint(color);
}

Task<> FriendCodeCard::Submit() {
    // std::exchange returns the old flag: the first call gets false and goes on, a call during a
    // running request gets true and ends here.
    if (std::exchange(adding, true)) co_return;
    add->SetInteractable(false);
    // Copied before the wait, because the field stays editable meanwhile and the toast has to name
    // the code that was sent.
    const std::string typed = field->Text();
    SetStatus("friends.status.sending", UiIcon::Clock, Color::White);
    const FriendAddResult result = co_await FriendsHub::AddAsync(typed);
    // The lock is lifted before the result is examined, so the player can try again after a
    // refusal too.
    adding = false;
    add->SetInteractable(true);
    ShowResult(result);
    // After a refusal the typed text stays in the field, ready to be corrected.
    if (result != FriendAddResult::Added) co_return;
    // Normalize may yield no code; the toast then shows the typed text without the spaces around
    // it.
    const std::optional<std::string> friendCode = FriendCodes::Normalize(typed);
    UiToasts::ShowKey("friends.request_sent", ToastKind::Success,
                      {friendCode ? FriendCodes::Pretty(*friendCode) : std::string(Unicode::Trim(typed))});
    field->SetText({});
    if (Sent) Sent();
}

// A success returns before the shake and the sound, which all refusals share.
void FriendCodeCard::ShowResult(FriendAddResult result) {
    if (result == FriendAddResult::Added) return SetStatus("friends.status.sent", UiIcon::Check, Good);
    UiShake::Begin(field->Object());
    Sfx::Play(SfxId::Locked);
    for (const auto& [refusal, key] : Refusals)
        if (refusal == result)
            return SetStatus(key, result == FriendAddResult::Offline ? UiIcon::CloudOff : UiIcon::Alert, Bad);
    // Reached by results that Refusals doesn't list; they are reported as an invalid code, and
    // only they trigger the haptic impact. A new result needs an entry in the table to get its own
    // message.
    SetStatus("friends.status.invalid", UiIcon::Alert, Bad);
    Haptics::Impact(false);
}
