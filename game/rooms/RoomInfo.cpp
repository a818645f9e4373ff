/*
 * Builds the card with the room's code, settings, mode and connection state, and keeps it in step
 * with the session. Create builds the fixed parts and subscribes to events; the mode area is added
 * by ShowRole once the player's role is known. Session changes run through Refresh and connection
 * changes through ShowConnection. Update does the work that has to wait for a frame or be polled:
 * fitting the mode names and noticing whether the server answers.
 */
#include "game/rooms/RoomInfo.h"

#include "engine/app/Clipboard.h"
#include "game/backend/rest/ApiClient.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/ModeCatalog.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/ModePicture.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Width = 408; // width of all elements on the card
// Four tiles fill the card's width exactly: 3 * 104.25 + 95.25 = 408, with a gap of 9 between
// them.
constexpr Vec2 ModeSize{95.25f, 71}, ModeStep{104.25f, 125}, ChoiceSize{404, 190};
constexpr int ModeColumns = 4;
constexpr float NameSize = 17, SmallestName = 11;
constexpr Color ChosenName{1, 0.86f, 0.32f};

UiPlace FromLeft(Vec2 position, Vec2 size) {
    return {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = position, .Size = size};
}

// Shows the mode's name and the team sizes: "Soccer 3v2".
void ShowName(Label& label, const ModeDef& mode) {
    const std::string split = RoomSession::TeamSplit(mode, RoomSession::Competitors());
    if (split.empty())
        LocalizedText::Bind(label, mode.NameKey);
    else
        LocalizedText::Bind(label, "room.mode_split", {LocKey{mode.NameKey}, split});
}

// Measures the words between spaces at the label's current font size. After the last word, `find`
// returns npos, which `min` turns into the text's length, so `from` ends up past the end and the
// loop stops. An empty text gives 0.
float WidestWord(const Label& label) {
    float widest = 0;
    const std::string& text = label.Text();
    for (std::size_t from = 0; from < text.size();) {
        const std::size_t end = std::min(text.find(' ', from), text.size());
        widest = std::max(widest, label.PreferredSize(std::string_view(text).substr(from, end - from)).x);
        from = end + 1;
    }
    return widest;
}
} // namespace

RoomInfo& RoomInfo::Create(CustomRoomPage& page, RectTransform& room) {
    RectTransform& card = MenuUi::Panel("Info", room, UiArt::CardStyle, Ui::At(Ui::Left, {0, 0}, {472, 700}));
    RoomInfo& info = card.Object().Add<RoomInfo>();
    info.BuildCode(card);
    MenuPage::Heading(card, "room.mode_title", UiIcon::Play, {32, -256}, Width);
    info.BuildConnection(card);
    Ui::CreateButton("Leave", card, {"room.leave", UiArt::Red, UiIcon::Close},
                     Ui::At(Ui::Bottom, {0, 36}, Ui::ButtonArea(UiButtonSize::Medium, Width)))
        .Clicked = [menu = Ref(page.Menu())] {
        if (menu) menu->ClosePage();
    };
    // The callbacks hold a plain reference to the component, so they must not run after it is
    // destroyed. Since they report only later changes, the first state is shown by the direct
    // calls below.
    RoomSession::Changed.Add(&info, [&info] { info.Refresh(); });
    OnlineServices::Changed.Add(&info, [&info] { info.ShowConnection(); });
    // Only sets a flag, so it doesn't matter whether the labels get their new texts before or
    // after this callback: Update measures them later.
    Loc::LanguageChanged.Add(&info, [&info] { info.namesChanged = true; });
    info.Refresh();
    info.ShowConnection();
    return info;
}

