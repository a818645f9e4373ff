/*
 * Decides what the menu shows: the home screen, a page, the matchmaking card or nothing. Create
 * builds the layers but leaves the menu inactive until Show; Hide clears whatever is open and
 * forgets the lobby stage, which Attach has to supply again. Pages replace one another through
 * OpenPage, which remembers the earlier ones on a stack, and closing a page leads back down that
 * stack to home. PressPlay starts from home and ends in PlayRequested, directly or by way of
 * matchmaking. The stage is optional throughout, so calls to it are guarded.
 */
#include "game/menu/MainMenu.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/IdlePictures.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "game/diagnostics/Analytics.h"
#include "game/menu/FloatingTag.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MatchmakingPanel.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/RewardShow.h"
#include "game/menu/SceneTouchCatcher.h"
#include "game/menu/home/HomeScreen.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/MatchRewards.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/RoomNews.h"
#include "game/rooms/invites/InviteToast.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float ToastsBelowHome = 130; // layout units from the top: toasts appear below the counters
constexpr float BehindPopups = 0.3f;   // alpha of the menu while a popup is open
constexpr float FadeSpeed = 5;         // change of the menu's alpha per second

Ref<MainMenu> instance;
const Statics::Entry reset{&MainMenu::ResetStatics};
} // namespace

MainMenu::~MainMenu() = default;

MainMenu& MainMenu::Create(SceneObject& parent) {
    Canvas& canvas = UiRoot::CreateCanvas("MainMenu", &parent, UiRoot::MenuOrder);
    canvas.Object().Add<UiMinCanvasWidth>().Apply();
    MainMenu& menu = canvas.Object().Add<MainMenu>();
    // Set before Build, so that Instance() already finds the menu while its parts are being
    // created.
    instance = menu;
    menu.Build(canvas.Rect());
    InviteToast::Ensure(menu);
    RoomNews::Tell(menu);
    menu.Object().SetActive(false);
    return menu;
}

MainMenu* MainMenu::Instance() { return instance.Get(); }
void MainMenu::ResetStatics() { instance = nullptr; }

// Later layers are drawn on top: the counters stay above pages, and the rewards that fly into the counters are above
// both.
void MainMenu::Build(RectTransform& canvas) {
    fade = Object().Add<CanvasGroup>();
    // Has to come before the layers, which are created as children of `root`.
    root = UiRoot::SafeArea(canvas);
    const auto layer = [this](const char* name) -> RectTransform& {
        RectTransform& rect = Ui::CreateRect(name, *root, {});
        Ui::Stretch(rect);
        return rect;
    };
    BuildHeroLayer(layer("Scene"));
    RectTransform& homeLayer = layer("Home");
    pageLayer = layer("Pages");
    RectTransform& barLayer = layer("Bar");
    flightLayer = layer("Flights");
    home = std::make_unique<HomeScreen>(*this, homeLayer, barLayer);
    // Relies on BuildHeroLayer above having created the name tag.
    GuestAccount::Changed.Add(this, [this] { nameTag->RefreshName(); });
    Achievements::Reached.Add(this, [](const AchievementDef& achievement, int tier) {
        // The second text key is built from the tier: tier 2 gives "achievements.tier.2".
        UiToasts::ShowKey("achievements.unlocked", ToastKind::Reward,
                          {LocKey{achievement.NameKey()}, LocKey{fmt::format("achievements.tier.{}", tier)}});
    });
}

void MainMenu::BuildHeroLayer(RectTransform& layer) {
    SceneTouchCatcher& touches = SceneTouchCatcher::Create(layer);
    // Touches reach the hero on the home screen, or on a page that does not dim the scene behind
    // it. The test runs at each touch because the page and the stage can change.
    const auto reachesHero = [this] { return lobby && (IsHome() || (page && page->DimAlpha() <= 0)); };
    touches.Tapped = [this, reachesHero](Vec2 pixel) {
        if (reachesHero()) lobby->OnTap(pixel);
    };
    touches.DraggedBy = [this, reachesHero](float pixels) {
        if (reachesHero()) lobby->OnDrag(pixels);
    };
    // Passed on without the test above. If a dimming page opened in the middle of a drag and the
    // end were dropped, the stage would stay in its dragging state and the hero would not spring
    // back.
    touches.DragDone = [this] {
        if (lobby) lobby->OnDragEnd();
    };
    nameTag = FloatingTag::Create(layer, *root);
    // Looks up the stage on each call, since Hide clears it. Without a stage the tag is placed far
    // off the screen.
    nameTag->ScreenPoint = [this] {
        constexpr Vec2 OffScreen(-1000);
        return lobby ? lobby->HeroTagScreenPoint() : OffScreen;
    };
}

