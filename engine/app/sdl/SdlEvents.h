#pragma once

#include "engine/base/Math.h"
#include "engine/input/Input.h"

#include <SDL.h>
#include <array>
#include <vector>

// Passes SDL's events on to Input and Lifecycle. SDL's positions are points from the top left corner, the engine's are
// pixels from the lower left corner.
class SdlEvents {
public:
    void SetSize(Int2 sizeInPoints, Int2 sizeInPixels);

    void Take(const SDL_Event& event);
    // True when the player has closed the window, or the system is ending the program.
    bool AskedToQuit() const { return quit; }

    // Converts an area from pixels to window points.
    SDL_Rect ToPoints(const Rect& pixels) const;

private:
    Vec2 ToPixels(int x, int y) const;
    void TakeKey(const SDL_KeyboardEvent& event);
    void TakeFinger(const SDL_TouchFingerEvent& event);
    void TakeWindow(const SDL_WindowEvent& event);

    Vec2 pixels{1.0f};
    float scale = 1.0f;                        // pixels per window point
    std::vector<SDL_FingerID> fingers;         // SDL's finger by touch id; 0 marks a free id
    std::array<Key, SDL_NUM_SCANCODES> keys{}; // what each key counted as when it was last pressed, by its position
    bool quit = false;
};
