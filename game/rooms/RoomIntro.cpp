/*
 * Builds the screen for a player without a room and runs the requests that create or join one. The
 * buttons lead to two coroutines, which check the session, show progress in a shared status line,
 * wait for RoomSession and then report success or failure. Creating first passes through
 * RoomCreateDialog, whose callback starts OpenRoom; finding a public room opens another page
 * instead. RoomSession's busy state locks the buttons and is checked again by the methods that
 * start a request.
 */
#include "game/rooms/RoomIntro.h"

#include "engine/base/Unicode.h"
#include "engine/ui/InputField.h"
#include "game/backend/rest/ApiClient.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/PlayerMascot.h"
#include "game/menu/UiTickers.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/FindRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/scene/sound/Haptics.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

namespace {
constexpr std::size_t ShortestCode = 4; // shortest accepted room code, in characters
constexpr Color Trouble{1, 0.55f, 0.6f};

// Tells a missing connection from a refused request after creating a room has failed. Online, the
// server has to answer; offline, other players have to be present.
bool ReachesOthers() { return OnlineServices::IsOnline() ? ApiClient::Reachable() : OnlineServices::HasOtherPlayers(); }
} // namespace

RectTransform& RoomIntro::Create(MenuPage& page, RectTransform& frame, Vec2 size) {
    RectTransform& root = Ui::CreateRect("Intro", frame, {.Size = size});
    RoomIntro& intro = root.Object().Add<RoomIntro>();
    intro.page = page;
    intro.BuildOpen(MenuUi::Panel("Create", root, MenuUi::CardOf(UiArt::Purple), Ui::At(Ui::Left, {0, 0}, {620, 700})));
    RectTransform& join = MenuUi::Panel("Join", root, UiArt::CardStyle, Ui::At(Ui::Right, {0, 0}, {830, 700}));
    intro.BuildJoin(join);
    // Shares the card with BuildJoin. The status line there ends at 356 + 18 = 374 from the top,
    // and this part starts at 700 - 44 - 236 = 420.
    intro.BuildFind(join, page);
    RoomSession::Changed.Add(&intro, [&intro] { intro.Refresh(); });
    // Needs the buttons from all three build methods, because it dereferences each of them.
    intro.Refresh();
    return root;
}

void RoomIntro::BuildOpen(RectTransform& card) {
    Ui::CreateImage("Rays", card, UiArt::Rays(), {1, 0.9f, 1, 0.22f}, {.Position = {0, 70}, .Size = Vec2(560)})
        .Object()
        .Add<UiSpinner>()
        .Speed = 6;
    Ui::CreateRibbon("Ribbon", card, "room.create_title", UiArt::Gold, Ui::AtTopEdge({0, 0}, {460, 96}), 48);
    BootMascot& mascot = PlayerMascot::Create(card, 250, {0, -10});
    mascot.Object().GetOrAdd<UiOverhang>();
    mascot.IdleHopStrength = 380;
    mascot.Happy(0.8f);
    Ui::CreateLocLabel("Text", card, "room.create_hint", {UiTheme::BodyOnDark(), 26, Ui::Centered, 0.7f, true},
                       {.Position = {0, -134}, .Size = {510, 96}});
    createButton = Ui::CreateButton("Create", card, {"room.create", UiArt::Green, UiIcon::Door},
                                    Ui::At(Ui::Bottom, {0, 48}, Ui::ButtonArea(UiButtonSize::Large, 500)));
    createButton->Clicked = [this] { OpenDialog(); };
}

void RoomIntro::BuildJoin(RectTransform& card) {
    MenuPage::Heading(card, "room.join_title", UiIcon::Key, {40, -34}, 750);
    Ui::CreateLocLabel("Hint", card, "room.join_hint", {UiTheme::BodyOnDark(), 23, Ui::LeftOfCenter, 0.6f},
                       Ui::AtTopEdge({0, -106}, {740, 40}));
    code =
        UiInput::Create("Code", card, "ABC123", Ui::AtTopEdge({0, -186}, {750, 104}),
                        {.CharacterLimit = 8, .FontSize = 50, .Filter = UiInput::CodeFilter(), .Icon = UiIcon::Door});
    // The typed text and the placeholder get the same alignment and spacing, so they look alike.
    // The names must match children of the input field, as the results are dereferenced directly.
    for (const char* part : {"Text", "Placeholder"})
        code->Object().FindDeep(part)->Get<Label>()->Restyle([](TextStyle& style) {
            style.Align = TextAlign::Center;
            style.CharacterSpacing = 12;
        });
    // Submitting from the field bypasses the button and its disabled state, which is why JoinRoom
    // checks Busy itself. It also reads the text from the field, so the argument isn't needed.
    code->Submitted.Add(this, [this](const std::string&) { JoinRoom().Detach(); });
    joinButton = Ui::CreateButton("JoinButton", card, {"room.join", UiArt::Blue, UiIcon::Forward},
                                  Ui::AtTopEdge({0, -290}, Ui::ButtonArea(UiButtonSize::Medium, 750)));
    joinButton->Clicked = [this] { JoinRoom().Detach(); };
    statusIcon = Ui::CreateIcon("StatusIcon", card, UiIcon::Info,
                                {.Anchor = Ui::TopLeft, .Position = {62, -356}, .Size = Vec2(24)});
    status = Ui::CreateLabel("Status", card, {}, {UiTheme::BodyOnDark(), 22, Ui::LeftOfCenter, 0.7f},
                             {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {86, -356}, .Size = {690, 36}});
    // Comes last because Say writes to both the status label and its icon.
    Say("room.status.hint", UiIcon::Info);
}