void MainMenu::Show(bool instant) {
    // The exchange returns the old value, so the pages are prepared on the first Show only. Detach
    // lets the preparations go on without being waited for.
    if (!std::exchange(prepares, true)) {
        ProgressionPage::Prepare(*this).Detach();
        ModeSelectPage::Prepare(*this).Detach();
        NorblesPage::Prepare(*this).Detach();
        ShopPage::Prepare(*this).Detach();
        WardrobePage::Prepare(*this).Detach();
        FriendsPage::Prepare(*this).Detach();
        LeaderboardPage::Prepare(*this).Detach();
        CustomRoomPage::Prepare(*this).Detach();
        SettingsPopup::Prepare(*this).Detach();
    }
    IdlePictures::Restore();
    Object().SetActive(true);
    state = MenuState::Home;
    UiToasts::TopOffset = ToastsBelowHome;
    home->Enter(instant);
    nameTag->RefreshName();
    // Keeps the counters at the old values until the reward flies in.
    if (MatchRewards::Unshown) home->HoldCounters(*MatchRewards::Unshown);
    if (lobby) lobby->SetShot(LobbyShot::Home, instant);
}

// Removes the open page or card at once, without its closing callback: a match can start whatever the menu is doing.
void MainMenu::Hide() {
    if (rewards) rewards->End();
    RewardFlight::ClearAll(*flightLayer); // removes reward icons that are still flying
    // Undoes the hold that Show may have placed on the counters, after the reward show and its
    // flying icons are gone.
    home->ReleaseCounters();
    // `page` is emptied first, so an OnPageClosing call for this page would no longer match and
    // could not open the one before it.
    if (MenuPage* open = std::exchange(page, nullptr).Get()) open->Object().Destroy();
    // Only the card is removed here; the matchmaker is not told to cancel, as it is in
    // CancelMatchmaking.
    if (matchmaking) matchmaking->Object().Destroy();
    pageStack.clear();
    state = MenuState::Hidden;
    lobby = nullptr;
    Object().SetActive(false);
    IdlePictures::Release();
    UiToasts::TopOffset = UiToasts::UsualTop;
}

// Needed again after each Hide. The stage needs no SetShot here because its own Build already
// starts it on the home shot.
void MainMenu::Attach(LobbyStage& stage) {
    lobby = stage;
    home->FrameHero();
}

void MainMenu::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    // The reference can become empty when the page is destroyed without going through
    // OnPageClosing. Going home keeps the player from being stuck in a page state with nothing to
    // close.
    if (state == MenuState::Page && !page) {
        ++HealCount;
        Log::Warning("[Quorbel] Menü sayfa durumundaydı ama sayfa yoktu — lobiye dönüldü.");
        GoHome();
    }
    home->Tick(dt);
    nameTag->Alpha = IsHome() && !UiPopups::AnyOpen() && !Busy() ? 1 : 0;
    // Fading from 1 to 0.3 at 5 per second takes 0.14 seconds.
    fade->SetAlpha(MoveToward(fade->Alpha(), UiPopups::AnyOpen() ? BehindPopups : 1, FadeSpeed * dt));
}

// Returns null if the menu is hidden, matchmaking or busy, so callers must check the result.
// Asking for the page that is already open returns it unchanged.
MenuPage* MainMenu::OpenPage(const MenuPageKind& kind) {
    if (state == MenuState::Matchmaking || state == MenuState::Hidden || Busy()) return nullptr;
    if (page) {
        if (page->Kind().Name == kind.Name) return page.Get();
        // Pushed before LeavePage, which empties `page`. The stack keeps only the address of the
        // kind, so a kind has to outlive its entry.
        pageStack.push_back(&page->Kind());
        LeavePage();
    }
    // If this page is already in the stack, go back to it and drop the pages above it.
    pageStack.erase(
        std::ranges::find_if(pageStack, [&](const MenuPageKind* below) { return below->Name == kind.Name; }),
        pageStack.end());
    // With A on the stack and B open, opening A first makes the stack A, B; the erase then cuts it
    // from A upwards. A is shown over an empty stack, and closing it leads home. If the kind is
    // not found, nothing is erased.
    return &ShowPage(kind);
}

// Serves new pages and returns from the stack alike, so a page that is returned to also goes
// through MenuPage::Open and sets its camera shot again.
MenuPage& MainMenu::ShowPage(const MenuPageKind& kind) {
    state = MenuState::Page;
    page = MenuPage::Open(kind, *this, *pageLayer);
    Analytics::Screen(kind.Name);
    if (lobby) lobby->SetShot(page->Shot(), false);
    return *page;
}

// Clears `page` before closing it. Otherwise, closing would open the previous page.
void MainMenu::LeavePage() {
    if (MenuPage* open = std::exchange(page, nullptr).Get()) open->Close();
}

void MainMenu::ClosePage() {
    // A page can refuse to close by returning false from HandleBack. `page` is tested again
    // afterwards because that call may itself have removed it.
    if (!page || !page->HandleBack()) return;
    if (page) page->Close(); // the page then calls OnPageClosing
}

