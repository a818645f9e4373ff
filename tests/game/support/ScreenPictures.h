#pragma once

#include "tests/support/Screen.h"

#include <string_view>

// Tests that draw whole screens of the game.
class ScreenPictures : public ScreenTest {
protected:
    explicit ScreenPictures(Int2 pixels = {1600, 900}) : ScreenTest(pixels.x, pixels.y) {}

    static void ShowSky(Color color = {0.35f, 0.78f, 0.9f}); // for screens that are normally drawn over an island
    Picture Photograph(); // afterwards the renderer's counters hold the cost of this frame
    // Saves a picture for a check by eye when QUORBEL_PICTURES names a folder.
    static void Save(std::string_view name, const Picture& picture);
    void Look(std::string_view name); // takes and saves a picture; fails when it is empty
};
