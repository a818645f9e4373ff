#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"

#include <array>

class AchievementsView;
class ChallengesView;
class SeasonTrackView;
class UiBadge;
class UiTabs;

// Page with one tab each for the season, the challenges and the achievements.
class ProgressionPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "ProgressionPage";
    enum Tab { SeasonTab, ChallengesTab, AchievementsTab }; // indexes of the tabs in the tab bar

    // Loads and paints the page's art in the background, one piece per frame, before the page is opened.
    static Task<> Prepare(const MainMenu& menu);
    static void Open(MainMenu& menu, Tab tab); // opens the page on this tab; does nothing if no page can be opened now

    void ShowTab(int index); // switches to a tab; out-of-range indexes select the nearest one
    int CurrentTab() const;
    SeasonTrackView& Season();
    ChallengesView& Challenges();
    AchievementsView& Achievements();

    void RefreshBadges(); // shows how many rewards each tab has to claim; the views call this after every change
    void NotEnoughKristal();

    void Update() override;

private:
    std::string_view TitleKey() const override { return "progress.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void Fill(int tab); // builds the view of a tab when it is first needed

    Ref<UiTabs> tabs;
    std::array<Ref<RectTransform>, 3> rooms; // parent widgets of the tabs' views
    std::array<Ref<UiBadge>, 3> badges;
    Ref<SeasonTrackView> season;
    Ref<ChallengesView> challenges;
    Ref<AchievementsView> achievements;
    float badgeTimer = 0, clock = 0; // seconds until the next badge update, and since opening
};
