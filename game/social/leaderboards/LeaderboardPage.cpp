/*
 * Builds the leaderboard page, with the podium card at the left and the list card at the right,
 * and fills both from one fetched page of rows. The tabs and the board button only change the
 * selection fields (weekly, scope, solo) and then call Load, which clears the page, waits for the
 * server connection, fetches, and ends in Show or ShowError. The counter lastLoad ties these steps
 * together: a load that finds a higher number there has been replaced and leaves the page alone.
 * Update moves the rows and, during a load, the waiting dots.
 */
#include "game/social/leaderboards/LeaderboardPage.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/ui/ScrollView.h"
#include "game/backend/Backend.h"
#include "game/backend/ILeaderboardService.h"
#include "game/menu/UiTickers.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/progress/DailyRewards.h"
#include "game/screens/UiBob.h"
#include "game/social/leaderboards/LeaderboardPodium.h"
#include "game/social/leaderboards/LeaderboardRowView.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiTabs.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// A row is 88 units high, so a step of 98 leaves a gap of 10, the same as above the first row.
constexpr float ListWidth = 860, RowStep = 98, FirstRow = 10;
// Show cuts this many entries off the list because the podium already displays them, so it must
// equal the number of places in LeaderboardPodium::Show.
constexpr std::size_t OnPodium = 3;
constexpr Vec2 PodiumSize{560, 676};
constexpr Color DotColors[] = {{1, 0.55f, 0.75f}, {0.6f, 0.85f, 1}, {1, 0.9f, 0.45f}};
constexpr float DotStep = 46;

// Who is listed on each tab, in the order of the tabs.
constexpr LeaderboardScope Scopes[] = {LeaderboardScope::Global, LeaderboardScope::Friends, LeaderboardScope::Around};

// The area of the podium's card inside its rim.
UiKit::FaceWindow StageWindow() { return MenuUi::InsetForRim(UiKit::Window(KitShape::Plate, PodiumSize)); }

// Stands in for the player's own entry when the server's page has none. Rank and Score are not set
// here; for the player's own row, a rank of 0 or less means a dash and a hint instead of a number.
LeaderboardEntry Unranked() {
    return {.Name = GuestAccount::DisplayName(),
            .Style = PlayerLook::StyleId(),
            .Color = PlayerLook::ColorId(),
            .IsPlayer = true};
}
} // namespace

Task<> LeaderboardPage::Prepare(const MainMenu&) {
    // The colours and icons in these lists follow what the page and its podium draw, so a new one
    // used there belongs here too.
    for (const char* color : {"Gold", "Navy"}) co_await UiKit::Prepare(KitShape::Plate, color);
    for (const char* color : {"Gold", "White", "Orange"}) co_await UiKit::Prepare(KitShape::Bean, color);
    co_await UiIcons::Prepare({UiIcon::Calendar, UiIcon::Trophy, UiIcon::Globe, UiIcon::Users, UiIcon::User,
                               UiIcon::Reroll, UiIcon::Cloud, UiIcon::CloudOff, UiIcon::Crown, UiIcon::Clock});
    const float corners = StageWindow().CornerRadius;
    // These are the same corner radii that BuildPodium passes to PictureWindow; change them
    // together. Waiting a frame before each picture spreads the painting over several frames.
    for (const auto paint : {&MenuUi::WindowMask, &MenuUi::WindowFrame}) {
        co_await NextFrame();
        paint(corners, corners);
    }
    co_await NextFrame();
    UiArt::Rays();
    MenuUi::VerticalFade(1, 0);
}

