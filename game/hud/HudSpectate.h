#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

// The part of the HUD for players who are out or only watch: a banner that drops in with a red flash, and a bar with
// text that stays.
class HudSpectate {
public:
    explicit HudSpectate(RectTransform& root);

    void Show(bool shown);
    bool IsShown() const { return bar->Object().IsSwitchedOn(); }
    void ShowEliminated();
    bool ShowsBanner() const { return age >= 0; }
    void SetEliminatedKey(std::string_view key);
    void SetText(std::string_view key);
    void SetText(HudView::TextSource text);
    UiButton& RestartButton() const { return *restart; }
    void OfferRestart(bool offered);
    void Tick(float dt);

private:
    void MoveBanner(float time);

    Image* flash;
    RectTransform* banner;
    Label *bannerText = nullptr, *barText = nullptr;
    RectTransform *bar, *plate;
    UiButton* restart;
    float age = -1; // age of the banner in seconds; negative: hidden
};
