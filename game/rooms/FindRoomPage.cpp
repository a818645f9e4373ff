/*
 * Shows the public rooms in two columns and reloads them every few seconds. Build creates the
 * widgets and starts the first Load; Update counts down to the next one. Load hands the answer to
 * Show, which passes each room to the kept rows, and these call AddRow only where the content has
 * changed. `loading` and `joining` stop a second load or join from starting and pause the
 * countdown. A successful Join replaces this page with the room page.
 */
#include "game/rooms/FindRoomPage.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "game/backend/Backend.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/PlayerMascot.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/ModePicture.h"
#include "game/rooms/RoomPlayers.h"
#include "game/rooms/WaitingDots.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr float AutoRefreshSeconds = 5;
// Two rows and the gap take 1396 units, which fits the list's width of 1420.
constexpr Vec2 RowSize{690, 156};
constexpr float Gap = 16;

// Places an element by its left edge and vertical middle, so elements of different heights line up
// on the same y.
UiPlace FromLeft(Vec2 corner, Vec2 position, Vec2 size) {
    return {.Anchor = corner, .Pivot = Ui::Left, .Position = position, .Size = size};
}

const ModeDef& ModeOf(const PublicRoomInfo& room) {
    const ModeDef* mode = ModeCatalog::Find(room.Mode);
    // A room from a newer version of the game may have an unknown mode.
    return mode ? *mode : ModeCatalog::Modes().front();
}

// The text by which the kept rows notice a change. A value that is missing here can change without
// its row being rebuilt, so anything new that AddRow shows belongs here too.
std::string Describe(const PublicRoomInfo& room) {
    return fmt::format("{}|{}|{}|{}|{}|{}|{}|{}|{}", room.Id, room.Code, room.Players, room.Capacity, room.LevelMin,
                       room.LevelMax, room.CanJoin, room.Mode, room.HostName);
}
} // namespace

void FindRoomPage::Build(RectTransform& frame, Vec2 size) {
    RectTransform& card = MenuUi::Panel("Rooms", frame, UiArt::CardStyle, {.Size = {size.x, 700}});
    BuildHead(card);
    list = MenuUi::ScrollList("List", card, Ui::At(Ui::Bottom, {0, 30}, {size.x - 60, 576})).Content;
    BuildEmpty(card);
    BuildFailed(card);
    waiting = WaitingDots::Add(card, {0, -20}, 44);
    // Comes last because Load and Show use the widgets built above.
    Load().Detach();
}

void FindRoomPage::BuildHead(RectTransform& card) {
    constexpr float Line = -58;
    const MenuUi::ChipParts chip =
        MenuUi::Chip("Level", card, {UiIcon::Star, "findroom.level_unknown", UiArt::Dark, 24},
                     FromLeft(Ui::TopLeft, {36, Line}, {330, 54}));
    chip.Icon->SetTint({1, 0.88f, 0.35f});
    level = chip.Text;
    levelHint = Ui::CreateLabel("LevelHint", card, {}, {UiTheme::BodyOnDark(), 20, Ui::LeftOfCenter, 0.7f, true},
                                FromLeft(Ui::TopLeft, {388, Line}, {600, 52}));
    levelHint->SetTint(Color::White.WithAlpha(0.85f));
    Label& next =
        Ui::CreateLabel("Auto", card, {}, {UiTheme::BodyOnDark(), 20, {TextAlign::Right, TextAnchor::Geometry}, 0.6f},
                        {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-118, Line}, .Size = {340, 40}});
    next.SetTint(Color::White.WithAlpha(0.75f));
    MenuUi::LiveText(next, [this] {
        if (loading) return Loc::Get("findroom.loading_short");
        // Rounds up, so 4.2 seconds read as 5. The lower bound keeps the text at 1 when the timer
        // has reached 0.
        return Loc::Format("findroom.auto_refresh", {std::max(1, static_cast<int>(std::ceil(timer)))});
    });
    refresh = Ui::CreateIconButton("Refresh", card, UiIcon::Reroll, UiArt::Teal, 72,
                                   {.Anchor = Ui::TopRight, .Position = {-72, Line}});
    refresh->Clicked = [this] { Reload(); };
}