// Trusts the server's reset time while it lies ahead; otherwise, also for the initial 0, it counts
// to the next Monday, 00:00 UTC. For example, 1 hour into day 10 (a Sunday), sinceMonday is (10 -
// 4 + 7) % 7 = 6, the next Monday is day 10 + 7 - 6 = 11, and 23 hours are left. The + 7 keeps the
// dividend from going negative on days 0 to 3. At Monday midnight itself the result is a full
// week, not 0.
std::int64_t LeaderboardPage::WeekLeft(std::int64_t resetsUtc) {
    constexpr std::int64_t Day = 24 * 3600, FirstMonday = 4; // FirstMonday: days after 1 January 1970, a Thursday
    const std::int64_t now = Clock::UtcSeconds();
    if (now < resetsUtc) return resetsUtc - now;
    const std::int64_t sinceMonday = (now / Day - FirstMonday + 7) % 7;
    return (now / Day + 7 - sinceMonday) * Day - now;
}

// Both halves must be built before the refresh calls and Load, which use the widgets that they
// store in the fields.
void LeaderboardPage::Build(RectTransform& frame, Vec2) {
    BuildPodium(frame);
    BuildList(frame);
    OnlineServices::Changed.Add(this, [this] { RefreshStatus(); });
    PlayerSafety::Changed.Add(this, [this] { Load(false); }); // updates the names of blocked players, which are hidden
    RefreshStatus();
    RefreshBoard();
    Load(false);
}

void LeaderboardPage::BuildPodium(RectTransform& frame) {
    constexpr Color Night{0.2f, 0.1f, 0.55f}, Dusk{0.62f, 0.3f, 0.95f};
    RectTransform& card =
        MenuUi::Panel("Podium", frame, MenuUi::CardOf(UiArt::Gold), Ui::At(Ui::BottomLeft, {0, 10}, PodiumSize));
    const UiKit::FaceWindow window = StageWindow();
    RectTransform& stage = MenuUi::PictureWindow("Stage", card, window.CornerRadius, window.CornerRadius, Night,
                                                 {.Position = window.Area.Center(), .Size = window.Area.Size()});
    Ui::CreateFillImage("Dusk", stage, MenuUi::VerticalFade(1, 0), Dusk);
    Ui::CreateImage("Rays", stage, UiArt::Rays(), {1, 0.95f, 0.7f, 0.55f}, {.Position = {0, 40}, .Size = Vec2(820)})
        .Object()
        .Add<UiSpinner>()
        .Speed = -8;
    ribbon = Ui::CreateRibbon("Ribbon", card, "ranks.top", UiArt::Purple,
                              {.Anchor = Ui::Top, .Position = {0, 6}, .Size = {420, 104}}, 52)
                 .Title;
    podium = LeaderboardPodium::Create(card);
    // This large crown fills the stage whenever there are no stands, so it is visible during a
    // load as well; the label below it appears only once a load has brought no entries.
    prize =
        Ui::CreateImage("Prize", card, UiIconArt::Get("Crown"), Color::White, {.Position = {0, 60}, .Size = Vec2(210)})
            .Rect();
    prize->Object().Get<Image>()->SetKeepsAspect(true);
    UiBob::Attach(*prize);
    emptyPodium =
        Ui::CreateLocLabel("Empty", card, "ranks.empty", {UiTheme::HeadingOnCard(), 32, Ui::Centered, 0.7f, true},
                           {.Position = {0, -110}, .Size = {420, 130}})
            .Rect();
    const MenuUi::ChipParts reset =
        MenuUi::Chip("Reset", card, {UiIcon::Clock, {}, UiArt::Dark, 25}, Ui::At(Ui::Bottom, {0, 30}, {470, 50}));
    // The function reads weekly and resetsUtc when it runs, so neither a tab change nor Show has
    // to set this text.
    MenuUi::LiveText(reset.Text, [this] {
        return weekly ? Loc::Format("ranks.reset", {LiveEvents::FormatCountdown(WeekLeft(resetsUtc))})
                      : Loc::Get("ranks.alltime_note");
    });
}