void RoomInfo::BuildCode(RectTransform& card) {
    constexpr Vec2 RowSize{Width, 96}, ChipSize{198, 58};
    MenuPage::Heading(card, "room.code_title", UiIcon::Key, {32, -30}, Width);
    RectTransform& row = Ui::CreateRect("CodeRow", card, Ui::At(Ui::Top, {0, -84}, RowSize));
    Ui::CreateInset("Well", row, true, 34, {.Size = RowSize});
    const TextLook look = UiTheme::CandyLook(UiTheme::PurpleDeep).WithGradient(Color::White, {1, 0.85f, 0.4f});
    code = Ui::CreateLabel("Code", row, {}, {look, 54, Ui::LeftOfCenter, 0.6f}, FromLeft({26, 2}, {284, 74}));
    code->Restyle([](TextStyle& style) { style.CharacterSpacing = 10; });
    Ui::CreateIconButton("Copy", row, UiIcon::Copy, UiArt::Teal, 70, {.Anchor = Ui::Right, .Position = {-52, 0}})
        .Clicked = [] {
        // The code is read at the click, so the button needs no update when the room changes.
        Clipboard::SetText(RoomSession::Code());
        UiToasts::ShowKey("room.copied", ToastKind::Success, {RoomSession::Code()});
    };
    visibility =
        Ui::CreateButton("Visibility", card, {{}, UiArt::Navy, UiIcon::Lock}, Ui::AtTopEdge({-105, -218}, ChipSize));
    levels = Ui::CreateButton("Level", card, {{}, UiArt::Navy, UiIcon::Star}, Ui::AtTopEdge({105, -218}, ChipSize));
    Ui::AutoSize(*levels->Label, 0.4f);
    // Both chips open the same settings; neither edits its own value here.
    visibility->Clicked = levels->Clicked = CustomRoomPage::OpenSettings;
}

void RoomInfo::BuildModes(RectTransform& card) {
    picker = Ui::CreateRect("Modes", card, Ui::At(Ui::Top, {0, -304}, {Width, 244}));
    const std::vector<std::string> ids = RoomSession::RoomModeIds();
    const int count = static_cast<int>(ids.size());
    for (int place = 0; place < count; ++place) { // each row of modes is centred
        const int row = place / ModeColumns, columns = std::min(ModeColumns, count - row * ModeColumns);
        // Offsets are counted in tiles from the row's middle. With six modes, the first row has x
        // from -1.5 to 1.5, and the two tiles of the second row have -0.5 and 0.5, which is 52.125
        // to either side.
        const float x = static_cast<float>(place % ModeColumns) - static_cast<float>(columns - 1) / 2;
        // The result of Find is dereferenced at once, so each id of the list has to be in the
        // catalogue. Rows grow downwards, hence the negative sign.
        AddMode(*ModeCatalog::Find(ids[static_cast<std::size_t>(place)]), ModeStep * Vec2(x, -static_cast<float>(row)));
    }
    // The new labels still have their full font size; the next Update fits them.
    namesChanged = true;
}

void RoomInfo::AddMode(const ModeDef& mode, Vec2 corner) {
    UiButton& button =
        Ui::CreateButton("Mode_" + mode.Id, *picker, {{}, UiArt::Navy}, Ui::At(Ui::Top, corner, ModeSize));
    button.Jelly->SetShape(KitShape::Bean);
    ModePicture::Show(ModePicture::AddWindow(*button.Content, ModeSize), mode);
    button.Clicked = [id = mode.Id] {
        // A click on the mode that is already set sends no request.
        if (RoomSession::ModeId() != id) RoomSession::SetModeAsync(id).Detach();
    };
    // The name hangs below the tile, as a child of the picker and not of the button. Its top is 2
    // below the 71 high tile, and its width of 101.25 leaves 3 between neighbouring names.
    Label& name =
        Ui::CreateLocLabel("Name", *picker, mode.NameKey, {UiTheme::PillLook(), NameSize, Ui::FromTop, 1, true},
                           Ui::At(Ui::Top, corner - Vec2(0, 73), {ModeSize.x + 6, 46}));
    name.Restyle([](TextStyle& style) { style.LineSpacing = -26; });
    // The chip stands 6 beyond the tile's top right corner. It has no text until RefreshModes sets
    // one, or hides the chip if there is no split.
    const MenuUi::ChipParts split = MenuUi::Chip("Split", *button.Content, {UiIcon::None, {}, UiArt::Gold, 16},
                                                 Ui::At(Ui::TopRight, {6, 6}, {50, 28}));
    split.Root.Object().Add<UiOverhang>();
    // Stores the address of the definition, and RefreshModes compares addresses. `mode` must
    // therefore be the catalogue's own object, not a copy, and must outlive the card.
    modes.push_back({&mode, button, name, split.Text, split.Root});
}