// Builds a message that starts hidden. Show switches the empty one and Load the error; the error
// needs that no load has succeeded yet, so the two don't appear together.
RectTransform& FindRoomPage::AddState(RectTransform& card, std::string_view titleKey, std::string_view textKey) {
    RectTransform& state =
        Ui::CreateRect("State_" + std::string(titleKey), card, {.Position = {0, -30}, .Size = {900, 520}});
    Ui::CreateLocLabel("Title", state, titleKey, {UiTheme::HeadingOnCard(), 36, Ui::OnCapitals, 0.6f},
                       {.Position = {0, -30}, .Size = {860, 46}});
    Ui::CreateLocLabel("Text", state, textKey, {UiTheme::BodyOnDark(), 24, Ui::FromTop, 0.7f, true},
                       {.Pivot = Ui::Top, .Position = {0, -62}, .Size = {760, 70}})
        .SetTint(Color::White.WithAlpha(0.88f));
    state.Object().SetActive(false);
    return state;
}

void FindRoomPage::BuildEmpty(RectTransform& card) {
    empty = AddState(card, "findroom.empty_title", "findroom.empty_text");
    PlayerMascot::Create(*empty, 200, {0, 20}).LookAt({0.4f, 0.5f});
}

void FindRoomPage::BuildFailed(RectTransform& card) {
    failed = AddState(card, "findroom.error_title", "findroom.error_text");
    Ui::CreateIcon("Icon", *failed, UiIcon::CloudOff, {.Position = {0, 90}, .Size = Vec2(96)}, {1, 0.7f, 0.75f});
    Ui::CreateButton("Retry", *failed, {"findroom.retry", UiArt::Teal, UiIcon::Reroll},
                     {.Position = {0, -176}, .Size = Ui::ButtonArea(UiButtonSize::Medium, 320)})
        .Clicked = [this] {
        // Unlike the refresh button, a retry also looks for the server again before it reloads the
        // list.
        OnlineServices::LookForServer();
        Reload();
    };
}

void FindRoomPage::Update() {
    MenuPage::Update();
    // The countdown stands still during a load or a join. Load sets it back to the full interval
    // when it ends.
    if (IsClosing() || loading || joining) return;
    timer -= UiFx::FrameTime(0.1f);
    if (timer <= 0) Load().Detach();
}

void FindRoomPage::Reload() {
    timer = 0;
    Load().Detach();
}

Task<> FindRoomPage::Load() {
    // Only one load runs at a time. A call made meanwhile returns at once and the running load
    // goes on.
    if (std::exchange(loading, true)) co_return;
    refresh->SetInteractable(false);
    try {
        // If the request throws, Show isn't reached and the rows from the last load stay as they
        // are.
        Show(co_await Backend::Lobbies().ListPublicAsync());
        loadedOnce = true;
        failed->Object().SetActive(false);
    } catch (...) {
        OnlineServices::LogTrouble("Oda listesi alınamadı");
        // The error is shown only if there is no older room list to keep showing.
        failed->Object().SetActive(!loadedOnce);
    }
    // Reached after success and failure alike, since the catch above lets nothing through.
    // Otherwise `loading` would stay set and block each later load.
    loading = false;
    waiting->Object().SetActive(false); // the loading sign is only shown during the first load
    refresh->SetInteractable(true);
    timer = AutoRefreshSeconds;
}

void FindRoomPage::Show(const PublicRoomList& found) {
    LocalizedText::Bind(*level, "findroom.your_level", {found.Level});
    const int own = PlayerLevel::Level();
    // The hint about the cap appears if the answer says so or if its level is below the player's
    // own, for example 10 against 14.
    if (found.Capped || found.Level < own)
        LocalizedText::Bind(*levelHint, "findroom.level_capped", {own});
    else
        LocalizedText::Bind(*levelHint, "findroom.level_hint");

    std::size_t count = 0;
    for (const PublicRoomInfo& room : found.Rooms) {
        // A blocked host's room doesn't advance `count`, so it leaves no gap: with the second of
        // three rooms blocked, the others take places 0 and 1. If all are blocked, the empty
        // message shows.
        if (PlayerSafety::IsBlocked(room.HostId)) continue;
        // Rows are compared by place, not by room. When a room disappears, the rooms after it move
        // up and their rows are rebuilt.
        rows.Show(count, Describe(room), [&]() -> RectTransform& { return AddRow(room, count); });
        ++count;
    }
    rows.Keep(count);
    empty->Object().SetActive(count == 0);
    // Rounds up to whole lines of two: 5 rooms need 3 lines, which makes the content 3 * 172 + 10
    // = 526 high.
    const auto lines = static_cast<float>((count + 1) / 2);
    list->SetSizeDelta({list->SizeDelta().x, lines * (RowSize.y + Gap) + 10});
}

