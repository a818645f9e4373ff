/*
 * Builds the events page: the week's gifts on the left, the weekend event at the top right, and
 * below it either the tournament card or a teaser. The parts are made once in Build; afterwards
 * Refresh and ShowTournament switch them on and off to match DailyRewards and TournamentFeed. Both
 * run at the end of Build and again on the Changed events, and Update also calls Refresh when the
 * day changes. Claim takes the gift and plays its effects, but leaves the redrawing of the
 * calendar to those calls.
 */
#include "game/screens/events/EventsPage.h"

#include "game/menu/EventSpotlight.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/menu/TournamentPage.h"
#include "game/menu/UiEventChip.h"
#include "game/menu/UiTickers.h"
#include "game/online/TournamentFeed.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/UiBob.h"
#include "game/screens/events/TournamentCard.h"
#include "game/screens/rewards/HeldMoney.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Slots run from 0 to BigSlot. DailyRewards::Rewards is indexed with each of them, so it needs at
// least 7 entries.
constexpr int BigSlot = 6; // index of the week's last gift, which gets the largest tile
// Shared by the tournament card and the teaser, which take turns in the same spot. ShowTournament
// keeps one of them hidden.
constexpr UiPlace TournamentPlace = Ui::At(Ui::BottomRight, {0, 0}, {590, 286});
constexpr Color WarmStroke{0.55f, 0.18f, 0.02f};

// Sets the anchor alone and keeps the default pivot, whereas TextAt goes through Ui::At. Pictures
// of different widths can so share one x and line up on a common axis: the weekend's glow, shadow
// and bolt are 260, 120 and 164 wide, each at x = 124.
UiPlace FromCorner(Vec2 position, Vec2 size) { return {.Anchor = Ui::TopLeft, .Position = position, .Size = size}; }
UiPlace TextAt(Vec2 position, Vec2 size) { return Ui::At(Ui::TopLeft, position, size); }

void AddEventChip(std::string name, RectTransform& card, UiEventChip::Shows shows, Vec2 position, Vec2 size) {
    UiEventChip::Create(std::move(name), card, EventSpotlight::DoubleXp,
                        {.Anchor = Ui::BottomLeft, .Pivot = Ui::Left, .Position = position, .Size = size}, shows);
}
} // namespace

void EventsPage::Build(RectTransform& frame, Vec2) {
    BuildCalendar(frame);
    BuildWeekend(frame);
    teaser = BuildTeaser(frame);
    tournament = TournamentCard::Create(frame, TournamentPlace);
    tournament->Opened = [this] { OpenTournament(); };
    // The handlers are added before the feed is asked, so that an answer can't arrive unnoticed.
    // By now the calendar, the teaser and the card exist, which both handlers need.
    DailyRewards::Changed.Add(this, [this] { Refresh(); });
    TournamentFeed::Changed.Add(this, [this] { ShowTournament(); });
    TournamentFeed::Refresh(false);
    Refresh();
    // The teaser starts visible, the card hidden and hasTournament false, so this call changes
    // something just when a tournament is already available.
    ShowTournament();
}

void EventsPage::BuildCalendar(RectTransform& frame) {
    RectTransform& card = MenuUi::Panel("Daily", frame, UiArt::CardStyle, Ui::At(Ui::BottomLeft, {0, 0}, {860, 676}));
    Ui::CreateRibbon("Ribbon", card, "events.daily.title", UiArt::Gold, Ui::AtTopEdge({0, 6}, {600, 112}), 56);
    Ui::CreateLocLabel("Subtitle", card, "events.daily.sub", {UiTheme::BodyOnDark(), 25, Ui::Centered, 0.7f},
                       Ui::AtTopEdge({0, -80}, {760, 40}));
    days.reserve(DailyRewards::Rewards.size());
    for (int slot = 0; slot <= BigSlot; ++slot) BuildDay(card, slot);

    // The button and the chip with the countdown share one place at the bottom edge. Refresh shows
    // the button while a gift waits, and the chip otherwise.
    claim = Ui::CreateButton("Claim", card, {"events.daily.claim", UiArt::Green, UiIcon::Gift},
                             Ui::AtBottomEdge({0, 78}, Ui::ButtonArea(UiButtonSize::Large, 400)));
    claim->SparkleOnClick = true;
    claim->Clicked = [this] { Claim(); };
    const MenuUi::ChipParts next =
        MenuUi::Chip("Next", card, {UiIcon::Clock, {}, UiArt::Dark, 26}, Ui::AtBottomEdge({0, 78}, {460, 62}));
    // The text is passed as a function because the countdown goes on while the page is open.
    MenuUi::LiveText(next.Text, [] {
        return Loc::Format("events.daily.next", {LiveEvents::FormatCountdown(DailyRewards::UntilNext())});
    });
    nextChip = next.Root;
}

