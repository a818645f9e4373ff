#pragma once

#include "game/hud/HudConfetti.h"
#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

#include <array>
#include <optional>

// The card at the end of a match: who won, the rewards, and the buttons to continue.
class HudResults {
public:
    explicit HudResults(RectTransform& root);

    void Show(HudView::TextSource title, HudView::TextSource subtitle, bool playerWon);
    void Hide();
    bool IsShown() const { return panel->Object().IsSwitchedOn(); }
    void ShowRewards(const MatchReward* reward);
    void SetRoom(bool room);
    void SetRestartAllowed(bool allowed);
    void OfferDouble(bool offered);
    void CelebrateDouble(const MatchReward& reward);
    void Tick(float dt);

    UiButton& HomeButton() const { return *home; }
    UiButton& RestartButton() const { return *restart; }
    UiButton& DoubleButton() const { return *twice; }

private:
    void BuildCard();
    void BuildRewards();
    void BuildButtons();
    void Arrange(); // sets the size of the card and places its buttons

    RectTransform *panel, *card = nullptr;
    // `upper`: the part of the card that holds everything except the bottom row of buttons.
    RectTransform *upper = nullptr, *rewards = nullptr;
    Image *dim = nullptr, *rays = nullptr, *cardArt = nullptr, *crown = nullptr;
    std::optional<HudConfetti> confetti;
    std::optional<HudPieces::Banner> banner;
    std::array<Image*, 3> stars{};
    Label *subtitle = nullptr, *xp = nullptr, *damla = nullptr, *season = nullptr;
    RectTransform *bonus = nullptr, *doubled = nullptr;
    UiButton *home = nullptr, *restart = nullptr, *twice = nullptr;

    // Seconds since the card appeared, and the age at which the rewards pop in.
    float age = 0, rewardsAt = 0;
    bool isRoom = false, restartAllowed = true, doubleOffered = false;
};
