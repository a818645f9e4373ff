#pragma once

#include "game/hud/HudPieces.h"

#include <optional>

class CanvasGroup;

// The top centre of the HUD: the name of the game, the clock, and the number of players left. Clock and number move up
// while the name is hidden.
class HudHeadline {
public:
    explicit HudHeadline(RectTransform& root);

    void SetTitleKey(std::string_view key);
    void ShowTitle();
    void HideTitle(float delay);
    void SetTimerVisible(bool visible);
    void SetTimer(float seconds, bool danger);
    void SetRemainingVisible(bool visible);
    void MakeRoom(bool on); // hides clock and number behind the results card
    void SetRemaining(int alive, int total);

    float Rise() const; // returns how far clock, number and team scores have moved up, in layout units
    void Tick(float dt, float clock);

private:
    void MoveTitle(float dt, float clock);
    void ShowCounters();

    RectTransform *banner, *timer, *remaining;
    CanvasGroup* bannerFade;
    std::optional<HudPieces::Banner> name;
    Label *timerText, *remainingText;

    std::string titleKey;
    bool titleVisible = true;
    float titleShown = 1;                   // how much of the game's name is visible: from 0 (hidden) to 1
    float titleHideAt = -1;                 // seconds until the name hides; negative: it stays
    float titleBump = 0, remainingBump = 0; // animation after the name or the number has changed: runs from 1 to 0
    int shownSeconds = -1, shownAlive = -1, shownTotal = -1;
    bool shownDanger = false, timerVisible = true, remainingVisible = true, makesRoom = false;
};
