#include "engine/app/Display.h"

#include "engine/base/Statics.h"

namespace {
struct {
    int Width = 1600, Height = 900;
    Rect SafeArea{0, 0, 1600, 900};
} display;

const Statics::Entry reset{&Display::ResetStatics};
} // namespace

int Display::Width() { return display.Width; }
int Display::Height() { return display.Height; }
Rect Display::SafeArea() { return display.SafeArea; }

void Display::SetSize(int width, int height, Rect safeArea) {
    const Rect whole{0, 0, static_cast<float>(width), static_cast<float>(height)};
    display = {width, height, safeArea.Width > 0 && safeArea.Height > 0 ? safeArea : whole};
}

void Display::ResetStatics() { display = {}; }