void EventsPage::BuildDay(RectTransform& card, int slot) {
    const bool isBig = slot == BigSlot;
    const Vec2 size = isBig ? Vec2(228, 396) : Vec2(168, 190);
    const auto column = static_cast<float>(slot % 3), row = static_cast<float>(slot / 3);
    // Small tiles form three columns and two rows with gaps of 16: 168 + 16 = 184 and 190 + 16 =
    // 206. Slot 4 is column 1, row 1, so it lies at x = 184 - 306 = -122 and y = -206 - 228 =
    // -434. The big tile spans both rows, 190 + 206 = 396 high, with its middle halfway between
    // them at -331. The whole group reaches from -390 to 390, so it is centred on the card.
    const Vec2 place = isBig ? Vec2(276, -331) : Vec2(184 * column - 306, -206 * row - 228);
    const Price reward = DailyRewards::Rewards[static_cast<std::size_t>(slot)];
    const UiArt::PillStyle& style = isBig ? UiArt::Orange : UiArt::Blue;

    Day day;
    RectTransform& root = Ui::CreateRect(fmt::format("Day{}", slot + 1), card, Ui::AtTopEdge(place, size));
    day.Root = root;
    constexpr float Rim = 8;
    const float radius = UiKit::BeanRadius(size) + Rim / 2;
    // The ring is made just large enough for its round corners plus 2 in the middle. Slicing then
    // stretches the middle, so the corners keep their shape on both tile sizes. The extra 3 * Rim
    // = 24 lets the frame stand out 12 on each side of the tile.
    day.Frame = Ui::CreateImage("Frame", root, UiArt::RoundRing(Vec2(2 * std::ceil(radius) + 2), radius, radius, Rim),
                                {1, 0.86f, 0.25f}, {.Size = size + 3 * Rim});
    day.Frame->SetSliced(true, UiArt::MaskDensity);
    RectTransform& tile = ProgressionUi::Plate("Card", root, MenuUi::TileOf(style), 28, {.Size = size});
    Label& name = Ui::CreateLabel("Day", tile, {}, {UiTheme::ButtonLook(style), isBig ? 30.0f : 24.0f, {}, 0.7f},
                                  Ui::AtTopEdge({0, isBig ? -34.0f : -28.0f}, {size.x - 24, 34}));
    LocalizedText::Bind(name, "events.daily.day", {slot + 1});
    if (isBig) {
        Ui::CreateImage("Glow", tile, BootArt::SoftDisc(), Color::White.WithAlpha(0.5f),
                        {.Position = {0, 20}, .Size = Vec2(230)});
        Image& gift = Ui::CreateImage("Art", tile, ShopArt::Named("Gift"), Color::White,
                                      {.Position = {0, 20}, .Size = Vec2(190)});
        gift.SetKeepsAspect(true);
        UiBob::Attach(gift.Rect());
    } else {
        Ui::CreateIcon("Art", tile, reward.Icon(), {.Position = {0, 6}, .Size = Vec2(58)});
    }
    const float height = isBig ? 52 : 42;
    const MenuUi::ChipParts amount =
        MenuUi::Chip("Amount", tile, {isBig ? reward.Icon() : UiIcon::None, {}, UiArt::Dark, isBig ? 30.0f : 26.0f},
                     Ui::AtBottomEdge({0, isBig ? 50.0f : 37.0f}, {size.x - 38, height}));
    // The reward is captured by value, because the function is kept by the label after BuildDay
    // has returned.
    LocalizedText::Bind(amount.Text, [reward] { return PlayerWallet::FormatGain(reward.Amount); });
    // The overlay has to cover the face of the plate, not its border. It therefore takes the size
    // and corner radius of the face window and is moved to that window's middle, which needn't be
    // the middle of the tile.
    const UiKit::FaceWindow face = UiKit::Window(KitShape::Plate, size);
    RectTransform& claimed = ProgressionUi::ClaimedOverlay(tile, face.Area.Size(), face.CornerRadius);
    claimed.SetPosition(face.Area.Center());
    day.Claimed = claimed;
    RectTransform& ribbon = MenuUi::Chip("Today", root, {UiIcon::None, "events.daily.today", UiArt::Gold, 22},
                                         Ui::AtTopEdge({0, 8}, {124, 40}))
                                .Root;
    ribbon.Object().Add<UiOverhang>();
    day.Ribbon = ribbon;
    // The position in days has to equal the slot, since Refresh and Claim use the slot as the
    // index. BuildCalendar ensures this by building the slots in ascending order.
    days.push_back(day);
}

