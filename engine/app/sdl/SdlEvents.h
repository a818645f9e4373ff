#pragma once

#include "engine/base/Math.h"

#include <SDL.h>
#include <vector>

// Turns SDL's events into what the engine hears: Input, Lifecycle. SDL counts in points from the
// top left corner, the engine in pixels from the lower left one.
class SdlEvents {
public:
    void SetSize(Int2 sizeInPoints, Int2 sizeInPixels);

    void Take(const SDL_Event& event);
    // The player closed the window, or the system ends the program.
    bool AskedToQuit() const { return quit; }

    // The area of the window, in points, that covers these pixels.
    SDL_Rect ToPoints(const Rect& pixels) const;

private:
    Vec2 ToPixels(int x, int y) const;
    void TakeKey(const SDL_KeyboardEvent& event);
    void TakeFinger(const SDL_TouchFingerEvent& event);
    void TakeWindow(const SDL_WindowEvent& event);

    Vec2 pixels{1.0f};
    float scale = 1.0f;                // pixels in a point
    std::vector<SDL_FingerID> fingers; // a finger's place here is its id; 0 is free
    bool quit = false;
};
