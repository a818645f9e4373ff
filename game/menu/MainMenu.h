#pragma once

#include "game/menu/MenuPage.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class CanvasGroup;
class CurrencyPill;
class FloatingTag;
class HomeScreen;
class LobbyStage;
class MatchmakingPanel;
class ProfileChip;
class RewardShow;
class SceneObject;
class SeasonBanner;
struct MatchReward;
struct ModeDef;
enum class Currency;

// The menu over the lobby island: the home screen, or one page at a time with a stack of pages to go back to, or the
// matchmaking card. Calls that do not fit the current state are ignored.
class MainMenu final : public Component {
public:
    // What the menu shows. Hidden: during a match, and while the game starts.
    enum class MenuState { Home, Page, Matchmaking, Hidden };

    static MainMenu& Create(SceneObject& parent); // creates the menu, hidden at first
    static MainMenu* Instance();                  // the only menu, or null
    ~MainMenu() override;

    std::function<void(const ModeDef&)> PlayRequested;

    void Show(bool instant = false); // opens the home screen
    void Hide();
    void Attach(LobbyStage& stage);
    LobbyStage* Lobby() const { return lobby.Get(); } // the island behind the menu; null while a match runs
    MenuState State() const { return state; }
    bool IsOpen() const { return state != MenuState::Hidden; }
    bool IsHome() const { return state == MenuState::Home; }

    // Opens a page and returns it; if this page is open already, it stays as it is. Returns null if no page can open
    // now.
    template <class T> T* OpenPage() { return static_cast<T*>(OpenPage(MenuPage::KindOf<T>)); }
    void ClosePage();  // goes back to the previous page, or home
    bool HandleBack(); // for the back key; false if there was nothing to close
    MenuPage* CurrentPage() const { return page.Get(); }
    int PageDepth() const { return static_cast<int>(pageStack.size()); }
    void OnPageClosing(MenuPage& closing); // called by a page when it starts to close

    void PressPlay(); // starts matchmaking, like the Play button on the home screen
    void PlayMode(std::string_view id);
    void CancelMatchmaking();

    // Shows the last match's reward flying into the counters. Until this is over, the menu is busy and opens nothing
    // else.
    void PlayRewards(std::shared_ptr<MatchReward> reward);
    bool Busy() const { return bool(rewards); }

    HomeScreen& Home() const { return *home; }
    CurrencyPill& PillOf(Currency currency) const;
    ProfileChip& Profile() const;
    SeasonBanner& Season() const;
    // The layer on which reward icons fly, above everything except popups.
    RectTransform& FlightLayer() const { return *flightLayer; }

    // Describes the menu's state for tests: "home", "page:ShopPage", "BROKEN:..."
    std::string AuditState() const;
    int HealCount = 0; // how often the menu recovered from a lost page by going home

    void Update() override;
    static void ResetStatics();

private:
    void Build(RectTransform& canvas);
    void BuildHeroLayer(RectTransform& layer); // adds the area for touches on the hero, and the hero's name tag
    MenuPage* OpenPage(const MenuPageKind& kind);
    MenuPage& ShowPage(const MenuPageKind& kind);
    void LeavePage(); // closes the page without going back to the previous one
    void AfterPageClosed();
    void GoHome();
    void OpenMatchmaking(const ModeDef& mode);

    MenuState state = MenuState::Hidden;
    Ref<LobbyStage> lobby;
    Ref<RectTransform> root, pageLayer, flightLayer;
    Ref<CanvasGroup> fade;
    std::unique_ptr<HomeScreen> home;
    Ref<FloatingTag> nameTag;

    Ref<MenuPage> page;
    std::vector<const MenuPageKind*> pageStack; // pages to go back to, the oldest first
    Ref<MatchmakingPanel> matchmaking;
    Ref<RewardShow> rewards;
    bool prepares = false; // true once the pages have started to preload their pictures
};
