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

// What one sees over the lobby island: the home screen, or one page at a time, whose way back is a stack; then the
// seats that fill before a match. Requests that come at the wrong moment do nothing.
class MainMenu final : public Component {
public:
    enum class MenuState {
        Home,
        Page,
        Matchmaking,
        Hidden
    }; // hidden: a match, or the start of the program, is in front

    static MainMenu& Create(SceneObject& parent); // hidden
    static MainMenu* Instance();                  // none without a menu
    ~MainMenu() override;

    std::function<void(const ModeDef&)> PlayRequested;

    void Show(bool instant = false); // home
    void Hide();
    void Attach(LobbyStage& stage);
    LobbyStage* Lobby() const { return lobby.Get(); } // none while a match runs
    MenuState State() const { return state; }
    bool IsOpen() const { return state != MenuState::Hidden; }
    bool IsHome() const { return state == MenuState::Home; }

    // The page that is open already stays as it is. None when a page cannot open now.
    template <class T> T* OpenPage() { return static_cast<T*>(OpenPage(MenuPage::KindOf<T>)); }
    void ClosePage();  // the way back: to the page before, or home
    bool HandleBack(); // of the back key; false when there was nothing to close
    MenuPage* CurrentPage() const { return page.Get(); }
    int PageDepth() const { return static_cast<int>(pageStack.size()); }
    void OnPageClosing(MenuPage& closing); // pages tell

    void PressPlay(); // as the player does on the home screen
    void PlayMode(std::string_view id);
    void CancelMatchmaking();

    // Lets the last match's reward fly into the counters. Until it is over, the menu does nothing else.
    void PlayRewards(std::shared_ptr<MatchReward> reward);
    bool Busy() const { return bool(rewards); }

    HomeScreen& Home() const { return *home; }
    CurrencyPill& PillOf(Currency currency) const;
    ProfileChip& Profile() const;
    SeasonBanner& Season() const;
    RectTransform& FlightLayer() const { return *flightLayer; } // over everything but popups

    // "home", "page:ShopPage", "BROKEN:..."
    std::string AuditState() const;
    int HealCount = 0; // times that it had to find home from a page that was gone

    void Update() override;
    static void ResetStatics();

private:
    void Build(RectTransform& canvas);
    void BuildScene(RectTransform& layer); // what reaches the hero, and names it
    MenuPage* OpenPage(const MenuPageKind& kind);
    MenuPage& ShowPage(const MenuPageKind& kind);
    void LeavePage(); // without the way back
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
    std::vector<const MenuPageKind*> pageStack; // the oldest first
    Ref<MatchmakingPanel> matchmaking;
    Ref<RewardShow> rewards;
    bool prepares = false; // the pages' pictures, once
};
