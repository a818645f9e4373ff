#pragma once

#include "game/hud/HudPieces.h"

// Large messages in the middle of the screen: "3", "GO!". A new message replaces the current one.
class HudShout {
public:
    explicit HudShout(RectTransform& root);
    void Show(std::string_view text, float seconds, Color color);
    void Tick(float dt);

private:
    Label* text;
    float age = 0, duration = 0; // seconds
    float tilt = 0;              // degrees at the start; it fades out
    int count = 0;               // messages shown so far
};