RectTransform& FindRoomPage::AddRow(const PublicRoomInfo& room, std::size_t place) {
    // Even places go left and odd ones right. Place 3 is on the right of the second line, at x =
    // 353 and y = -180.
    const float side = place % 2 == 0 ? -0.5f : 0.5f, line = static_cast<float>(place / 2);
    RectTransform& root =
        Ui::CreateRect(fmt::format("Room{}", place), *list,
                       Ui::At(Ui::Top, {side * (RowSize.x + Gap), -8 - line * (RowSize.y + Gap)}, RowSize));
    if (!room.CanJoin) root.Object().Add<CanvasGroup>().SetAlpha(0.86f);
    RectTransform& card = Ui::CreatePanel("Bg", root, UiArt::Navy, {.Size = RowSize}).Root;

    constexpr float PictureWidth = 196, TextStart = 240;
    const ModeDef& mode = ModeOf(room);
    const UiKit::FaceWindow face = MenuUi::InsetForRim(UiKit::Window(KitShape::Plate, RowSize));
    const Vec2 pictureSize{PictureWidth, face.Area.Height};
    ModePicture::Show(MenuUi::PictureWindow(
                          "Mode", card, face.CornerRadius, face.CornerRadius, {0.2f, 0.1f, 0.45f},
                          {.Position = {face.Area.X + PictureWidth / 2, face.Area.Center().y}, .Size = pictureSize}),
                      mode);
    Label& host = Ui::CreateLabel("Host", card, {}, {UiTheme::PillLook(), 29, Ui::LeftOnCapitals, 0.5f},
                                  FromLeft(Ui::TopLeft, {TextStart, -42}, {246, 40}));
    host.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    LocalizedText::Bind(host, "findroom.host_room", {OnlineServices::DisplayName(room.HostName, room.HostId)});
    Ui::CreateLocLabel("ModeName", card, mode.NameKey, {UiTheme::BodyOnDark(), 22, Ui::LeftOfCenter, 0.7f},
                       FromLeft(Ui::TopLeft, {TextStart, -76}, {248, 30}));

    const auto foot = [](float x, float width) { return FromLeft(Ui::BottomLeft, {x, 44}, {width, 42}); };
    const MenuUi::ChipParts players =
        MenuUi::Chip("Players", card, {UiIcon::Users, {}, UiArt::Dark, 21}, foot(TextStart, 118));
    RoomPlayers::ShowCount(players.Text, room.Players, room.Capacity);
    // A limit of 0 at both ends means that the room is open to all levels, so no chip is shown.
    if (room.LevelMin > 0 || room.LevelMax > 0) {
        const MenuUi::ChipParts limit =
            MenuUi::Chip("Limit", card, {UiIcon::Star, {}, room.CanJoin ? UiArt::Orange : UiArt::Red, 19},
                         foot(TextStart + 128, 196));
        // Copies the limits because the text function outlives this call, while `room` is only a
        // reference into the answer. The join button below copies the code for the same reason.
        LocalizedText::Bind(limit.Text,
                            [low = room.LevelMin, high = room.LevelMax] { return RoomSession::LevelLabel(low, high); });
    }
    if (room.CanJoin)
        Ui::CreateButton("Join", card, {"room.join", UiArt::Green, UiIcon::Forward},
                         {.Anchor = Ui::Right, .Pivot = Ui::Right, .Position = {-28, 28}, .Size = {162, 60}})
            .Clicked = [this, code = room.Code] { Join(code).Detach(); };
    else
        MenuUi::Chip("Locked", card, {UiIcon::Lock, "findroom.locked", UiArt::Ink, 22},
                     {.Anchor = Ui::Right, .Pivot = Ui::Right, .Position = {-28, 28}, .Size = {162, 54}});
    return root;
}

// Takes the code by value: the row whose button started the join may be rebuilt while this
// coroutine waits, and the handler's copy would go with it.
Task<> FindRoomPage::Join(std::string code) {
    if (joining || RoomSession::Busy()) co_return;
    joining = true;
    // The old room is left completely before joining the new one. If the join then fails, the
    // player is in neither.
    if (RoomSession::InRoom()) co_await RoomSession::LeaveAsync();
    const bool isIn = co_await RoomSession::JoinAsync(code);
    joining = false;
    if (!isIn) {
        timer = 0; // joining failed, so the room list is outdated: reload it now
        co_return;
    }
    UiToasts::ShowKey("room.joined_toast", ToastKind::Success, {RoomSession::Code()});
    if (IsClosing()) co_return; // the player has closed the page while joining the room
    // Fetched before ClosePage because the menu is still needed once this page has been closed.
    MainMenu& menu = Menu();
    menu.ClosePage();
    menu.OpenPage<CustomRoomPage>();
}
