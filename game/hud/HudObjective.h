#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

// The goal of the game, shown in the middle of the screen during the countdown, with an optional note below.
class HudObjective {
public:
    explicit HudObjective(RectTransform& root);
    void Show(std::string_view key, UiIcon icon);
    void Hide(float delay);
    void SetNote(HudView::TextSource text);
    void Tick(float dt);

private:
    RectTransform *banner, *note;
    Image* icon;
    Label *text, *noteText;
    // Seconds. A negative age means hidden; a negative hideAt means that no hiding is planned.
    float age = -1, hideAt = -1;
};
