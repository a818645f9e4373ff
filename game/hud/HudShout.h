#pragma once

#include "game/hud/HudPieces.h"

// Large messages in the middle of the screen: "3", "GO!". A new message replaces the current one.
class HudShout {
public:
    explicit HudShout(RectTransform& root);
    void Show(std::string_view text, float seconds, Color color);
    void Tick(float dt, bool isCovered); // a covered message is invisible, but its time passes

private:
    Label* text;
    float age = 0, duration = 0; // seconds since the message appeared, and for which it stays
    float tilt = 0;              // tilt of the message at the start, in degrees; it fades out
    int count = 0;               // number of messages shown so far
};