// Returns false only on the home screen or while hidden, which leaves the back key to the caller.
bool MainMenu::HandleBack() {
    if (state == MenuState::Matchmaking)
        CancelMatchmaking();
    else if (state == MenuState::Page)
        ClosePage(); // the back key counts as handled even if the page stays open
    else
        return false;
    return true;
}

void MainMenu::OnPageClosing(MenuPage& closing) {
    // Ignores a page that is no longer the current one. LeavePage depends on this: it clears
    // `page` before Close, so the call from the closing page ends here.
    if (page.Get() != &closing) return;
    page = nullptr;
    AfterPageClosed();
}

void MainMenu::AfterPageClosed() {
    if (lobby) lobby->EndPreview();
    if (pageStack.empty()) return GoHome();
    // Refers to the kind itself and not to the vector's element, so it stays valid after pop_back.
    // Popping first keeps the reopened page from lying on the stack beneath itself.
    const MenuPageKind& before = *pageStack.back();
    pageStack.pop_back();
    ShowPage(before);
}

void MainMenu::GoHome() {
    pageStack.clear();
    state = MenuState::Home;
    home->Enter();
    if (lobby) lobby->SetShot(LobbyShot::Home, false);
}

// Works only from the home state, so a second press while matchmaking is open does nothing. Modes
// for one player skip matchmaking and go straight to PlayRequested.
void MainMenu::PressPlay() {
    if (state != MenuState::Home || Busy()) return;
    const ModeDef& mode = ModeCatalog::Selected();
    constexpr float GladToPlay = 0.8f; // seconds for which the hero cheers when the player presses PLAY
    if (lobby) lobby->Celebrate(GladToPlay);
    if (mode.Players > 1)
        OpenMatchmaking(mode);
    else if (PlayRequested)
        PlayRequested(mode);
}

void MainMenu::PlayMode(std::string_view id) {
    if (state == MenuState::Matchmaking || state == MenuState::Hidden || Busy()) return;
    // The order matters: PressPlay reads the selected mode and refuses any state but home, so the
    // mode is selected and the page left before it is called. LeavePage is used because ClosePage
    // could open the previous page or be refused.
    ModeCatalog::Select(id);
    LeavePage();
    if (lobby) lobby->EndPreview();
    GoHome();
    PressPlay();
}

void MainMenu::OpenMatchmaking(const ModeDef& mode) {
    state = MenuState::Matchmaking;
    // If either condition fails, the card still opens, but as an offline one, and no search begins
    // below.
    const bool online = Matchmaker::Available() && mode.SupportsQuickPlay();
    matchmaking = MatchmakingPanel::Create(*root, mode, online);
    matchmaking->Cancelled = [this] { CancelMatchmaking(); };
    matchmaking->Ready = [this] {
        constexpr float GladOfCompany = 1.5f; // seconds for which the hero cheers when all seats are taken
        if (!lobby) return;
        lobby->SetPartyMode(true);
        lobby->Celebrate(GladOfCompany);
    };
    // Holds `mode` by reference, so the definition has to outlive the card.
    matchmaking->Finished = [this, &mode] {
        if (PlayRequested) PlayRequested(mode);
    };
    if (online) Matchmaker::Begin(mode);
    if (lobby) lobby->SetShot(LobbyShot::Matchmaking, false);
}

void MainMenu::CancelMatchmaking() {
    // Makes a repeated cancel harmless, for example the back key after the card's own button.
    if (state != MenuState::Matchmaking) return;
    Matchmaker::Cancel();
    if (matchmaking) std::exchange(matchmaking, nullptr)->Close();
    // Undoes the party mode that the Ready callback may have switched on.
    if (lobby) lobby->SetPartyMode(false);
    GoHome();
}

// A reward that arrives while the menu is closed or busy is not queued here; the call simply does
// nothing.
void MainMenu::PlayRewards(std::shared_ptr<MatchReward> reward) {
    if (reward && IsOpen() && !Busy()) rewards = RewardShow::Begin(*this, std::move(reward));
}

CurrencyPill& MainMenu::PillOf(Currency currency) const { return home->PillOf(currency); }
ProfileChip& MainMenu::Profile() const { return home->Profile(); }
SeasonBanner& MainMenu::Season() const { return home->Season(); }

// Describes the state as text and marks contradictions with "BROKEN:". A closing page whose kind
// is named "shop" would give "page:shop(closing)". A page state without a page is the case that
// Update repairs on its next run.
std::string MainMenu::AuditState() const {
    switch (state) {
    case MenuState::Home:
        return "home";
    case MenuState::Hidden:
        return "hidden";
    case MenuState::Matchmaking:
        return matchmaking ? "matchmaking" : "BROKEN:matchmaking-without-panel";
    case MenuState::Page:
        break;
    }
    if (!page) return "BROKEN:page-state-without-page";
    if (!page->Object().IsActive()) return "BROKEN:page-inactive";
    return "page:" + std::string(page->Kind().Name) + (page->IsClosing() ? "(closing)" : "");
}