// Builds the view of the chosen mode for guests. It is as large as the host's picker.
void RoomInfo::BuildChoice(RectTransform& card) {
    choice = Ui::CreateRect("ModeView", card, Ui::At(Ui::Top, {0, -304}, {Width, 244}));
    RectTransform& tile = Ui::CreateRect("Tile", *choice, Ui::At(Ui::Top, {0, 0}, ChoiceSize));
    UiKit::AddStatic(tile, "Navy", ChoiceSize, KitShape::Bean);
    // The window stays empty until RefreshModes puts the picture of the chosen mode into it.
    choiceWindow = ModePicture::AddWindow(tile, ChoiceSize);
    // The name ends at 8 + 216 = 224 and the caption starts at 408 - 8 - 170 = 230, so the two
    // don't overlap.
    choiceName = Ui::CreateLabel("Name", *choice, {}, {UiTheme::PillLook(), 30, Ui::LeftOnCapitals, 0.6f},
                                 Ui::At(Ui::BottomLeft, {8, 8}, {216, 40}));
    Ui::CreateLocLabel("Caption", *choice, "room.host_picks", {UiTheme::BodyOnDark(), 20, Ui::RightOnCapitals, 0.6f},
                       Ui::At(Ui::BottomRight, {-8, 8}, {170, 40}))
        .SetTint(Color::White.WithAlpha(0.85f));
}

void RoomInfo::BuildConnection(RectTransform& card) {
    constexpr Vec2 Size{Width, 44};
    RectTransform& row = Ui::CreateRect("Conn", card, Ui::At(Ui::Bottom, {0, 104}, Size));
    Ui::CreateInset("Well", row, true, 22, {.Size = Size});
    connectionIcon =
        Ui::CreateIcon("Icon", row, UiIcon::Cloud, {.Anchor = Ui::Left, .Position = {30, 0}, .Size = Vec2(20)});
    connection = Ui::CreateLabel("Text", row, {}, {UiTheme::BodyOnDark(), 19, Ui::LeftOfCenter, 0.7f},
                                 FromLeft({56, 0}, {338, 40}));
}

void RoomInfo::Refresh() {
    // Outside a room the card keeps its last content. The steps below need a room: RefreshChips
    // dereferences the current one.
    if (!RoomSession::InRoom()) return;
    code->SetText(RoomSession::Code());
    RefreshChips();
    // Has to run before RefreshModes, because it may create the tiles or the guest view that
    // RefreshModes fills.
    ShowRole(RoomSession::IsHost());
    RefreshModes(ModeCatalog::Find(RoomSession::ModeId()));
}

// Builds the part for hosts or for guests only when it is needed: most players see only one of them.
void RoomInfo::ShowRole(bool isHost) {
    RectTransform& card = *Object().Get<RectTransform>();
    if (isHost && !picker) BuildModes(card);
    if (!isHost && !choice) BuildChoice(card);
    // If the player's role changes, both parts can exist. The unused one is hidden and not
    // destroyed, so it can be shown again without being rebuilt.
    if (picker) picker->Object().SetActive(isHost);
    if (choice) choice->Object().SetActive(!isHost);
}

void RoomInfo::RefreshChips() {
    constexpr float Round = 29;
    const bool isPublic = RoomSession::IsPublic();
    visibility->SetStyle(isPublic ? UiArt::Teal : UiArt::Navy, Round);
    visibility->SetIcon(isPublic ? UiIcon::Globe : UiIcon::Lock);
    visibility->SetLabelKey(isPublic ? "room.vis_public" : "room.vis_private");
    const LobbyInfo& room = *RoomSession::Current();
    // Captures the two limits by value, because the binding below keeps the function after this
    // method has returned.
    const auto label = [low = room.LevelMin, high = room.LevelMax] { return RoomSession::LevelLabel(low, high); };
    levels->SetStyle(label().empty() ? UiArt::Navy : UiArt::Orange, Round);
    if (label().empty())
        levels->SetLabelKey("room.level_none");
    else
        LocalizedText::Bind(*levels->Label, label);
}

