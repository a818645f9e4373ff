#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"

#include <array>

class AchievementsView;
class ChallengesView;
class SeasonTrackView;
class UiBadge;
class UiTabs;

// The season, the challenges and the achievements, side by side.
class ProgressionPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "ProgressionPage";
    enum Tab { SeasonTab, ChallengesTab, AchievementsTab }; // places in the tab bar

    // Reads and paints what it shows, piece by piece, before somebody opens it.
    static Task<> Prepare(const MainMenu& menu);
    static void Open(MainMenu& menu, Tab tab); // nothing when no page can open now

    void ShowTab(int index); // the nearest one that there is
    int CurrentTab() const;
    SeasonTrackView& Season();
    ChallengesView& Challenges();
    AchievementsView& Achievements();

    void RefreshBadges(); // views do this with everything that changes
    void NotEnoughKristal();

    void Update() override;

private:
    std::string_view TitleKey() const override { return "progress.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void Fill(int tab); // with its view, once

    Ref<UiTabs> tabs;
    std::array<Ref<RectTransform>, 3> rooms; // of the tabs
    std::array<Ref<UiBadge>, 3> badges;
    Ref<SeasonTrackView> season;
    Ref<ChallengesView> challenges;
    Ref<AchievementsView> achievements;
    float badgeTimer = 0, clock = 0; // seconds
};
