#pragma once

#include "game/hud/HudPieces.h"

#include <optional>

class CanvasGroup;

// In the middle of the upper edge: the name of the game, the clock and how many are left. These two move up while the
// name is away.
class HudHeadline {
public:
    explicit HudHeadline(RectTransform& root);

    void SetTitleKey(std::string_view key);
    void ShowTitle();
    void HideTitle(float delay);
    void SetTimerVisible(bool visible);
    void SetTimer(float seconds, bool danger);
    void SetRemainingVisible(bool visible);
    void MakeRoom(bool on); // for the crown of the results
    void SetRemaining(int alive, int total);

    float Rise() const; // of everything below the name, layout units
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
    float titleShown = 1;                   // 0 away, 1 in its place
    float titleHideAt = -1;                 // seconds until it leaves; below 0: it stays
    float titleBump = 0, remainingBump = 0; // 1 when the text has just changed
    int shownSeconds = -1, shownAlive = -1, shownTotal = -1;
    bool shownDanger = false, timerVisible = true, remainingVisible = true, makesRoom = false;
};
