#pragma once

#include "tests/support/Screen.h"

#include <string_view>

// Tests that look at whole screens, as their canvases draw them.
class ScreenPictures : public ScreenTest {
protected:
    explicit ScreenPictures(Int2 pixels = {1600, 900}) : ScreenTest(pixels.x, pixels.y) {}

    static void ShowSky(Color color = {0.35f, 0.78f, 0.9f}); // behind screens that usually lie over an island
    Picture Photograph();                                    // the renderer's counters then tell what it took
    // For eyes: QUORBEL_PICTURES names a folder.
    static void Save(std::string_view name, const Picture& picture);
    void Look(std::string_view name); // fails where there is nothing to see
};
