#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

// What the game is about, in the middle of the screen while it counts down, and a note below it.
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
    float age = -1, hideAt = -1; // seconds; below 0: away, and it stays
};
