#pragma once

#include <memory>
#include <string>

// Settings for a window, or for a hidden one that only draws into memory.
struct WindowSettings {
    std::string Title = "Quorbel";
    int Width = 1600, Height = 900;
    bool FitsScreen = false; // shrinks the window in proportion if the screen has no room for it
    bool Fullscreen = false;
    bool Hidden = false; // only draws into memory, which needs no screen
};

class Window {
public:
    virtual ~Window() = default;

    // Opens a window. Returns null and logs the reason where there is no screen or no graphics.
    static std::unique_ptr<Window> Open(const WindowSettings& settings);

    // Passes events on to Input, Display and Lifecycle. Returns false once the player has closed the window.
    virtual bool PollEvents() = 0;
    virtual void Present() = 0; // shows the picture that was drawn
    virtual void SetVerticalSync(bool on) = 0;
    virtual bool IsHidden() const { return false; } // true for a window that is never shown and only draws captures
    virtual bool IsFullscreen() const = 0;
    virtual void SetFullscreen(bool on) = 0;
    // The address of a graphics library function, or null when the library lacks it.
    virtual void* GraphicsFunction(const char* name) const = 0;
    virtual int Width() const = 0; // size of the picture in pixels
    virtual int Height() const = 0;
};
