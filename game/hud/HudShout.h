#pragma once

#include "game/hud/HudPieces.h"

// The large words in the middle of the screen: "3", "GO!". A new one takes the place of the last.
class HudShout {
public:
    explicit HudShout(RectTransform& root);
    void Show(std::string_view text, float seconds, Color color);
    void Tick(float dt);

private:
    Label* text;
    float age = 0, duration = 0; // seconds
    float tilt = 0;              // degrees at first
    int count = 0;               // of all so far
};