void EventsPage::BuildWeekend(RectTransform& frame) {
    // The card ends 44 + 370 = 414 below the top. In the design height of 720 the tournament card
    // starts at 720 - 286 = 434, which leaves a gap of 20.
    RectTransform& card =
        MenuUi::Panel("Weekend", frame, MenuUi::CardOf(UiArt::Orange), Ui::At(Ui::TopRight, {0, -44}, {590, 370}));
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), {1, 0.95f, 0.6f, 0.5f}, FromCorner({124, -170}, Vec2(260)))
        .Object()
        .Add<UiPulse>();
    Ui::CreateImage("Shadow", card, BootArt::SoftDisc(), {0.35f, 0.1f, 0, 0.35f}, FromCorner({124, -254}, {120, 26}));
    Image& bolt =
        Ui::CreateImage("Art", card, UiIconArt::Get("Bolt"), Color::White, FromCorner({124, -164}, Vec2(164)));
    bolt.SetKeepsAspect(true);
    UiBob::Attach(bolt.Rect());
    Ui::CreateLabel("Times", card, "x2", {UiTheme::CandyLook(WarmStroke), 64}, FromCorner({176, -232}, {140, 80}))
        .Rect()
        .SetRotation(12);
    Label& title = Ui::CreateLocLabel("Title", card, "events.weekend.title",
                                      {UiTheme::CandyLook(WarmStroke), 40, Ui::LeftFromTop, 0.6f, true},
                                      TextAt({232, -54}, {320, 96}));
    title.Restyle([](TextStyle& text) { text.LineSpacing = -14; });
    Ui::CreateLocLabel("Desc", card, "events.weekend.desc", {UiTheme::BodyOnDark(), 23, Ui::LeftFromTop, 0.7f, true},
                       TextAt({232, -160}, {320, 104}));
    // With the pivot on the left, x is the left edge of a chip: the first ends at 235 + 124 = 359,
    // the second starts 10 further right. The chips get no reference in the page, which doesn't
    // update them itself.
    AddEventChip("Status", card, UiEventChip::Shows::Status, {235, 64}, {124, 42});
    AddEventChip("Countdown", card, UiEventChip::Shows::Time, {369, 64}, {170, 42});
}

// Card shown while no online tournament is scheduled. The player can always join a tournament against bots.
RectTransform& EventsPage::BuildTeaser(RectTransform& frame) {
    RectTransform& card = MenuUi::Panel("Teaser", frame, MenuUi::CardOf(UiArt::Blue), TournamentPlace);
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), {1, 0.95f, 0.6f, 0.45f},
                    {.Anchor = Ui::Left, .Position = {128, 0}, .Size = Vec2(230)});
    Image& art = Ui::CreateImage("Art", card, UiIconArt::Get("Crown"), Color::White,
                                 {.Anchor = Ui::Left, .Position = {128, 4}, .Size = Vec2(164)});
    art.SetKeepsAspect(true);
    UiBob::Attach(art.Rect());
    Ui::CreateLocLabel("Title", card, "events.teaser.title",
                       {UiTheme::CandyLook(UiArt::Blue.Border), 36, Ui::LeftOfCenter, 0.6f},
                       TextAt({232, -36}, {310, 52}));
    Label& about =
        Ui::CreateLocLabel("Desc", card, "events.teaser.desc", {UiTheme::BodyOnDark(), 22, Ui::LeftFromTop, 0.6f, true},
                           TextAt({232, -92}, {310, 82}));
    about.Restyle([](TextStyle& text) { text.LineSpacing = -6; });
    Ui::CreateButton("Open", card, {"tournament.page.join", UiArt::Green}, Ui::At(Ui::BottomLeft, {232, 30}, {290, 60}))
        .Clicked = [this] { OpenTournament(); };
    return card;
}