// `chosen` is null if the room has a mode that this version of the game doesn't know.
void RoomInfo::RefreshModes(const ModeDef* chosen) {
    constexpr float Corner = 18;
    for (const Mode& mode : modes) {
        const bool isChosen = mode.Def == chosen;
        mode.Button->SetStyle(isChosen ? UiArt::Gold : UiArt::Navy, Corner);
        // While the match is starting, the other modes are locked. The chosen one stays enabled,
        // which is harmless since a click on it changes nothing.
        mode.Button->SetInteractable(isChosen || !RoomSession::IsStarting());
        mode.Name->SetTint(isChosen ? ChosenName : Color::White);
        const std::string split = RoomSession::TeamSplit(*mode.Def, RoomSession::Competitors());
        mode.Split->SetText(split);
        mode.SplitChip->Object().SetActive(!split.empty());
    }
    // With an unknown mode the guest view keeps what it showed before. Without a guest view there
    // is nothing left to fill, and `shownChoice` stays as it is, so the picture is still set once
    // the view exists.
    if (!chosen || !choice) return;
    ShowName(*choiceName, *chosen);
    // The name is bound on each refresh because the team sizes can change, but the picture is
    // replaced only when the mode differs from the one shown last.
    if (std::exchange(shownChoice, chosen) != chosen) ModePicture::Show(*choiceWindow, *chosen);
}

void RoomInfo::ShowConnection() {
    const bool isOnline = OnlineServices::IsOnline();
    // Remembered so that Update can tell when the answer has changed and the note is out of date.
    serverAnswers = ApiClient::Reachable();
    Ui::ShowIcon(*connectionIcon, isOnline ? UiIcon::Cloud : UiIcon::CloudOff, 20);
    connectionIcon->SetTint(OnlineServices::StatusColor());
    // Being offline takes precedence; whether the server answers only matters while online.
    LocalizedText::Bind(*connection, !isOnline       ? "room.offline_note"
                                     : serverAnswers ? "room.net_note"
                                                     : "room.online_note");
}

void RoomInfo::Update() {
    // The flag is cleared as it is read, so the costly fitting runs once per change and not in
    // each frame.
    if (std::exchange(namesChanged, false)) FitModeNames();
    if (serverAnswers != ApiClient::Reachable()) ShowConnection();
}

// Gives all mode names the same font size: the largest one at which no word is broken and no name takes more than two
// lines.
void RoomInfo::FitModeNames() {
    constexpr float WordShare = 0.94f; // the widest word of a name may fill this share of its label's width
    const auto setSize = [this](float size) {
        for (const Mode& mode : modes) mode.Name->Restyle([size](TextStyle& style) { style.Size = size; });
    };
    // Starts from the full size again. Otherwise names shortened by a change of language could not
    // grow back, and the ratio below, which assumes NameSize, would be wrong.
    setSize(NameSize);
    float fitting = NameSize;
    for (const Mode& mode : modes) {
        // A label 101.25 wide allows a word of about 95.2. If the widest word measures 119 at size
        // 17, the size must drop to 17 * 95.2 / 119, about 13.6.
        const float room = WordShare * mode.Name->Rect().Size().x, widest = WidestWord(*mode.Name);
        if (widest > room) fitting = std::min(fitting, NameSize * room / widest);
    }
    const auto isTall = [](const Mode& mode) { return mode.Name->LineCount() > 2; };
    // Rounds down to half a point, so 13.6 becomes 13.5, but not below the smallest size.
    fitting = std::max(SmallestName, std::floor(2 * fitting) / 2);
    // Each size is applied before the lines are counted, since the count depends on it. The loop
    // ends at SmallestName even if a name still needs more than two lines.
    for (setSize(fitting); fitting > SmallestName && std::ranges::any_of(modes, isTall); setSize(fitting))
        fitting -= 0.5f;
}