void LeaderboardPage::BuildList(RectTransform& frame) {
    RectTransform& card = Ui::CreatePanel("List", frame, UiArt::CardStyle, Ui::At(Ui::Right, {0, 0}, {900, 700})).Root;
    BuildChoices(card);
    const MenuUi::ScrollParts list = MenuUi::ScrollList("Rows", card, Ui::At(Ui::Top, {0, -162}, {ListWidth, 366}));
    scroll = list.View;
    // Rows are named by rank and not by index: below a podium with ranks 1 to 3, the first one is
    // Row4.
    rows.NameOf = [](const LeaderboardEntry& entry, std::size_t) { return fmt::format("Row{}", entry.Rank); };
    rows.Attach(list, FirstRow, RowStep, &LeaderboardRowView::Create);
    // The player's own row stays outside the scrolling list, which ends 528 units below the card's
    // top, 4 units above this area.
    pinned = Ui::CreateRect("Pinned", card, Ui::At(Ui::Top, {0, -532}, {ListWidth, 94}));
    const MenuUi::ChipParts status =
        MenuUi::Chip("Status", card, {UiIcon::Cloud, {}, UiArt::Dark, 21}, Ui::At(Ui::Bottom, {0, 26}, {620, 40}));
    statusText = status.Text;
    statusIcon = status.Icon;
    BuildLoading(card);
    BuildError(card);
}

void LeaderboardPage::BuildChoices(RectTransform& card) {
    UiTabs::Create("Tabs", card, {{"ranks.tab.weekly", UiIcon::Calendar}, {"ranks.tab.alltime", UiIcon::Trophy}},
                   Ui::At(Ui::Top, {0, -26}, {560, 66}))
        .Changed.Add(this, [this](int tab) {
            weekly = tab == 0;
            Load(false);
        });
    refresh = Ui::CreateIconButton("Refresh", card, UiIcon::Reroll, UiArt::Teal, 64,
                                   {.Anchor = Ui::TopRight, .Position = {-62, -59}});
    refresh->Clicked = [this] { Load(true); };
    UiTabs::Create("Scope", card,
                   {{"ranks.scope.global", UiIcon::Globe},
                    {"ranks.scope.friends", UiIcon::Users},
                    {"ranks.scope.around", UiIcon::User}},
                   Ui::At(Ui::TopLeft, {28, -100}, {580, 56}))
        .Changed.Add(this, [this](int tab) {
            // The tab's index is used directly, so the tabs above and Scopes must keep the same
            // order and length.
            scope = Scopes[tab];
            Load(false);
        });
    board = Ui::CreateButton("Board", card, {{}, UiArt::Purple, UiIcon::Globe},
                             Ui::At(Ui::TopRight, {-32, -106}, {244, UiTheme::ButtonHeight(UiButtonSize::Small)}));
    // The status note depends on solo too, so it is refreshed along with the button before the
    // other board is loaded.
    board->Clicked = [this] {
        solo = !solo;
        RefreshBoard();
        RefreshStatus();
        Load(false);
    };
}

void LeaderboardPage::BuildLoading(RectTransform& card) {
    constexpr float Diameter = 28;
    loading = Ui::CreateRect("Loading", card, {.Position = {0, 5}, .Size = {ListWidth, 200}});
    RectTransform& row = Ui::CreateRect("Dots", *loading, {.Position = {0, 34}});
    // The dots get no position here; Update places them in each frame while the loading area is
    // active. DotColors needs a colour for each one.
    for (std::size_t dot = 0; dot < dots.size(); ++dot)
        dots[dot] = Ui::CreateImage(fmt::format("Dot{}", dot), row, UiArt::SolidPill(Vec2(Diameter), Diameter / 2),
                                    DotColors[dot], {.Size = Vec2(Diameter)})
                        .Rect();
    Ui::CreateLocLabel("Text", *loading, "ranks.loading", {UiTheme::HeadingOnCard(), 30, Ui::OnCapitals, 0.6f},
                       {.Position = {0, -34}, .Size = {700, 44}});
}