void EventsPage::ShowTournament() {
    const bool isThere = TournamentFeed::Available();
    // Stores the new state and stops if it equals the old one. Without this, each Changed event
    // would call Show again and replay the card's entrance, as Show resets its growth to 0.
    if (std::exchange(hasTournament, isThere) == isThere) return;
    teaser->Object().SetActive(!isThere);
    tournament->Show(isThere);
}

void EventsPage::OpenTournament() {
    // The teaser's button and the tournament card both end up here, and either can still be
    // pressed while the page closes. The check keeps a closing page from opening another.
    if (!IsClosing()) Menu().OpenPage<TournamentPage>();
}

void EventsPage::Refresh() {
    // Remembers the day that is drawn. Update compares it with the current day to notice that a
    // new one has begun while the page is open.
    today = DailyRewards::Today();
    const bool waits = DailyRewards::CanClaim();
    for (int slot = 0; slot <= BigSlot; ++slot) {
        // Needs the tiles from BuildCalendar: before that, days is empty and the index would be
        // out of range.
        const Day& day = days[static_cast<std::size_t>(slot)];
        // The frame and the ribbon mark today's gift while it can be claimed. Once it is taken,
        // waits is false and no tile has them.
        const bool isNext = waits && slot == DailyRewards::TodaySlot();
        day.Claimed->Object().SetActive(DailyRewards::IsClaimed(slot));
        day.Frame->Object().SetActive(isNext);
        day.Ribbon->Object().SetActive(isNext);
    }
    claim->SetVisible(waits);
    nextChip->Object().SetActive(!waits);
}

void EventsPage::Claim() {
    // The tile is looked up before TryClaim, because a successful claim may change what TodaySlot
    // returns, and the effects belong to the gift just taken.
    Day& day = days[static_cast<std::size_t>(DailyRewards::TodaySlot())];
    Price reward;
    // TryClaim fills in the reward. If it fails, nothing has been shown yet, so the page simply
    // stays as it is.
    if (!DailyRewards::TryClaim(reward)) return;
    // The last argument grows with the gift within limits: an amount of 30 gives 5, 87 gives 87 /
    // 10 = 8, and anything from 120 up gives 12.
    HeldMoney::Hold(Menu(), reward)
        ->Fly(Menu(), ProgressionUi::FlightPoint(Menu(), *day.Root), std::clamp(reward.Amount / 10, 5, 12));
    day.Pop.Velocity += 6;
    UiToasts::ShowKey("events.daily.claimed", ToastKind::Reward,
                      {PlayerWallet::FormatGain(reward.Amount) + " "
                       + Loc::Format(PlayerWallet::NameKey(reward.Currency), {reward.Amount})});
    Haptics::Impact(false);
    if (LobbyStage* lobby = Menu().Lobby()) lobby->Celebrate(1.2f);
}

void EventsPage::Update() {
    MenuPage::Update();
    if (IsClosing()) return;
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    TournamentFeed::Refresh(false);                // asks the server for tournaments, at most once a minute
    if (today != DailyRewards::Today()) Refresh(); // the next gift is available after midnight
    float place = 0;
    for (Day& day : days) {
        // Each tile starts 0.05 s after the one before it, so the last begins at 0.3 s and is
        // fully grown at 0.65 s. The spring adds the pop that Claim triggers.
        day.Root->SetScale(UiAnim::EaseOutBack((clock - 0.05f * place++) / 0.35f, 2) * day.Pop.Step(1, 360, 12, dt));
        // The current tint is read back so that the frame keeps its golden colour. Just the alpha
        // changes, between 0.64 and 1.
        const Color tint = day.Frame->Tint();
        day.Frame->SetTint(tint.WithAlpha(0.82f + 0.18f * std::sin(5 * clock)));
    }
}
