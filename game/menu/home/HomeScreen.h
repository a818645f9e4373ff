#pragma once

#include "game/menu/home/HomeBadges.h"
#include "game/menu/home/TopBar.h"

#include <vector>

class ProfileChip;
class SeasonBanner;
class UiButton;
struct MatchReward;

// The controls of the home screen, and the top bar, which stays visible over pages.
class HomeScreen {
public:
    HomeScreen(MainMenu& menu, RectTransform& layer, RectTransform& barLayer);

    void Enter(bool instant = false); // slides the controls in, one group after the other
    void Tick(float dt);
    void FrameHero(); // tells the island which part of the screen is free for the hero
    void Refresh() { badges.Refresh(); }

    ProfileChip& Profile() const { return *profile; }
    SeasonBanner& Season() const { return *season; }
    CurrencyPill& PillOf(Currency currency) const { return bar.PillOf(currency); }
    // Keeps the counters at their values from before a reward until it flies in.
    void HoldCounters(const MatchReward& reward);
    void ReleaseCounters();

private:
    void BuildShades();
    void BuildProfile();
    void BuildColumns();
    void BuildTiles();
    void BuildPlayArea();
    void AddPrivateGame(RectTransform& area);
    void AddPlay(RectTransform& area);

    MainMenu& menu;
    Ref<RectTransform> layer;
    HomeBadges badges;
    TopBar bar;
    std::vector<SlideGroup> groups;
    Ref<ProfileChip> profile;
    Ref<SeasonBanner> season;
    std::uint32_t framedFor = 0; // Version() of the layer at the last FrameHero(), to notice a new size
};