void RoomIntro::BuildFind(RectTransform& card, MenuPage& from) {
    constexpr Vec2 Size{750, 236};
    RectTransform& root = Ui::CreateRect("Find", card, Ui::At(Ui::Bottom, {0, 44}, Size));
    Ui::CreateInset("Well", root, true, 40, {.Size = Size});
    Ui::CreateIcon("Globe", root, UiIcon::Globe, {.Anchor = Ui::TopLeft, .Position = {54, -48}, .Size = Vec2(38)},
                   {0.6f, 0.95f, 1});
    Ui::CreateLocLabel("Title", root, "findroom.intro_title", {UiTheme::HeadingOnCard(), 32, Ui::LeftOnCapitals, 0.6f},
                       {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {92, -47}, .Size = {630, 42}});
    Ui::CreateLocLabel("Text", root, "findroom.intro_text", {UiTheme::BodyOnDark(), 22, Ui::LeftFromTop, 0.7f, true},
                       Ui::At(Ui::TopLeft, {34, -84}, {682, 58}))
        .SetTint(Color::White.WithAlpha(0.88f));
    findButton = Ui::CreateButton("FindButton", root, {"findroom.open", UiArt::Teal, UiIcon::Globe},
                                  Ui::At(Ui::Bottom, {0, 24}, Ui::ButtonArea(UiButtonSize::Medium, 694)));
    findButton->Clicked = [this, menu = Ref(from.Menu())] {
        // The message appears in the status line of the join part, since this part has none of its
        // own.
        if (!OnlineServices::IsReady()) return Complain("room.status.offline", UiIcon::CloudOff);
        if (menu) menu->OpenPage<FindRoomPage>();
    };
}

void RoomIntro::Refresh() {
    for (const Ref<UiButton>& button : {createButton, joinButton, findButton})
        button->SetInteractable(!RoomSession::Busy());
}

// Resets both tints to white, so that an ordinary message after a complaint doesn't keep the
// colour of the complaint.
void RoomIntro::Say(std::string_view key, UiIcon icon) {
    LocalizedText::Bind(*status, key);
    status->SetTint(Color::White);
    Ui::ShowIcon(*statusIcon, icon, 24);
    statusIcon->SetTint(Color::White);
}

void RoomIntro::Complain(std::string_view key, UiIcon icon) {
    // Say has to come first: it resets the tints and would otherwise wipe out the colour set
    // below.
    Say(key, icon);
    status->SetTint(Trouble);
    statusIcon->SetTint(Trouble);
}

// For problems with the code itself: on top of the message, the input field shakes and the device
// gives haptic feedback. Being offline goes through Complain alone.
void RoomIntro::RefuseCode(std::string_view key) {
    Complain(key, UiIcon::Alert);
    UiShake::Begin(code->Object());
    Haptics::Impact(false);
}

void RoomIntro::OpenDialog() {
    if (RoomSession::Busy()) return;
    if (!OnlineServices::IsReady()) return Complain("room.status.offline", UiIcon::CloudOff);
    // An empty choice starts the dialog with a private room and no level limits. The callback
    // holds a Ref and checks it, because it runs only when the player confirms, and the intro may
    // be gone by then.
    RoomCreateDialog::Open(false, {}, [intro = Ref(*this)](const RoomCreateDialog::Choice& choice) {
        // The dialog covers only three of the options; the others keep their defaults.
        RoomCreateOptions options = RoomSession::DefaultOptions();
        options.IsPublic = choice.IsPublic;
        options.LevelMin = choice.LevelMin;
        options.LevelMax = choice.LevelMax;
        if (intro) intro->OpenRoom(options).Detach();
    });
}

// Takes the options by value, so that the coroutine has its own copy. The caller's variable is
// gone as soon as the callback returns, while this may still be waiting.
Task<> RoomIntro::OpenRoom(RoomCreateOptions options) {
    // Checked again although OpenDialog did so, because another request may have begun while the
    // dialog was open.
    if (RoomSession::Busy()) co_return;
    Say("room.status.creating", UiIcon::Clock);
    if (!co_await RoomSession::CreateAsync(options)) {
        if (!ReachesOthers()) co_return Complain("room.status.offline", UiIcon::CloudOff);
        co_return Complain("room.status.failed", UiIcon::Alert);
    }
    Say("room.status.hint", UiIcon::Info); // reset the status text for the next visit
    UiToasts::ShowKey("room.created_toast", ToastKind::Success, {RoomSession::Code()});
    // The page is tested after the wait, as it may have been closed meanwhile. Without a page or a
    // lobby, only the celebration is skipped.
    if (LobbyStage* lobby = page ? page->Menu().Lobby() : nullptr) lobby->Celebrate(0.8f);
}

Task<> RoomIntro::JoinRoom() {
    if (RoomSession::Busy()) co_return;
    std::string wanted(Unicode::Trim(code->Text()));
    // Dashes don't count towards the length: "AB-12" becomes "AB12" and is accepted, while "A-B-C"
    // has only three characters left and is refused.
    std::erase(wanted, '-');
    if (wanted.size() < ShortestCode) co_return RefuseCode("room.status.invalid");
    // The code is checked first, so a code that is too short is refused even without a connection.
    if (!OnlineServices::IsReady()) co_return Complain("room.status.offline", UiIcon::CloudOff);
    Say("room.status.joining", UiIcon::Clock);
    // Whatever made the request fail, the player is told that the room wasn't found. The typed
    // code stays in the field, so it can be corrected.
    if (!co_await RoomSession::JoinAsync(wanted)) co_return RefuseCode("room.status.not_found");
    Say("room.status.hint", UiIcon::Info);
    code->SetText({});
    UiToasts::ShowKey("room.joined_toast", ToastKind::Success, {RoomSession::Code()});
}
