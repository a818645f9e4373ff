#pragma once

#include "engine/app/Display.h"
#include "engine/app/Window.h"

// A window without a picture. Tests override its methods to produce window events.
class BlindWindow : public Window {
public:
    void Present() override {}
    void SetVerticalSync(bool) override {}
    bool IsFullscreen() const override { return false; }
    void SetFullscreen(bool) override {}
    void* GraphicsFunction(const char*) const override { return nullptr; }
    int Width() const override { return Display::Width(); }
    int Height() const override { return Display::Height(); }
};