void LeaderboardPage::BuildError(RectTransform& card) {
    error = Ui::CreateRect("Error", card, {.Position = {0, 5}, .Size = {ListWidth, 240}});
    Ui::CreateIcon("Icon", *error, UiIcon::CloudOff, {.Anchor = Ui::Top, .Position = {0, -34}, .Size = Vec2(48)},
                   {1, 0.7f, 0.75f});
    errorText = Ui::CreateLabel("Text", *error, {}, {UiTheme::BodyOnDark(), 26, Ui::Centered, 0.7f, true},
                                {.Position = {0, 8}, .Size = {640, 76}});
    Ui::CreateButton("Retry", *error, {"online.retry", UiArt::Teal, UiIcon::Reroll},
                     Ui::At(Ui::Bottom, {0, 8}, {250, UiTheme::ButtonHeight(UiButtonSize::Small)}))
        .Clicked = [this] {
        // The search for the server starts first, so that the load started next can use its
        // waiting time for the connection.
        OnlineServices::LookForServer();
        Load(true);
    };
}

// Being offline takes precedence over the solo note. It runs on service changes, on a change of
// board and after an error, since each can make the shown state outdated.
void LeaderboardPage::RefreshStatus() {
    const bool hasBoards = OnlineLeaderboards::Available();
    Ui::ShowIcon(*statusIcon, hasBoards ? UiIcon::Cloud : UiIcon::CloudOff, 20);
    statusIcon->SetTint(OnlineServices::StatusColor());
    LocalizedText::Bind(*statusText, !hasBoards ? "ranks.offline_note" : solo ? "ranks.solo_note" : "ranks.live_note");
}

// The button shows the board that is selected now, not the one that a click would switch to.
void LeaderboardPage::RefreshBoard() {
    constexpr float Radius = 30;
    board->SetStyle(solo ? UiArt::Orange : UiArt::Purple, Radius);
    board->SetIcon(solo ? UiIcon::Star : UiIcon::Globe);
    board->SetLabelKey(solo ? "ranks.board_solo" : "ranks.board_online");
}

// Nobody awaits the detached task, so LoadAsync has to catch failures of the fetch itself and show
// them on the page.
void LeaderboardPage::Load(bool force) { LoadAsync(force).Detach(); }

// Loads and shows the selected leaderboard, unless the player selects another one meanwhile.
Task<> LeaderboardPage::LoadAsync(bool force) {
    constexpr double Patience = 6; // seconds to wait for the connection to the server
    // With loads 4 and 5 under way, lastLoad is 5, so load 4 fails each comparison below and its
    // answer or error is dropped.
    const int load = ++lastLoad;
    Clear();
    if (force) OnlineLeaderboards::Invalidate();
    std::exception_ptr trouble;
    try {
        // Checks ten times a second and goes on as soon as the services are ready. When the time
        // runs out, the availability check below decides what happens.
        const double end = Clock::RealTime() + Patience;
        while (!OnlineServices::IsReady() && Clock::RealTime() < end) co_await RealSeconds(0.1f);
        // The selection may have changed during the wait. Leaving here saves a fetch and means
        // that weekly, solo and scope, read below, still belong to this load.
        if (load != lastLoad) co_return;
        // Throwing sends the offline case down the same path as a failed fetch, so ShowError
        // handles both.
        if (!OnlineLeaderboards::Available())
            throw BackendException(BackendErrorCode::Offline, "leaderboards need the game's API");
        const LeaderboardPageData page = co_await OnlineLeaderboards::FetchAsync(weekly, solo, scope, force);
        if (load == lastLoad) Show(page);
    } catch (...) {
        // The exception is kept and shown after the try block, where an outdated load is filtered
        // out first. An exception from Show ends up here too.
        trouble = std::current_exception();
    }
    if (trouble && load == lastLoad) ShowError(trouble);
}

// Puts the page into its loading state. Show or ShowError must follow for the latest load, as only
// they hide the dots and enable the refresh button again.
void LeaderboardPage::Clear() {
    loaded = false;
    podium->Clear();
    prize->Object().SetActive(true);
    rows.Show({});
    // Counting down keeps the remaining indices valid while children are being removed.
    for (int row = pinned->Object().ChildCount(); row-- > 0;) pinned->Object().Child(row).Destroy();
    emptyPodium->Object().SetActive(false);
    error->Object().SetActive(false);
    loading->Object().SetActive(true);
    refresh->SetInteractable(false);
}

void LeaderboardPage::Show(const LeaderboardPageData& page) {
    loaded = true;
    loading->Object().SetActive(false);
    refresh->SetInteractable(true);
    // A page without a reset time keeps the last known one, so the countdown still has it.
    if (page.ResetsUtc > 0) resetsUtc = page.ResetsUtc;
    std::vector<LeaderboardEntry> entries;
    for (const LeaderboardRow& row : page.Rows) entries.push_back(OnlineLeaderboards::ToEntry(row));
    podium->Show(entries);
    // The ranks around the player may start at, say, 41; then the ribbon must not announce the top
    // players.
    LocalizedText::Bind(*ribbon, entries.empty() || entries.front().Rank == 1 ? "ranks.top" : "ranks.scope.around");
    prize->Object().SetActive(entries.empty());
    emptyPodium->Object().SetActive(entries.empty());
    // The podium has its entries by now, so they leave the list. The minimum guards short pages: 2
    // entries leave none, 10 leave 7.
    entries.erase(entries.begin(), entries.begin() + static_cast<std::ptrdiff_t>(std::min(entries.size(), OnPodium)));
    rows.Show(std::move(entries));
    scroll->SetVerticalPosition(1);
    // The pinned area gets a row after each successful load, even if the player has no rank.
    ShowPinned(page.HasMe ? OnlineLeaderboards::ToEntry(page.Me) : Unranked());
}

void LeaderboardPage::ShowPinned(const LeaderboardEntry& own) {
    RectTransform& row = LeaderboardRowView::Create(*pinned, own);
    row.Object().SetName(fmt::format("Row{}", own.Rank));
    // Centres the row in the pinned area: with a height of 88 its middle lies at -3 - 44 = -47,
    // half of the area's 94 units.
    row.SetPosition({0, -3 - row.Size().y / 2});
}

// Being offline is an expected state with its own text, so only other errors are logged.
void LeaderboardPage::ShowError(const std::exception_ptr& trouble) {
    const bool isOffline = Backend::CodeOf(trouble) == BackendErrorCode::Offline;
    if (!isOffline) Log::Warning(fmt::format("[Quorbel] Sıralama alınamadı: {}", OnlineServices::Message(trouble)));
    LocalizedText::Bind(*errorText, isOffline ? "ranks.offline_state" : "ranks.error");
    RefreshStatus();
    // Loaded means that the load has ended, not that it succeeded.
    loaded = true;
    loading->Object().SetActive(false);
    error->Object().SetActive(true);
    refresh->SetInteractable(true);
}

void LeaderboardPage::Update() {
    MenuPage::Update();
    if (IsClosing()) return;
    rows.Update(UiFx::FrameTime(0.1f));
    if (!loading->Object().IsActive()) return;
    float place = 0;
    for (const Ref<RectTransform>& dot : dots) {
        // Each dot runs 0.9 radians behind the one before, which is 0.18 seconds at 5 radians per
        // second. The positive half of the wave lifts it by up to 18 units; in the negative half
        // it rests and is squashed, at most to 1.25 times its width and 0.8 times its height.
        const float swing = std::sin(static_cast<float>(5 * Clock::UnscaledTime()) - 0.9f * place);
        const float wide = 1 + 0.25f * std::max(0.0f, -swing); // the bouncing loading dot flattens when it lands
        dot->SetPosition({(place - 1) * DotStep, 18 * std::max(0.0f, swing)});
        dot->SetScale({wide, 1 / wide});
        ++place;
    }
}
